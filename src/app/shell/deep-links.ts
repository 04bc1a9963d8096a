import { Injectable, Injector, inject } from '@angular/core';
import { onOpenUrl } from '../platform/app-life';
import { LaunchTarget } from '../service/home/launch-target';
import { LogService } from '../service/log.service';
import { parseLink } from './parse-link';

/** Links of the app's own scheme, from its home-screen widgets and from codes that the camera read. */
@Injectable({ providedIn: 'root' })
export class DeepLinks {
  private readonly injector = inject(Injector);
  private readonly launch = inject(LaunchTarget);
  private readonly log = inject(LogService);

  listen(): void {
    onOpenUrl((link) => this.open(link));
  }

  open(link: string): void {
    // The answer of a WeChat sign-in comes by the same scheme.
    if (link.includes('://oauth?code')) return;
    const info = parseLink(link);
    // Links carry codes: only their kind is logged.
    this.log.log('DeepLinks open', info.type);
    if (info.type === 'touchpanel') {
      setTimeout(() => void this.addTouchPanel(info['qrCode']), 5000);
    } else if (info.type && !this.launch.ask(info)) {
      void this.follow();
    }
  }

  private async follow(): Promise<void> {
    const { LinkedPanel } = await import('../service/linked-panel');
    this.injector.get(LinkedPanel).follow();
  }

  private async addTouchPanel(code: string): Promise<void> {
    const { TouchPanelLink } = await import('../service/touch-panel-link');
    this.injector.get(TouchPanelLink).ask(code);
  }
}
