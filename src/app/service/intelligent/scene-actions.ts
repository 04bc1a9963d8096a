/*
 * Brings the stored actions of a manual scene up to date with the home's devices. `currentActions`
 * sends each action down one of four ways: arming, a remote on its hub, a device that is gone, or
 * a device that is found. `findDevice` decides between records that share an id, and
 * `withPartName` then narrows the name to the channel or part meant. The results are new objects
 * with `isDelete` set, and the stored actions are not altered.
 */
import { channelIcons } from '../../utils/device-icon-util';
import { isRecord } from '../../utils/shape';
import { channelName, ownChannel } from '../device/channels';
import { recoverDeviceType } from '../device/show-type';
import {
  SecurityDeviceID,
  SwitchGatewayDeviceType,
  TouchPanelGatewayDeviceType,
  getDeviceType,
  isThermostatMultiDevice,
} from '../device/type-lists';
import type { DevicePayload, DeviceRecord, Equipment } from '../model/device';
import type { SceneStep } from '../model/scene';
import type { SecurityService } from '../security.service';

type Devices = readonly Readonly<DeviceRecord>[];
/**
 * Just the two methods needed, so a plain object with both can stand in for the service.
 */
type Ranges = Pick<SecurityService, 'getRangeText' | 'isValidRange'>;

/** The parts of a split thermostat, by the field that says what one of them shall do. */
const THERMOSTAT_PARTS = {
  AirCondition: 'VeltaAirCondition',
  FloorHeating: 'VeltaFloorHeating',
  FreshAir: 'VeltaFreshAir',
} as const;

export const hasOwnLights = (type?: string): boolean =>
  type === TouchPanelGatewayDeviceType || type === SwitchGatewayDeviceType;

/** The channel that a payload is about: the first of its status. */
export const channelOf = (payload: unknown): number | undefined => {
  // A null payload is read as empty, and `alarm` is used only where `status` is null or missing.
  const { status, alarm } = (payload ?? {}) as { status?: unknown; alarm?: unknown };
  const channels = status ?? alarm;
  // Object.keys puts whole-number keys in ascending order, so { 2: 1, 1: 0 } gives channel 1
  // whatever the order of writing. A plain status such as 0 is no record and gives undefined.
  const [first] = isRecord(channels) ? Object.keys(channels) : [];
  return first === undefined ? undefined : Number(first);
};

/**
 * The actions of a manual scene with the names that their devices bear now. What has left the home since
 * keeps the name that it had, and is marked.
 */
export function currentActions(
  actions: readonly SceneStep[],
  devices: Devices,
  ranges: Ranges,
): SceneStep[] {
  return actions.map((action) => {
    // Comes before the device search, because arming is judged by its ranges and not by a device
    // record.
    if (action.id === SecurityDeviceID) return armingAction(action, devices, ranges);
    const device = findDevice(action, devices);
    // The device found is the hub, so the remote itself still has to be looked up.
    if (device?.type === 'IRControl') return remoteAction(action, devices);
    if (!device) {
      const name = action.device?.name ?? action.name ?? '';
      return { ...action, name, device: action.device ?? {}, isDelete: true };
    }
    return withPartName({
      ...action,
      name: device.name ?? '',
      device: { ...device },
      isDelete: false,
    });
  });
}

function armingAction(action: SceneStep, devices: Devices, ranges: Ranges): SceneStep {
  const payload = (action.payload ?? {}) as { enable?: number; rangeID?: number | string };
  const arming = { ...action, type: 'security', name: 'Security' };
  // Disarming names no range of its own, so it is judged by range '999'.
  if (!payload.enable) {
    return { ...arming, payload, isDelete: !ranges.isValidRange('999', devices) };
  }
  const { rangeID } = payload;
  const rangeText = ranges.getRangeText(rangeID);
  return {
    ...arming,
    payload: { ...payload, rangeText },
    isDelete: !rangeText || (!!rangeID && !ranges.isValidRange(rangeID, devices)),
  };
}

function findDevice({ id, device, payload }: SceneStep, devices: Devices) {
  // Several records can share one id, such as the parts of a thermostat, so the id alone doesn't
  // settle which is meant.
  const own = devices.filter((other) => other.id === id);
  if (hasOwnLights(device?.realType)) return own.find(({ type }) => hasOwnLights(type));
  if (!own.some(isThermostatMultiDevice)) return own[0];
  // The payload's field decides: { FreshAir: { status: 1 } } looks for 'VeltaFreshAir'. Without
  // such a field the stored type is used.
  const part = Object.keys(THERMOSTAT_PARTS).find((name) => isRecord(payload) && name in payload);
  const type = part ? THERMOSTAT_PARTS[part as keyof typeof THERMOSTAT_PARTS] : device?.type;
  // Both types pass through the same conversion, so that two names for one type can still match.
  return own.find((other) => recoverDeviceType(other.type) === recoverDeviceType(type ?? ''));
}

/** A remote is kept on its hub, which is what the action names. */
function remoteAction(action: SceneStep, devices: Devices): SceneStep {
  const { device: stored = {}, payload } = action;
  const remote = stored.rid ? devices.find(({ id }) => id === stored.rid) : undefined;
  if (stored.type !== 'customize') {
    // Unwraps the chosen state: { code, device: { payload: { status: 0 } } } becomes { status: 0
    // }.
    const chosen = (payload as { device?: { payload?: unknown } } | undefined)?.device?.payload;
    const device = { ...(remote ?? stored) };
    return { ...action, name: device.name, device, payload: chosen, isDelete: !remote };
  }
  const code = (payload as { selfcode?: string } | undefined)?.selfcode;
  const key = remote?.command?.find(({ id }) => id === code);
  // A learned key needs both its remote and its command; if either is gone, the action keeps its
  // old name and loses its id.
  if (!remote || !key) {
    return { type: 'device', id: '', name: action.name, device: stored, payload, isDelete: true };
  }
  // The remote 'TV' with the key 'Mute' is shown as 'TV-Mute', and the id changes from the hub's
  // to the remote's.
  const name = `${remote.name}-${key.name}`;
  const device = { ...remote, name, commandId: key.id };
  return { type: 'device', id: remote.id, name, device, payload, isDelete: false };
}

/** Names the channel or the part of the device that is meant, where it has any. */
function withPartName(action: SceneStep): SceneStep {
  const device = action.device as Equipment;
  if (isThermostatMultiDevice(device)) {
    // A part is recognised by the icon entry that equals its device type; without a name there,
    // the device's name stays.
    const part = channelIcons(device.icon)?.find((entry) => entry?.icon === device.type);
    const name = part?.name || action.name;
    return { ...action, name, device: { ...device, name } };
  }
  const switchIndex = channelOf(action.payload as DevicePayload);
  // No channel, or channel 0, leaves the action as it is, as do kinds without channels to name.
  if (!switchIndex || !['switch', 'curtain', 'socket'].includes(getDeviceType(device))) {
    return action;
  }
  // The panel or gateway keeps its own name here, and only the channel number is added.
  if (hasOwnLights(device.realType)) return { ...action, device: { ...device, switchIndex } };
  const name = channelName(device, switchIndex);
  const icon = ownChannel(device, switchIndex)?.icon || device.type;
  return { ...action, name, device: { ...device, name, icon, switchIndex } };
}
