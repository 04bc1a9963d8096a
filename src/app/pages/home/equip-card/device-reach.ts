/*
 * Decides from the device's record, the app's mode and the kind of connection whether a device can
 * be reached. The checks run from the general to the particular, and the first that applies
 * settles the answer, so their order matters. What is left at the end needs a link of its own or a
 * gateway that serves it. No answer is stored; each call reads the services anew.
 */
import { Injectable, inject } from '@angular/core';
import { connectionType } from '../../../platform/network';
import {
  isGateway,
  isPanelOrItsLights,
  isSingleDevice,
  isSmartSocket,
  isSpsDevice,
  isWifiDevice,
  isZigbeeDevice,
} from '../../../service/device/type-lists';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { type DeviceRecord, type MainGateway, serialOf } from '../../../service/model/device';

/** Tells whether a command could reach a device now. The answer is live. */
@Injectable({ providedIn: 'root' })
export class DeviceReach {
  private readonly data = inject(UIDataService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);

  isOnline(device: Readonly<DeviceRecord>): boolean {
    const { type, alive } = device;
    // Outside normal mode the device's own flag decides, and neither network nor gateway is looked
    // at.
    if (!this.data.isNormalMode()) return !!alive;
    if (connectionType() === 'none') return false;
    const { netModel } = this.discover.getAppState();
    // This returns before the gateway checks: over a web socket, a device that isn't Zigbee counts
    // as offline even when it is alive.
    if (netModel === 'ws' || netModel === 'wss') return isZigbeeDevice(type) && alive === 1;
    if (this.discover.isOffline()) return false;
    // The discovery service answers for these devices, so their alive flag isn't read here.
    if (isSpsDevice(type)) return !this.discover.isDeviceOffline(device, false);
    return alive === 1 && (hasOwnLink(device) || this.isServed(device));
  }

  /** By the main gateway, or by another one that the main gateway reaches. */
  private isServed({ gatewayId, type, isMaster, masterconnect }: Readonly<DeviceRecord>): boolean {
    const main = this.data.getGatewayInfo();
    if (!main?.alive) return false;
    // Say the main gateway is S1 and the device names S2: then S2 must be known, alive and
    // connected to the main one. A device that names no gateway is taken to belong to the main
    // one.
    if (gatewayId && gatewayId !== serialOf(main as MainGateway)) {
      const own = this.home.getDeviceById(gatewayId);
      return !!own?.alive && own.masterconnect === 1;
    }
    // Of the main gateway's own devices, only panels and their lights can fail here, and only when
    // isMaster is exactly 0 without a connection to the main one. A missing isMaster passes.
    const isSubGateway = isPanelOrItsLights(type);
    return !isSubGateway || isMaster !== 0 || masterconnect === 1;
  }
}

/** Devices that don't need the main gateway. */
const hasOwnLink = ({ type, isMaster }: Readonly<DeviceRecord>): boolean =>
  isWifiDevice(type) ||
  isSingleDevice(type) ||
  type === 'Gateway_COO' ||
  isSmartSocket(type) ||
  (isGateway(type) && isMaster === 1);
