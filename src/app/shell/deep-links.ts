import { DestroyRef, Injectable, Injector, inject } from '@angular/core';
import { onOpenUrl } from '../platform/app-life';
import { EventBusService } from '../service/event/event-bus.service';
import { LaunchTarget } from '../service/home/launch-target';
import { LogService } from '../service/log.service';
import { UserInfoService } from '../service/user/user-info.service';
import { parseLink } from './parse-link';

/** By then, the home page is there and has cleared all notices away. */
const HOME_MS = 5000;

/** Links of the app's own scheme, from its home-screen widgets and from codes that the camera read. */
@Injectable({ providedIn: 'root' })
export class DeepLinks {
  private readonly app = inject(DestroyRef);
  private readonly bus = inject(EventBusService);
  private readonly injector = inject(Injector);
  private readonly launch = inject(LaunchTarget);
  private readonly log = inject(LogService);
  private readonly userInfo = inject(UserInfoService);
  /** Of a touch panel that somebody who is signed in may add. */
  private panelCode = '';
  /** A home has loaded. At the app's start, its page would wipe the question away. */
  private isReady = false;

  listen(): void {
    this.app.onDestroy(onOpenUrl((link) => this.open(link)));
    this.bus.subscribe('app_ready', () => {
      this.isReady = true;
      this.askForPanelSoon();
    });
    this.bus.subscribe('signed_out', () => this.launch.clearFromQSInfo());
  }

  open(link: string): void {
    // The answer of a WeChat sign-in comes by the same scheme.
    if (link.includes('://oauth?code')) return;
    const info = parseLink(link);
    // Links carry codes: only their kind is logged.
    this.log.log('DeepLinks open', info.type);
    if (info.type === 'touchpanel') {
      this.panelCode = info['qrCode'];
      this.askForPanelSoon();
    } else if (info.type && !this.launch.ask(info) && this.userInfo.getAccessToken()) {
      void this.follow();
    }
  }

  private async follow(): Promise<void> {
    const { LinkedPanel } = await import('../service/navigator/linked-panel');
    this.injector.get(LinkedPanel).follow();
  }

  private askForPanelSoon(): void {
    if (!this.isReady || !this.panelCode || !this.userInfo.getAccessToken()) return;
    setTimeout(() => void this.askForPanel(), HOME_MS);
  }

  private async askForPanel(): Promise<void> {
    const code = this.panelCode;
    if (!code || !this.userInfo.getAccessToken()) return;
    this.panelCode = '';
    const { TouchPanelLink } = await import('../service/touch-panel-link');
    this.injector.get(TouchPanelLink).ask(code);
  }
}
