import { Injectable, inject } from '@angular/core';
import { CustomToastService } from '../custom-toast.service';
import { typesOfGroup } from '../device/device-types';
import {
  isInfraredRemote,
  isPanelGateway,
  isPanelOrItsLights,
  isSpsDevice,
  isZigbeeDevice,
} from '../device/type-lists';
import { type DeviceRecord, serialOf } from '../model/device';
import { NetStatus } from '../model/net-status';
import { NavigatorService } from '../navigator/navigator.service';
import { TextService } from '../text.service';
import { ConnectivityManager } from './connectivity-manager';
import { UIDataService } from './ui-data.service';

/** The type under which a device of this model is added, where it isn't the device's own. */
const ADDING_TYPES: Partial<Record<string, string>> = {
  ZEL010: 'PIRSensorElectrify',
  ZEL019: 'PIRSensorBattery',
  ZEL012: 'IRControlElectrify',
  ZEL020: 'IRControlBattery',
  ZEL007: 'Socket_2gang',
  ZEL015: 'SceneController',
  _TZE284_ksubawat_04: 'ThermostatDual',
  _TZE284_ksubawat_05: 'ThermostatMulti',
  _TZE284_oafero31: 'ThirdPartyDevice',
  _TZE200_inbxxas1: 'ThirdPartyDevice',
};

/**
 * The connectivity manager, and what the screens ask it before they send a command: whether the device
 * can be reached. With `alert`, it tells the user why not, so that the screen only has to stop.
 */
@Injectable({ providedIn: 'root' })
export class DiscoverHelperService extends ConnectivityManager {
  private readonly toast = inject(CustomToastService);
  private readonly texts = inject(TextService);
  private readonly navigator = inject(NavigatorService);
  private readonly uiData = inject(UIDataService);

  /** True when the app is offline. */
  showOfflineMessage(alert = true): boolean {
    const offline = this.isOffline();
    if (offline && alert) {
      this.toast.showAlertMessage('offline', 'please_check_network', 'confirm', 'common');
      this.urge();
    }
    return offline;
  }

  /** Whether rooms, scenes and the like can be changed now. */
  canHomeEdit(): boolean {
    return !this.showOfflineMessage();
  }

  /** The same on a page that an installer uses, too: he needs no internet. */
  canEdit(): boolean {
    return this.isInstalling() || this.canHomeEdit();
  }

  /** The same for what the gateway keeps: timers, linkages, light groups. */
  canGatewayEdit(): boolean {
    return this.isInstalling() || (this.canHomeEdit() && this.canZigbeeDeviceAdd());
  }

  /** True when any gateway of the home is online. */
  isGwOnline(): boolean {
    return typesOfGroup('gateway')
      .flatMap(this.home.getDevicesOfType)
      .some(({ alive }) => alive === 1);
  }

  /** True when any smart socket of the home is online. */
  isBLEGwOnline(): boolean {
    return this.smartSockets().some(({ alive }) => alive === 1);
  }

  /** Of the main gateway, or of the one that the device hangs on. */
  isZigbeeOffline(alert = true, device?: DeviceRecord): boolean {
    const own = device && this.home.getOwnGateway(device);
    const { netModel, netStatus } = this.getAppState();
    if (netModel === 'none') return false;
    // On a local link the main gateway has answered already, and no other one listens there.
    if (netModel !== 'mqtt') return !!own && this.offline(2014, alert);
    const leader = own ?? this.home.getGatewayInfo();
    if (!leader) return true;
    if (leader.alive !== 1) return this.offline(2014, alert);
    // No reason to refuse: a command waits for a road that is being opened.
    if (alert && netStatus !== NetStatus.CONNECTED) this.urge();
    return !!device && !this.isServed(device) && this.offline(2014, alert);
  }

  /** Whether all gateways on the way from the cloud to the device are there. */
  isServed(device: Readonly<DeviceRecord>): boolean {
    const leader = this.home.getOwnGateway(device) ?? this.home.getGatewayInfo();
    if (!leader?.alive) return false;
    const { id, gatewayId, type, isMaster } = device;
    const leaderId = serialOf(leader);
    if (gatewayId && gatewayId !== leaderId) {
      const [gateway = this.home.getSubGateway()?.[gatewayId]] =
        this.home.getDeviceParts(gatewayId);
      return isLinked(gateway);
    }
    return !isPanelOrItsLights(type) || isMaster !== 0 || id === leaderId || isLinked(device);
  }

  isZigbeeDeviceOffline(device: DeviceRecord, alert = true): boolean {
    if (this.isZigbeeOffline(alert, device)) return true;
    return device.alive === 0 && this.offline('device_offline', alert);
  }

  /** The smart sockets of a home form one mesh: any that is online reaches the device. */
  isSpsDeviceOffline(device: DeviceRecord, alert = true): boolean {
    const own = device.gateway && this.home.getDeviceById(device.gateway);
    if ((own && own.alive) || this.smartSockets().some(({ alive }) => alive)) return false;
    return this.offline('device_offline', alert);
  }

