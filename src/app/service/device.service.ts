import { Injectable, inject } from '@angular/core';
import { parseJson } from '../utils/parse-json';
import * as capabilities from './device/capabilities';
import { DEVICE_GROUPS } from './device/device-types';
import * as icons from './device/icons';
import { PhoneInfoService } from './device/phone-info.service';
import { getDeviceInfoByCode } from './device/qr-code';
import * as rs485 from './device/rs485';
import * as show from './device/show-type';
import { type TemperatureRange, getTPRange } from './device/temperature-range';
import * as derivation from './device/type-derivation';
import * as lists from './device/type-lists';
import { LogService } from './log.service';
import type { RS485Config, RS485Device } from './model/device';

/**
 * What the app knows of every kind of device. The tables and rules lie in the folder beside this file
 * and can be used without this class.
 */
@Injectable({ providedIn: 'root' })
export class DeviceService {
  private readonly log = inject(LogService);
  private readonly phone = inject(PhoneInfoService);

  readonly deviceTypes = DEVICE_GROUPS;
  readonly infraredType = lists.infraredType;

  readonly getDeviceType = lists.getDeviceType;
  readonly getGatewayType = lists.getGatewayType;
  readonly isWifiDevice = lists.isWifiDevice;
  readonly isSingleDevice = lists.isSingleDevice;
  readonly isSpsDevice = lists.isSpsDevice;
  readonly isFreeLocationDevice = lists.isFreeLocationDevice;
  readonly isZigbeeDevice = lists.isZigbeeDevice;
  readonly isWiredHADevices = lists.isWiredHADevices;
  readonly isVeltaDevice = lists.isVeltaDevice;
  readonly isTouchPanelParamSensorDevice = lists.isTouchPanelParamSensorDevice;
  readonly isEngModeNoSupportDevice = lists.isEngModeNoSupportDevice;
  readonly isThirdPartyDevice = lists.isThirdPartyDevice;
  readonly isTuyaLock = lists.isTuyaLock;
  readonly isCurtainMotorAuxSwitch = lists.isCurtainMotorAuxSwitch;
  readonly isTuyaLockByDevice = lists.isTuyaLockByDevice;
  readonly isThermostatMultiDevice = lists.isThermostatMultiDevice;
  readonly isK251Lock = lists.isK251Lock;
  readonly isM133Lock = lists.isM133Lock;
  readonly isK481Lock = lists.isK481Lock;

  readonly getDeviceTypeByPT = derivation.getDeviceTypeByPT;
  readonly getDeviceTypeByPid = derivation.getDeviceTypeByPid;
  readonly getDeviceTypeByModelId = derivation.getDeviceTypeByModelId;
  readonly getDeviceModelIdByType = derivation.getDeviceModelIdByType;
  readonly isNeedTransformDevice = derivation.isNeedTransformDevice;
  readonly isNeedCheckSceneStep2Device = derivation.isNeedCheckSceneStep2Device;
  readonly getDeviceShowType = show.getDeviceShowType;
  readonly recoverDeviceType = show.recoverDeviceType;
  readonly getThermostatMultiEquipmentName = show.getThermostatMultiEquipmentName;
  readonly getDeviceInfoByCode = getDeviceInfoByCode;

  readonly SUPPROT_SCENE_BIND_GATEWAY_VERSION = capabilities.SUPPROT_SCENE_BIND_GATEWAY_VERSION;
  readonly SUPPROT_SCENE_BIND_AUX_VERSION = capabilities.SUPPROT_SCENE_BIND_AUX_VERSION;
  readonly SUPPROT_GATEWAY_REPLACE_GATEWAY_VERSION =
    capabilities.SUPPROT_GATEWAY_REPLACE_GATEWAY_VERSION;
  readonly SUPPROT_GATEWAY_REPLACE_COO_VERSION = capabilities.SUPPROT_GATEWAY_REPLACE_COO_VERSION;
  readonly SUPPROT_DEVICE_BIND_AUX_NUM = capabilities.SUPPROT_DEVICE_BIND_AUX_NUM;
  readonly SUPPROT_CUTAINSWITCH_BIND_MOTOR_NUM = capabilities.SUPPROT_CUTAINSWITCH_BIND_MOTOR_NUM;
  readonly SUPPROT_LIGHTGROUP_BIND_NUM = capabilities.SUPPROT_LIGHTGROUP_BIND_NUM;
  readonly supportSceneBind = capabilities.supportSceneBind;
  readonly supportGateWayReplace = capabilities.supportGateWayReplace;
  readonly getCurtainMotorLowSelections = capabilities.getCurtainMotorLowSelections;
  readonly getCurtainMotorHighSelections = capabilities.getCurtainMotorHighSelections;

  readonly canDeviceChangeIcon = icons.canDeviceChangeIcon;
  readonly getDeviceIcon = icons.getDeviceIcon;
  readonly setDeviceIcon = icons.setDeviceIcon;
  readonly getDeviceDefaultIcon = icons.getDeviceDefaultIcon;

  private rs485Configs: RS485Config[] = [];
  private manuals: unknown[] = [];

  parseJSON(text: unknown): object | false {
    if (typeof text !== 'string') this.log.log('DeviceService parseJSON It is not a string!');
    return parseJson(text);
  }

  /** The temperatures that an air conditioner of this make takes in this work mode. */
  getTPRange(
    brandId: number | string | undefined,
    mode: number | string | undefined,
  ): TemperatureRange {
    return getTPRange(this.log, brandId, mode);
  }

  /** The serial buses of the wired gateway that is being set up; the gateway keeps the lasting copy. */
  getRS485Configs(): RS485Config[] {
    return this.rs485Configs;
  }

  init4RS485Configs(): void {
    this.rs485Configs = [];
  }

  /** Replaces all by what a gateway reports in its `rs485_configs`. */
  loadRS485Configs(reported: unknown): void {
    this.init4RS485Configs();
    for (const { device, port, lib } of rs485.reportedDevices(reported)) {
      this.addRS485Device(device, port, lib);
    }
  }

  addRS485Device(device: RS485Device, port: number, protocol: string): void {
    if (!device || !port || !protocol) return;
    if (!rs485.addDevice(this.rs485Configs, device, port, protocol)) {
      this.log.error('devices addRS485Device port conflict', port, protocol);
    }
  }

  removeRS485Device(rs485_addr: string, port: number): boolean {
    return rs485.removeDevice(this.rs485Configs, rs485_addr, port);
  }

  /** What the help pages read; each page puts in the manuals that it has loaded. */
  setDeviceManuals(manuals: readonly unknown[] = []): void {
    this.manuals = structuredClone([...manuals]);
  }

  getDeviceManuals<Manual = unknown>(): Manual[] {
    return structuredClone(this.manuals) as Manual[];
  }

  get deviceInfo() {
    return this.phone.deviceInfo;
  }

  initDevice(): Promise<void> {
    return this.phone.initDevice();
  }

  getUUID(): string | undefined {
    return this.phone.getUUID();
  }

  getDeviceVersion(): string | undefined {
    return this.phone.getDeviceVersion();
  }
}
