import { isRecord } from '../../utils/shape';
import type { RS485Config, RS485Device } from '../model/device';

/** The devices that the wired gateway's serial buses can have, as the picker lists them. */
export const RS485DeviceTypeList = [
  {
    key: '_rs_oxacrtn_motor',
    labelKey: 'manage.rs485_types.curtain_motor',
    icon: 'CurtainMotor',
  },
  { key: 'curtain', labelKey: 'manage.rs485_types.curtain', icon: 'curtain' },
  { key: 'thermostat', labelKey: 'manage.rs485_types.thermostat', icon: 'ThermostatDual' },
  { key: 'gatewayMaisi', labelKey: 'manage.rs485_types.maisi_gateway', icon: 'GatewayMaisi' },
  { key: 'radar_24g', labelKey: 'manage.rs485_types.radar_24g', icon: 'MMWaveRadar' },
  { key: 'human_sensor', labelKey: 'manage.rs485_types.infrared', icon: 'HumanPresenceSensor' },
  { key: 'air_quality', labelKey: 'manage.rs485_types.air_quality', icon: 'AirSensor' },
  { key: 'water_leak', labelKey: 'manage.rs485_types.water_leak', icon: 'WaterDetector' },
  { key: 'smoke', labelKey: 'manage.rs485_types.smoke', icon: 'SmokeDetector' },
  { key: 'gas', labelKey: 'manage.rs485_types.gas', icon: 'CombustibleGasDetector' },
  { key: 'dali', labelKey: 'manage.rs485_types.dali', icon: 'GatewayDALI' },
  { key: 'scene', labelKey: 'manage.rs485_types.scene', icon: 'SceneSwitch_2gang' },
] as const;

/** What a port can speak; the texts are under "manage.rs485_protocol.". */
export const RS485ProtocolOption = [
  { labelKey: 'oxa_curtain', key: 'libcurtain_lib' },
  { labelKey: 'oxa_thermostat', key: 'libthermostat_lib' },
  { labelKey: 'maisi_gateway', key: 'libzhonghong_lib' },
] as const;

export const COM_PORTS = [1, 2, 3, 4, 5, 6, 7, 8];

/** The room of a device that is in none. */
export const UNASSIGNED = 'unassigned';

/** A device with the port that it hangs on, and what that speaks. */
export interface BusEntry {
  device: RS485Device;
  port: number;
  lib: string;
}

type Configs = readonly RS485Config[];

// Gateways tell numbers as texts, too, and get each back as they told it.
const isSame = (one: unknown, other: unknown) => String(one) === String(other);

/** At the end of its port; nothing when that speaks another protocol. */
function addRS485Device(configs: Configs, { device, port, lib }: BusEntry): Configs | undefined {
  const held = configs.find((config) => isSame(config.port, port));
  if (!held) return [...configs, { port, lib, devices: [device] }];
  if (held.lib !== lib) return undefined;
  return configs.map((config) =>
    config === held ? { ...held, devices: [...held.devices, device] } : config,
  );
}

const deviceAt = (configs: Configs, address: string, port: number) =>
  configs
    .find((config) => isSame(config.port, port))
    ?.devices.find(({ rs485_addr }) => isSame(rs485_addr, address));

/** A port without devices is forgotten. */
function removeRS485Device(configs: Configs, address: string, port: number): Configs {
  const gone = deviceAt(configs, address, port);
  return configs
    .map((config) => ({ ...config, devices: config.devices.filter((device) => device !== gone) }))
    .filter(({ devices }) => devices.length);
}

/**
 * The list with a new device, or with a changed one in place of what it was; else a text of "errors" that says why not.
 */
export function withEntry(
  configs: Configs,
  entry: BusEntry,
  old?: { address: string; port: number },
): Configs | 'rs485_other_protocol' | 'rs485_address_taken' {
  const others = old ? removeRS485Device(configs, old.address, old.port) : configs;
  const added = addRS485Device(others, entry);
  if (!added) return 'rs485_other_protocol';
  return deviceAt(others, entry.device.rs485_addr, entry.port) ? 'rs485_address_taken' : added;
}

/** What a gateway reports; whatever can't be addressed, or speaks another protocol than its port, is left out. */
export function readConfigs(reported: unknown): Configs {
  let configs: Configs = [];
  for (const { port, lib, devices } of records<RS485Config>(reported)) {
    for (const { rs485_addr, type = '', name, icon, room_id } of records<RS485Device>(devices)) {
      if (!port || !lib || !rs485_addr) continue;
      const device = {
        rs485_addr,
        type,
        name: name || '',
        icon: icon || null,
        room_id: room_id || UNASSIGNED,
      };
      configs = addRS485Device(configs, { device, port, lib }) ?? configs;
    }
  }
  return configs;
}

/** Rooms whose id is a number come first, by that number; the others as they appear. */
export function mapConfigsToRooms(configs: Configs): { roomId: string; entries: BusEntry[] }[] {
  const all = configs.flatMap(({ port, lib, devices }) =>
    devices.map((device) => ({ device, port, lib })),
  );
  const rank = (roomId: string) => (/^(0|[1-9]\d*)$/.test(roomId) ? Number(roomId) : Infinity);
  return [...new Set(all.map(({ device }) => String(device.room_id)))]
    .sort((a, b) => rank(a) - rank(b) || 0)
    .map((roomId) => ({
      roomId,
      entries: all.filter(({ device }) => isSame(device.room_id, roomId)),
    }));
}

const records = <T>(list: unknown) =>
  (Array.isArray(list) ? list.filter(isRecord) : []) as Partial<T>[];
