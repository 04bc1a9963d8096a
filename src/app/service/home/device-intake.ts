import { Injectable, inject } from '@angular/core';
import { onNativeEvent } from '../../platform/native-events';
import { isPhone } from '../../platform/phone';
import { isTuyaLock } from '../device/type-lists';
import { EventBusService } from '../event/event-bus.service';
import { UnlockRequests } from '../lock/unlock-requests';
import { LogService } from '../log.service';
import type { DeviceRecord } from '../model/device';
import { addDevice } from './devices';
import { HOME_MODEL } from './home-model.token';

/** Takes devices into the home, and from the first lock of the Tuya platform on hears who rings there. */
@Injectable({ providedIn: 'root' })
export class DeviceIntake {
  private readonly model = inject(HOME_MODEL);
  private readonly bus = inject(EventBusService);
  private readonly log = inject(LogService);
  private listensToLocks = false;

  constructor() {
    // It has to hear them from the first on.
    inject(UnlockRequests);
  }

  addDevice(device: DeviceRecord): void {
    addDevice(this.model, device);
    if (isTuyaLock(device.type)) this.listenToLocks();
  }

  /** A lock of the Tuya platform asks to be opened from afar. */
  private listenToLocks(): void {
    if (this.listensToLocks || !isPhone()) return;
    this.listensToLocks = true;
    onNativeEvent<{ devId: string; seconds: number }>(
      'RemoteUnlockRequestOnReceive',
      ({ devId, seconds }) => {
        this.log.log('DeviceIntake RemoteUnlockRequestOnReceive success, ', devId, seconds);
        this.bus.publish('remote_unlock_event', { iotId: devId, seconds });
      },
    );
  }
}
