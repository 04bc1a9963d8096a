/*
 * Makes, sorts and names the devices of a template's room. newDevice builds a full record from the
 * picked kind, with channels that have no name yet; sortDevices puts the devices in a fixed order,
 * and nameDevices fills in the names for a whole room. Numbers depend on that order, so naming
 * sorts first.
 */
import { type DeviceType, nameKeyOf } from '../../../service/device/device-types';
import { keyCount } from '../../../service/device/channels';
import { getDeviceIcon } from '../../../service/device/icons';
import { isVeltaDevice } from '../../../service/device/picker-lists';
import { DeviceHandlePayload } from '../../../service/device/state-words';
import { getDeviceType, isPanelGateway } from '../../../service/device/type-lists';
import type { TemplateChannel, TemplateDevice } from '../../../service/model/template';
import type { Texts } from '../../../service/text.service';
import { FREE_KEYS, type Room } from '../wizard/rooms';

type ByType<T> = Readonly<Partial<Record<string, T>>>;

/** Kinds that a template holds under the type that their gateway reports. */
const FOLDED: ByType<DeviceType> = {
  VeltaCurtain_1gang: 'Curtain_1gang',
  VeltaCurtain_2gang: 'Curtain_2gang',
};

const PARTS: ByType<readonly DeviceType[]> = {
  ThermostatDual: ['VeltaAirCondition', 'VeltaFloorHeating'],
  ThermostatMulti: ['VeltaAirCondition', 'VeltaFloorHeating', 'VeltaFreshAir'],
};

/** Switches start on. */
const SWITCH_PAYLOAD = { status: 1 };
const PAYLOADS: ByType<object> = {
  VeltaFreshAir: DeviceHandlePayload.FreshAir,
  VeltaFloorHeating: DeviceHandlePayload.FloorHeating,
};

/** The order of a room's devices. */
const ORDER: readonly string[] = [
  'Curtain_1gang',
  'Curtain_2gang',
  'TouchPanelGateway',
  'AirQualitySensor',
  'SosSensor',
  'VeltaSwitch_1gang',
  'VeltaSwitch_2gang',
  'VeltaSwitch_3gang',
  'VeltaSocket_1gang',
  'VeltaSocket_2gang',
  'VeltaSceneSwitch_2gang',
  'VeltaSceneSwitch_4gang',
  'VeltaSceneSwitch_6gang',
  'AudibleAndVisualAlarm',
  'WaterDetector',
  'HumanPresenceSensor',
  'InfraredCurtainDetector',
  'SwitchGateway',
  'VeltaAirCondition',
  'VeltaFreshAir',
  'VeltaFloorHeating',
  'ThermostatMulti',
  'ThermostatDual',
] satisfies DeviceType[];

export function newDevice(kind: DeviceType, id: string, room: Room, texts: Texts): TemplateDevice {
  // From here on type is the folded one and kind the picked one; realType and the shown type name
  // keep the kind. Payload and keys are spread into new objects, so devices don't share the
  // constants.
  const type = FOLDED[kind] ?? kind;
  const typeName = texts.get(`device_type.${kind}`);
  const iconDevice = channelsOf(type);
  return {
    id,
    name: typeName,
    type,
    realType: kind,
    iconType: type,
    icon: JSON.stringify(iconDevice),
    iconDevice,
    typeName,
    defaultTypeName: texts.get(`default_type_name.${nameKeyOf(type)}`),
    payload: { ...(getDeviceType({ type }) === 'switch' ? SWITCH_PAYLOAD : PAYLOADS[type]) },
    alive: 1,
    scenes: [...FREE_KEYS],
    roomId: room.id,
    roomName: room.name,
    floor: room.floor,
    ...(type === 'TouchPanelGateway' && { isMaster: 0, masterconnect: 0 }),
  };
}

