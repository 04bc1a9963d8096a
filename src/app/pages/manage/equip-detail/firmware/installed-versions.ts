import { isSpsDevice, isWifiDevice, isZigbeeDevice } from '../../../../service/device/type-lists';
import type { DeviceRecord } from '../../../../service/model/device';
import type { Versions } from '../../../../service/upgrade-ota/job-rules';

/** Each kind of device keeps them in other fields. */
export function installedVersions(device: Readonly<DeviceRecord>): Versions {
  const { type, version, ver, wifiVer, mcuVer, streamVer } = device;
  if (isZigbeeDevice(type)) {
    const { DateCode, mcuVer: cooVersion } = (typeof version === 'object' && version) || {};
    return { deviceVersion: DateCode, cooVersion };
  }
  if (isSpsDevice(type))
    return { deviceVersion: typeof version === 'string' ? version : undefined };
  if (!isWifiDevice(type)) return { deviceVersion: ver };
  const streamVersion = type === 'Lock_K481' ? streamVer : undefined;
  return { deviceVersion: wifiVer, cooVersion: mcuVer, streamVersion };
}

/** What stands under the row's title. */
export function versionLines(
  { type, modelId }: Pick<DeviceRecord, 'type' | 'modelId'>,
  { deviceVersion, cooVersion, streamVersion }: Versions,
): string[] {
  const line = (before: string, version?: string) => (version ? [before + version] : []);
  if (isWifiDevice(type)) {
    const wifi = [deviceVersion, streamVersion].filter(Boolean).join('_');
    return [...line('Wi-Fi: ', wifi), ...(type === 'Lock_K591' ? [] : line('MCU: ', cooVersion))];
  }
  if (modelId?.includes('_TZE284_ksubawat')) {
    return [...line('Zigbee:', deviceVersion), ...line('MCU:', cooVersion)];
  }
  return [...line(cooVersion ? 'Wi-Fi:' : 'V ', deviceVersion), ...line('Zigbee:', cooVersion)];
}
