import { parseJson } from '../../utils/parse-json';
import { isRecord, text } from '../../utils/shape';
import { without } from '../../utils/without';
import { getDeviceType, isGateway } from '../device/type-lists';
import type {
  StoredDevice,
  TemplateContent,
  TemplateDevice,
  WorkingContent,
} from '../model/template';
import { isCombinedThermostat, uniqueElements } from './template-devices';

/** These store the list of their channels in `icon`; all others store an icon's name. */
const storesChannels = (device: Pick<TemplateDevice, 'type' | 'realType'>): boolean =>
  ['switch', 'curtain', 'socket'].includes(getDeviceType(device)) || isGateway(device.realType);

const asWholeThermostat = ({ realType, iconDevice }: Omit<TemplateDevice, 'devices'>) => ({
  type: realType,
  icon: JSON.stringify(iconDevice),
});

/** From what the cloud keeps to what the app works on. An id without a device is passed over. */
export function reconfigTplData(stored: TemplateContent): WorkingContent {
  const content = structuredClone(stored);
  const byId = new Map(content.devices.map((device) => [device.id, workingDevice(device)]));
  const named = (ids: readonly string[] = []) => ids.flatMap((id) => byId.get(id) ?? []);

  for (const { id, type, devices: served } of content.devices) {
    if (!isGateway(type)) continue;
    // No gateway serves another: such a ring could never be written down again.
    const devices = named(served).filter((device) => !isGateway(device.type));
    Object.assign(byId.get(id)!, { devices, devIdList: devices.map((device) => device.id) });
  }
  const rooms = content.rooms.map((room) => {
    const devices = named(room.devlists);
    return { ...room, devices, devTypeLists: uniqueElements(devices) };
  });
  return {
    ...content,
    rooms,
    devices: [...new Set(rooms.flatMap(({ devices }) => devices))],
    gateways: content.gateways.map((gateway) => {
      const { devices = [], devIdList = [] } = byId.get(gateway.id) ?? {};
      return { ...gateway, devices, devIdList };
    }),
    constructedRooms: content.constructedRooms.map((floor) => ({
      ...floor,
      rooms: rooms.filter((room) => room.floor === floor.name),
    })),
  };
}

function workingDevice(stored: StoredDevice): TemplateDevice {
  const device = without(stored, 'devices');
  if (isCombinedThermostat(device.realType)) return { ...device, ...asWholeThermostat(device) };
  if (storesChannels(device)) return device;
  return { ...device, icon: JSON.stringify({ name: device.name, icon: device.icon }) };
}

type Storable = Omit<WorkingContent, 'constructedRooms'> & {
  constructedRooms: readonly { name: string }[];
};

/** The way back. The parts of a combined thermostat become one record, named as its room has it. */
export function reconfigStoreTplData(working: Storable): TemplateContent {
  const inRooms = new Map(
    working.rooms.flatMap(({ devices = [] }) => devices.map((device) => [device.id, device])),
  );
  const devices = new Map<string, StoredDevice>();
  for (const device of working.devices) {
    if (devices.has(device.id)) continue;
    const isPart = isCombinedThermostat(device.realType) && device.type !== device.realType;
    const name = (isPart && inRooms.get(device.id)?.name) || device.name;
    devices.set(device.id, storedDevice({ ...device, name }));
  }
  return structuredClone({
    ...working,
    rooms: working.rooms.map((room) => without(room, 'devices', 'devTypeLists', 'filterDevices')),
    devices: [...devices.values()],
    gateways: working.gateways.map((gateway) =>
      storedDevice({ ...gateway, devices: gateway.devices ?? [] }),
    ),
    constructedRooms: working.constructedRooms.map(({ name }) => ({ name })),
  });
}

function storedDevice(working: TemplateDevice): StoredDevice {
  const device = without(working, 'devices', 'devIdList');
  if (working.devices) {
    return { ...device, devices: [...new Set(working.devices.flatMap(({ id }) => id || []))] };
  }
  if (isCombinedThermostat(device.realType)) return { ...device, ...asWholeThermostat(device) };
  return storesChannels(device) ? device : { ...device, icon: iconName(device.icon) };
}

/** The wizard leaves a list in the field, loading leaves one record, and a name is a name. */
function iconName(icon = ''): string {
  const held = parseJson(icon);
  if (!held) return icon;
  const first: unknown = Array.isArray(held) ? held[0] : held;
  return isRecord(first) ? text(first['icon']) : '';
}