  /** To be asked before each command to a device: true when it can't be reached. */
  isDeviceOffline(device: DeviceRecord, alert = true): boolean {
    if (isZigbeeDevice(device.type)) return this.isZigbeeDeviceOffline(device, alert);
    // The command still goes out to a touch panel, whose own channels listen on the local link, too.
    if (this.showOfflineMessage(alert)) return !isPanelGateway(device.type);
    if (device.alive === 0) return this.offline('device_offline', alert);
    return isSpsDevice(device.type) && this.isSpsDeviceOffline(device, alert);
  }

  /** Whether a device's settings can be changed now. */
  canDeviceEdit(device: DeviceRecord | null | undefined): boolean {
    if (!device) return false;
    if (this.isInstalling()) return true;
    return !this.showOfflineMessage() && !this.isDeviceOffline(device);
  }

  /**
   * Whether a device of that type can be added now.
   * @param add begins to add what the home must have before; without it the user only hears of it
   */
  canDeviceAdd(type: string | null | undefined, add?: (first: string) => void): boolean {
    if (!type) return false;
    if (this.isInstalling()) return true;
    if (this.showOfflineMessage()) return false;
    if (isSpsDevice(type)) return this.canSpsDeviceAdd(add);
    return !isZigbeeDevice(type) || this.canZigbeeDeviceAdd(add);
  }

  canZigbeeDeviceAdd(add?: (first: string) => void): boolean {
    if (this.home.getGatewayInfo()) return !this.isZigbeeOffline();
    this.showNeedZigbeeAlert(add);
    return false;
  }

  canSpsDeviceAdd(add?: (first: string) => void): boolean {
    const sockets = this.smartSockets();
    if (!sockets.length) {
      this.showNeedSPSAlert(add);
      return false;
    }
    if (sockets.some(({ alive }) => alive === 1)) return true;
    this.showSPSOfflineAlert(sockets.map(({ name }) => name).join(), 'ble');
    return false;
  }

  showNeedZigbeeAlert(add?: (first: string) => void): void {
    this.showNeed('add_room.bind_gateway', 'Gateway_COO', add);
  }

  showNeedSPSAlert(add?: (first: string) => void): void {
    this.showNeed('add_room.bind_sps', 'BlemeshGateway', add);
  }

  /** @param name the smart sockets or gateways that are offline */
  showSPSOfflineAlert(name: string, kind: 'ble' | 'zigbee'): void {
    const text = this.texts.get(`errors.${kind === 'ble' ? 'sps' : 'zigbee'}_offline_error`);
    const [before, after = ''] = text.split('#');
    this.notify(before + name + after);
  }

  /** Offers to join a device again that alone is offline; called when its panel opens. */
  showDeviceOfflineAlert(
    device: DeviceRecord | null | undefined,
    deviceId: string,
    roomId: string,
    engMode = false,
  ): void {
    if (device?.alive !== 0 || isInfraredRemote(device.type)) return;
    // What was heard of it last may no longer be true.
    if (this.getAppState().netStatus === NetStatus.CONNECTING) return;
    if (this.isZigbeeOffline(false, device) || this.isOffline()) return;
    this.presentReconnectAlert(device, deviceId, roomId, engMode);
  }

  presentReconnectAlert(
    device: DeviceRecord,
    deviceId: string,
    roomId: string,
    engMode: boolean,
  ): void {
    const reconnect = () => this.reconnectDevice(device, deviceId, roomId, engMode);
    this.toast.showAlertDialog(
      '',
      'alert.device_reconnect',
      { text: 'alert.yes', handler: reconnect },
      { text: 'alert.no' },
    );
  }

  reconnectDevice(device: DeviceRecord, deviceId: string, roomId: string, engMode: boolean): void {
    this.navigator.navigateForward('/device/bind', {
      deviceId,
      deviceName: device.name,
      installCode: deviceId,
      roomId,
      engmode: engMode,
      type: this.getTypeFromDevice(device),
      gateway: 1,
      subgatewayid: '',
      fastNetMode: true,
    });
  }

  /** The type under which a device is added. */
  getTypeFromDevice(device: DeviceRecord): string {
    return ADDING_TYPES[device.modelId ?? ''] ?? device.type;
  }

  /** An installer works on what isn't there yet. */
  private isInstalling(): boolean {
    return !this.uiData.isNormalMode();
  }

  private smartSockets(): DeviceRecord[] {
    return this.home.getDevicesOfType('BlemeshGateway');
  }

  private showNeed(text: string, first: string, add?: (first: string) => void): void {
    if (!add) return this.notify(this.texts.get(text));
    const positive = { text: 'add', handler: () => add(first) };
    this.toast.showAlertDialog(text, '', positive, { text: 'cancel', role: 'cancel' });
  }

  private notify(message: string): void {
    this.toast.showToast({ message, type: 'alert' });
  }

  private offline(code: number | string, alert: boolean): true {
    if (alert) this.toast.showAlertErrorToast(code);
    return true;
  }
}

/** A sub-gateway that the main one reaches. */
const isLinked = (gateway: Readonly<DeviceRecord> | undefined): boolean =>
  !!gateway?.alive && gateway.masterconnect === 1;
