import { Injectable, Injector, inject } from '@angular/core';
import { onOpenUrl } from '../platform/app-life';
import { HomeStore } from '../service/home/home-store';
import { LINKED_PAGES, LaunchTarget } from '../service/home/launch-target';
import { LogService } from '../service/log.service';
import { NavigatorService } from '../service/navigator/navigator.service';
import { parseLink } from './parse-link';

/** Links of the app's own scheme, from its home-screen widgets and from codes that the camera read. */
@Injectable({ providedIn: 'root' })
export class DeepLinks {
  private readonly home = inject(HomeStore);
  private readonly injector = inject(Injector);
  private readonly launch = inject(LaunchTarget);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);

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
    } else if (info.type) {
      this.launch.fromQSInfo = info;
      this.launch.fromQuickStart = true;
      // An app that is only starting opens the target once the home is there.
      if (this.launch.formBackground) void this.openTarget();
    }
  }

  private async openTarget(): Promise<void> {
    const info = this.launch.fromQSInfo;
    const page = LINKED_PAGES[info.type];
    if (info.homeId !== this.home.getHomeId()) {
      this.navigator.navigateRoot('/welcome', { homeId: info.homeId });
    } else if (page) {
      this.launch.clearFromQSInfo();
      this.navigator.navigateForward(page);
    } else {
      const { LinkedPanel } = await import('../service/linked-panel');
      this.injector.get(LinkedPanel).open(info);
    }
  }

  private async addTouchPanel(code: string): Promise<void> {
    const { TouchPanelLink } = await import('../service/touch-panel-link');
    this.injector.get(TouchPanelLink).ask(code);
  }
}
