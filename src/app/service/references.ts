import { Injectable, inject } from '@angular/core';
import { HomeService } from './home.service';
import { DeviceTimers } from './intelligent/device-timers';
import type { Meant } from './intelligent/stored-actions';
import { UserService } from './user.service';

/**
 * What knows a device by its id. Whoever takes a device out of the home, or gives it another id, says so here,
 * whichever way it went. docs/writes.md lists the other things, and who sees to them.
 */
@Injectable({ providedIn: 'root' })
export class References {
  private readonly home = inject(HomeService);
  private readonly timers = inject(DeviceTimers);
  private readonly user = inject(UserService);

  deviceGone(device: Meant & { id: string }): void {
    this.home.delDevice(device.id);
    // The cloud's copy follows when the things are read anew, as do the widgets when their page opens.
    this.user.deleteDeviceCollection(device.id);
    if (this.timers.of(device).length) void this.timers.deleteOf(device);
  }

  deviceRenumbered(before: string, now: string): void {
    this.user.renumberDevice(before, now);
  }
}
