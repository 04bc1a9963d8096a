import { Injectable, inject, signal } from '@angular/core';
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
import { CmdNetEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { type MessageAction, MessageService } from '../../../service/helper/message.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { type DeviceRecord, type MainGateway, serialOf } from '../../../service/model/device';

/** After these, devices may be out of reach, or back, that have reported nothing themselves. */
const ROAD_CHANGES: readonly MessageAction[] = [
  'gateway_update',
  'network_change',
  'network_available_changed',
  'things_update',
];

/** Tells whether a command could reach a device now. Who asks in a template is told of changes. */
@Injectable({ providedIn: 'root' })
export class DeviceReach {
  private readonly data = inject(UIDataService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly roadChanges = signal(0);

  constructor() {
    const onChange = () => this.roadChanges.update((count) => count + 1);
    inject(MessageService)
      .getMessage()
      .subscribe(({ source, action }) => {
        if (source === 'app' && ROAD_CHANGES.includes(action)) onChange();
      });
    const bus = inject(EventBusService);
    for (const topic of [CmdNetEvent.Connected, CmdNetEvent.Closed]) bus.subscribe(topic, onChange);
  }

  isOnline(device: Readonly<DeviceRecord>): boolean {
    this.roadChanges();
    const { type, alive } = device;
    if (!this.data.isNormalMode()) return !!alive;
    if (connectionType() === 'none') return false;
    const { netModel } = this.discover.getAppState();
    if (netModel === 'ws' || netModel === 'wss') return isZigbeeDevice(type) && alive === 1;
    if (this.discover.isOffline()) return false;
    if (isSpsDevice(type)) return !this.discover.isDeviceOffline(device, false);
    return alive === 1 && (hasOwnLink(device) || this.isServed(device));
  }

  /** By the main gateway, or by another one that the main gateway reaches. */
  private isServed({ gatewayId, type, isMaster, masterconnect }: Readonly<DeviceRecord>): boolean {
    const main = this.data.getGatewayInfo();
    if (!main?.alive) return false;
    if (gatewayId && gatewayId !== serialOf(main as MainGateway)) {
      const own = this.home.getDeviceById(gatewayId);
      return !!own?.alive && own.masterconnect === 1;
    }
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
