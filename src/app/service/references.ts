import { Injectable, inject } from '@angular/core';
import { filter, first, map } from 'rxjs';
import { MessageService } from './helper/message.service';
import { HomeService } from './home.service';
import { DeviceTimers } from './intelligent/device-timers';
import type { Meant } from './intelligent/stored-actions';
import type { NewIds } from './model/device';
import { UserService } from './user.service';

/**
 * What knows a device by its id. Whoever takes a device out of the home, or gives it another id, says so here,
 * whichever way it went. docs/writes.md lists the other things, and who sees to them.
 */
@Injectable({ providedIn: 'root' })
export class References {
  private readonly home = inject(HomeService);
  private readonly messages = inject(MessageService);
  private readonly timers = inject(DeviceTimers);
  private readonly user = inject(UserService);

  deviceGone(device: Meant & { id: string }): void {
    this.home.delDevice(device.id);
    // The cloud's copy follows when the things are read anew, as do the widgets when their page opens.
    this.user.deleteDeviceCollection(device.id);
    if (this.timers.of(device).length) void this.timers.deleteOf(device);
  }

  devicesRenumbered(ids: NewIds): void {
    this.user.renumberDevices(ids);
  }

  /**
   * To be said before a gateway is replaced: its own lights bear its serial number. The home may show the new one
   * minutes later, when the page has long been left.
   */
  gatewayLeaves(serialNo: string): void {
    const { home } = this;
    const homeId = home.getHomeId();
    const known = new Set(home.getGateways().map(({ id }) => id));
    if (!known.has(serialNo)) return;
    const successor = () => {
      const gateways = homeId === home.getHomeId() ? home.getGateways() : [];
      const added = gateways.filter(({ id }) => !known.has(id));
      return gateways.some(({ id }) => id === serialNo) || added.length > 1 ? '' : added[0]?.id;
    };
    const told = this.messages.getMessage().pipe(
      filter(({ action }) => action === 'things_update'),
      map(successor),
      first(Boolean),
    );
    told.subscribe((now) => this.devicesRenumbered(new Map([[serialNo, now]])));
  }
}
