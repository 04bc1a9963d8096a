import { Injectable, inject } from '@angular/core';
import { EngmodeService } from './engmode.service';
import { EventBusService } from './event/event-bus.service';
import { HomeService } from './home.service';
import { LaunchTarget, type QuickStartInfo } from './home/launch-target';
import { NavigatorService } from './navigator/navigator.service';

/** What a link opens that names no device, by its type. */
const LINKED_PAGES: Readonly<Record<string, string | undefined>> = {
  log: '/security/alarm-log',
  setting: '/userCenter/widgets',
};

/** A link to a device whose type has no page leads nowhere. */
export const hasPage = ({ type, route }: QuickStartInfo) => !!route || type in LINKED_PAGES;
export const namesDevice = ({ type }: QuickStartInfo) => !(type in LINKED_PAGES);

/** Opens the page that a link or a notice names. */
@Injectable({ providedIn: 'root' })
export class LinkedPanel {
  private readonly bus = inject(EventBusService);
  private readonly engmode = inject(EngmodeService);
  private readonly home = inject(HomeService);
  private readonly launch = inject(LaunchTarget);
  private readonly navigator = inject(NavigatorService);

  /**
   * Opens the waiting target in the running app. That of another home goes by way of the welcome page, and
   * so does any in engineering mode, where panels don't see the home's devices.
   */
  follow(): void {
    const target = this.launch.fromQSInfo;
    if (target.homeId !== this.home.getHomeId() || this.engmode.checkIfInEngMode()) {
      this.navigator.navigateRoot('/welcome', { homeId: target.homeId });
      return;
    }
    this.launch.clearFromQSInfo();
    if (hasPage(target)) this.open(target);
  }

  /** False when the home doesn't have the device, or not yet. */
  open(target: QuickStartInfo, from = 'welcome'): boolean {
    const { type, route, deviceId } = target;
    const page = LINKED_PAGES[type];
    if (page) this.navigator.navigateForward(page);
    else if (type !== 'sps_overload') return this.openPanel(target, from);
    else {
      const isStart = this.navigator.isActive('/welcome');
      this.navigator.navigateForward(route, { id: deviceId, ...(isStart && { from }) });
    }
    return true;
  }

  private openPanel(
    { route, deviceId, irDeviceId, switchIndex }: QuickStartInfo,
    from: string,
  ): boolean {
    const device = this.home.getDeviceById(deviceId);
    if (!device) return false;
    const data = {
      from,
      deviceId,
      brandName: device.brandName,
      irDeviceId,
      switchIndex,
    };
    if (/^\/?device\/lock/.test(route)) {
      // Nobody reaches a lock past the question for its second password, which is asked over the home.
      // Who asks it is loaded after the first page.
      if (!this.bus.hasReceiver('lock_panel_clicked')) return false;
      if (this.navigator.isActive('/welcome')) this.navigator.navigateRoot('/myHome');
      this.bus.publish('lock_panel_clicked', {
        from: 'equip-card',
        data: { ...data, path: route },
      });
    } else {
      this.navigator.navigateForward(route, data);
    }
    return true;
  }
}
