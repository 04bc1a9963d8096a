import { Injectable, inject } from '@angular/core';
import { Subscription, filter, first, map } from 'rxjs';
import { CustomToastService } from './custom-toast.service';
import { MessageService } from './helper/message.service';
import { HomeService } from './home.service';
import { DeviceTimers } from './intelligent/device-timers';
import type { Meant } from './intelligent/stored-actions';
import type { NewIds } from './model/device';
import { UserService } from './user.service';
import { within } from './writes/settle';

/** Who waits for the devices' places to follow goes on then. */
const FOLLOWING_MS = 10_000;

/**
 * What knows a device by its id. Whoever takes a device out of the home, or gives it another id, says so here,
 * whichever way it went. docs/writes.md lists the other things, and who sees to them.
 */
@Injectable({ providedIn: 'root' })
export class References {
  private readonly home = inject(HomeService);
  private readonly messages = inject(MessageService);
  private readonly timers = inject(DeviceTimers);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);

  deviceGone(device: Meant & { id: string }): void {
    this.home.delDevice(device.id);
    // The cloud's copy follows when the things are read anew, as do the widgets when their page opens.
    this.user.deleteDeviceCollection(device.id);
    if (this.timers.of(device).length) void this.timers.deleteOf(device);
  }

  /** Tells the user itself when their places can't follow: the devices have their new ids all the same. */
  async devicesRenumbered(ids: NewIds): Promise<void> {
    const tell = () =>
      this.toast.showAlertDialog('', 'errors.places_not_saved', { text: 'get_it' });
    const following = this.user.renumberDevices(ids).then((isSaved) => isSaved || tell());
    await within(following, FOLLOWING_MS);
  }

  /**
   * To be said before a gateway is replaced: its own lights bear its serial number. The home may show the new one
   * minutes later, when the page has long been left, and until then a star for it would be dropped.
   * @param next the new one's serial number, where it is known
   * @returns what is to be ended after a refusal
   */
  gatewayLeaves(serialNo: string, next?: string): Subscription {
    const { home } = this;
    const homeId = home.getHomeId();
    const known = new Set(home.getGateways().map(({ id }) => id));
    if (!known.has(serialNo)) return Subscription.EMPTY;
    const successor = () => {
      const gateways = homeId === home.getHomeId() ? home.getGateways() : [];
      const added = gateways.filter(({ id }) => (next ? id === next : !known.has(id)));
      return gateways.some(({ id }) => id === serialNo) || added.length > 1 ? '' : added[0]?.id;
    };
    const told = this.messages.getMessage().pipe(
      filter(({ action }) => action === 'things_update'),
      map(successor),
      first(Boolean),
    );
    return told.subscribe((now) => void this.devicesRenumbered(new Map([[serialNo, now]])));
  }
}
