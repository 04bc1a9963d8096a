import type { DeviceRecord } from '../model/device';
import { channelIcons } from '../../utils/device-icon-util';
import type { DeviceType } from './device-types';
import {
  FIVE_PIN_SOCKET,
  SCENE_CONTROLLER,
  VELTA_FIVE_PIN_SOCKET,
  isNeedTransformDevice,
} from './type-derivation';
import { isInfraredRemote, isThermostatMultiDevice } from './type-lists';

type Shown = Pick<DeviceRecord, 'type' | 'modelId'>;

/** The type of the product line for devices that report a classic one. */
export function productLineType({ type, modelId }: Shown): DeviceRecord['type'] {
  if (!isNeedTransformDevice(modelId) || type === 'ThirdPartyDevice') return type;
  if (modelId === VELTA_FIVE_PIN_SOCKET) return 'VeltaSocket_2gang';
  return type.includes('Velta') ? type : (`Velta${type}` as DeviceType);
}

/** Turns a type of the product line back into the one that the gateway knows; commands carry that. */
export function recoverDeviceType(type: DeviceType): DeviceType;
export function recoverDeviceType<T extends string | undefined>(type: T): T;
export function recoverDeviceType(type: string | undefined): string | undefined {
  if (!type?.startsWith('Velta')) return type;
  const classic = type.slice('Velta'.length);
  return classic === 'Socket_2gang' ? 'Socket_1gang' : classic;
}

/** The type whose name ("device_type.…") or picture a device is shown with. */
export function getDeviceShowType(
  { type, modelId }: Shown,
  mode: 'icon' | 'name' = 'icon',
): DeviceRecord['type'] | 'infrared' {
  if (mode === 'name' && isInfraredRemote(type)) return 'infrared';
  if (type === 'Socket_1gang' && modelId === FIVE_PIN_SOCKET) return 'Socket_2gang';
  if (type === 'SceneSwitch_6gang' && modelId === SCENE_CONTROLLER) return 'SceneController';
  return type;
}

/** The parts of a split thermostat have names of their own, each listed beside the part's type. */
export function getThermostatMultiEquipmentName(device: DeviceRecord): string | undefined {
  const isPart =
    isThermostatMultiDevice(device) || device.modelId?.includes('_TZE284_ksubawat') === true;
  const parts = isPart ? channelIcons(device.icon) : undefined;
  const part = parts?.find((entry) => entry?.icon === device.type);
  return part ? part.name : device.name;
}
