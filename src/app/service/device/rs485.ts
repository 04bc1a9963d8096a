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

/** False when the port already speaks another protocol: the device is then not added. */
export function addDevice(
  configs: RS485Config[],
  device: RS485Device,
  port: number,
  lib: string,
): boolean {
  const config = configs.find((other) => other.port === port);
  if (!config) configs.push({ port, lib, devices: [device] });
  else if (config.lib === lib) config.devices.push(device);
  else return false;
  return true;
}

/** False when the port has no device with this address. A port without devices is forgotten. */
export function removeDevice(configs: RS485Config[], address: string, port: number): boolean {
  for (const [place, config] of configs.entries()) {
    const index = config.devices.findIndex((device) => device.rs485_addr === address);
    if (config.port !== port || index < 0) continue;
    config.devices.splice(index, 1);
    if (!config.devices.length) configs.splice(place, 1);
    return true;
  }
  return false;
}

/** The devices that a gateway reports, each with its port; whatever can't be addressed is left out. */
export function reportedDevices(
  reported: unknown,
): { device: RS485Device; port: number; lib: string }[] {
  return records<RS485Config>(reported).flatMap(({ port, lib, devices }) =>
    port && lib
      ? records<RS485Device>(devices)
          .filter((device) => device.rs485_addr)
          .map(({ rs485_addr = '', type = '', name, icon, room_id }) => ({
            device: {
              rs485_addr,
              type,
              name: name ?? '',
              icon: icon ?? null,
              room_id: room_id ?? 'unassigned',
            },
            port,
            lib,
          }))
      : [],
  );
}

const records = <T>(list: unknown): Partial<T>[] =>
  Array.isArray(list) ? list.filter((entry) => entry && typeof entry === 'object') : [];
