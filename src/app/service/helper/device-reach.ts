import { Injectable, inject } from '@angular/core';
import { connectionType } from '../../platform/network';
import {
  isGateway,
  isSingleDevice,
  isSmartSocket,
  isSpsDevice,
  isWifiDevice,
  isZigbeeDevice,
} from '../device/type-lists';
import { HomeService } from '../home.service';
import type { DeviceRecord } from '../model/device';
import { DiscoverHelperService } from './discover-helper.service';
import { UIDataService } from './ui-data.service';

/** Tells whether a command could reach a device now: the one rule for its card and its panel. The answer is live. */
@Injectable({ providedIn: 'root' })
export class DeviceReach {
  private readonly data = inject(UIDataService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);

  isOnline(device: Readonly<DeviceRecord>): boolean {
    const { type, alive } = device;
    if (!this.data.isNormalMode()) return !!alive;
    if (connectionType() === 'none') return false;
    const { netModel } = this.discover.getAppState();
    if (netModel === 'ws' || netModel === 'wss') {
      return isZigbeeDevice(type) && alive === 1 && !this.home.getOwnGateway(device);
    }
    return !this.discover.isOffline() && this.isServed(device);
  }

  /** The same for the cloud, which doesn't go by the phone's road. */
  isServed(device: Readonly<DeviceRecord>): boolean {
    const { type, alive } = device;
    if (!this.data.isNormalMode()) return !!alive;
    if (isSpsDevice(type)) return alive !== 0 && !this.discover.isSpsDeviceOffline(device, false);
    return alive === 1 && (hasOwnLink(device) || this.discover.isServed(device));
  }

  /**
   * The phone alone has lost its way for a while: what the device can do stays under the finger, and a tap waits
   * for the road, or says why not.
   */
  isCutOff({ alive }: Readonly<DeviceRecord>): boolean {
    return alive === 1 && (connectionType() === 'none' || this.discover.isOffline());
  }
}

/** Devices that don't need the main gateway. */
const hasOwnLink = ({ type, isMaster }: Readonly<DeviceRecord>): boolean =>
  isWifiDevice(type) ||
  isSingleDevice(type) ||
  type === 'Gateway_COO' ||
  isSmartSocket(type) ||
  (isGateway(type) && isMaster === 1);
