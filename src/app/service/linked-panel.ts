import { Injectable, inject } from '@angular/core';
import { EventBusService } from './event/event-bus.service';
import { HomeService } from './home.service';
import { LaunchTarget, type QuickStartInfo } from './home/launch-target';
import { NavigatorService } from './navigator/navigator.service';

/** Opens the page of the device that a link or a notice names. */
@Injectable({ providedIn: 'root' })
export class LinkedPanel {
  private readonly bus = inject(EventBusService);
  private readonly home = inject(HomeService);
  private readonly launch = inject(LaunchTarget);
  private readonly navigator = inject(NavigatorService);

  /** False when the home doesn't have the device, or not yet. */
  open(
    { route, deviceId, irDeviceId, switchIndex }: QuickStartInfo,
    from: string = 'welcome',
  ): boolean {
    const device = this.home.getDeviceById(deviceId);
    if (!device) return false;
    if (!route) return true;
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
      this.launch.clearFromQSInfo();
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