function channelsOf(type: DeviceType): TemplateChannel[] {
  const times = (count: number, channel: Omit<TemplateChannel, 'name'>) =>
    Array.from({ length: count }, () => ({ name: '', ...channel }));
  const parts = PARTS[type];
  if (parts) return parts.map((part) => ({ name: '', icon: part, type: part }));
  if (isPanelGateway(type)) {
    const light = {
      icon: 'VeltaSwitch_1gang',
      type: 'VeltaSwitch_2gang',
      isGateway: true,
    } as const;
    // The panel itself comes first, then its two lights; isGateway marks the lights, and stemOf
    // names them by it.
    return [...times(1, { icon: type }), ...times(2, light)];
  }
  switch (getDeviceType({ type })) {
    case 'switch':
      return times(keyCount(type), { icon: type });
    case 'curtain':
      return times(keyCount(type), { icon: 'curtain' });
    default:
      return times(1, { icon: getDeviceIcon({ type }) });
  }
}

/** A newer type stands behind its family; what templates from elsewhere hold comes first. */
function placeOf({ iconType: type }: TemplateDevice): number {
  const place = ORDER.indexOf(type ?? '');
  if (place >= 0 || !isVeltaDevice(type)) return place;
  const family = getDeviceType({ type });
  // Half a place puts the type between neighbours: a family whose last member stands at 12 gives
  // 12.5, before 13. A family that isn't listed gives -0.5, still after the unknown types at -1.
  return ORDER.findLastIndex((other) => getDeviceType({ type: other }) === family) + 0.5;
}

export const sortDevices = (devices: readonly TemplateDevice[]): TemplateDevice[] =>
  [...devices].sort((a, b) => placeOf(a) - placeOf(b));

/** Names the devices after their room, and the channels that the installer hasn't seen yet after their kind. */
export function nameDevices(room: Room, texts: Texts): Room {
  // Channel names of edited devices are reserved before any name is made, so a generated one can't
  // repeat them, wherever the device stands in the order. The set is per room; other rooms may
  // repeat a name.
  const kept = room.devices.flatMap(({ edited, iconDevice }) => (edited ? iconDevice : []));
  const taken = new Set(kept.map(({ name }) => name));
  // With Light taken, a channel that may stand alone becomes Light1. One that may not starts at
  // Light1, and the next gets Light2.
  const freeName = (stem: string, mayStandAlone: boolean) => {
    let name = mayStandAlone ? stem : `${stem}1`;
    for (let number = 1; taken.has(name); number++) name = `${stem}${number}`;
    taken.add(name);
    return name;
  };
  const sorted = sortDevices(room.devices);
  const devices = sorted.map((device) => {
    const { defaultTypeName = '', edited } = device;
    // Devices are grouped by default type name, the stem that they would share. Only a single
    // device with a single channel may go without a number.
    const group = sorted.filter((other) => other.defaultTypeName === device.defaultTypeName);
    const isAlone = group.length === 1 && device.iconDevice.length === 1;
    const iconDevice = device.iconDevice.map((channel) =>
      edited ? channel : { ...channel, name: freeName(stemOf(device, channel, texts), isAlone) },
    );
    // The device's own name is renewed even if it was edited; only its channels are kept. The
    // second of a group ends in 2, and a lone one in 1.
    const name = `${room.name}${defaultTypeName}${group.indexOf(device) + 1}`;
    return { ...device, name, iconDevice };
  });
  return { ...room, devices };
}

function stemOf(
  { defaultTypeName = '', realType }: TemplateDevice,
  channel: TemplateChannel,
  texts: Texts,
): string {
  // A panel gateway with the default name Panel gets Panel1 for itself; its lights get the word
  // for light added and are numbered 1 and 2.
  if (channel.icon === 'Socket_USB') return 'USB';
  if (channel.isGateway) return defaultTypeName + texts.get('device_type.light');
  if (!PARTS[realType]) return defaultTypeName;
  const whole = realType === 'ThermostatMulti' ? 'thermostatMulti' : 'thermostatDual';
  return texts.get(`engmode.${whole}`) + texts.get(`device_type.${channel.type}`);
}
