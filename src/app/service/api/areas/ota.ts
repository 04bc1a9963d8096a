import { flag, list, record, text } from '../../../utils/shape';
import { firmwareJob, firmwareReport } from '../../model/firmware';
import type { Cloud } from './cloud';

const job = (serialNo: string, jobId: string) =>
  `ota-management/job-service?serialNo=${encodeURIComponent(serialNo)}&jobId=${encodeURIComponent(jobId)}`;

/** Firmware: upgrade jobs in the cloud, and images that the app brings over Bluetooth. */
export const ota = (cloud: Cloud) => ({
  getHomeOTAVersion: (homeId: string) =>
    cloud.get('ota-management/bulk-job-service', { homeId }, list(firmwareReport)),

  upgradeAll: (homeId: string, jobs: { serialNo: string; jobId: string }[]) =>
    cloud.post('ota-management/bulk-job-service', { homeId, jobs }),

  upgradeCancel: (homeId: string) => cloud.delete('ota-management/bulk-job-service', { homeId }),

  getOTAVersion: (serialNo: string) =>
    cloud.get('ota-management/device-version-service', { serialNo }, firmwareReport),

  /**
   * Upgrades "gateway", "all" devices (null, too), or the device with that id.
   * `executeTime` is in seconds since the epoch; null is now.
   */
  upgradeOTA: (
    serialNo: string,
    jobId: string,
    updateTarget: string | null = 'gateway',
    executeTime: number | null = null,
  ) => cloud.post(job(serialNo, jobId), { device: updateTarget, executeTime }, firmwareJob),

  getOTAUpgradeStatus: (serialNo: string, jobId: string) =>
    cloud.get(job(serialNo, jobId), undefined, firmwareJob),

  cancelOTAUpgrade: (serialNo: string, jobId: string) => cloud.delete(job(serialNo, jobId)),

  getLatestDeviceVersion: (pid: string, mac: string, deviceType: string, serialNo: string) =>
    cloud.get(
      'ota-management/ble-device/bin',
      { pid, mac, deviceType, serialNo },
      record({ newVersion: text, url: text }),
    ),

  reportLatestDeviceVersion: (pid: string, mac: string, version: string, serialNo: string) =>
    cloud.post('ota-management/ble-device/bin', { pid, mac, version, serialNo }),

  /** The challenge for the device. `mac` in lower case, without colons. */
  getOTARandomString: (mac: string, pid: string) =>
    cloud.get('ota-management/ble-device/random', { mac, pid }, record({ random: text })),

  /** Whether the device's answer is right, and the key of the update. */
  checkCipher: (mac: string, pid: string, random: string, chipher: string) =>
    cloud.post(
      'ota-management/ble-device/chipher',
      { mac, pid, random, chipher },
      record({ result: flag, bleKey: text }),
    ),
});
