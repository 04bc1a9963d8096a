import { anything, list, number, optional, record, text } from '../../../utils/shape';
import type { Cloud } from './cloud';

/** Gateways: certificate, replacement, sockets behind them, and the fault texts of air conditioners. */
export const gateway = (cloud: Cloud) => ({
  /** `CA` is PEM text, `p12` the gateway's client certificate in Base64. */
  getCertificate: (serialNo: string) =>
    cloud.get(
      'gateway-management/certificate-service',
      { serialNo },
      record({ CA: text, p12: text }),
    ),

  getGatewayBackUp: (oldSerialNo: string, newSerialNo: string) =>
    cloud.get(
      'gateway-management/gateway-replace-service',
      { oldSerialNo, newSerialNo },
      record({ backupList: list(record({ time: text, bucketName: text, pathName: text })) }),
    ),

  /** 801: the cloud does not know the new gateway's one-time number. */
  replaceGateway: (old: string, homeId: string, randomNo: string, newCopy: string) =>
    cloud.put('gateway-management/gateway-replace-service', {
      old,
      homeId,
      randomNo,
      new: newCopy,
    }),

  replaceTouchPanelGatewayWithQRCode: (old: string, homeId: string, qrCode: string) =>
    cloud.put('gateway-management/gateway-replace-service', { old, homeId, qrCode }),

  /** Has the cloud restore the installer's data onto the gateway. */
  syncGatewayData: (homeId: string, serialNo: string) =>
    cloud.post('gateway-management/gateway-restore-engineering', { homeId, serialNo }),

  /** Removes a Bluetooth-mesh device that smart sockets serve. */
  deleteDeviceInSps: (homeId: string, mac: string, roomId: string) =>
    cloud.delete('gateway-management/ble-device-service', { homeId, mac, roomId }),

  /**
   * The energy of a socket in Wh: of a day, month or year (`date`), or from `startDate` to `endDate`.
   * `energy` is JSON text of a list of numbers, "[-1]" without data.
   */
  queryElectricityConsumption: (
    data: { trackPlugId: string } & ({ date: string } | { startDate: string; endDate: string }),
  ) =>
    cloud.get(
      'gateway-management/single-wifi-electric-quantity-query-service',
      data,
      record({ lastRecord: number, energy: text }),
    ),

  getSpsOverloadHistory: (serialNo: string) =>
    cloud.get(
      'gateway-management/ble-overload-record-service',
      { serialNo },
      record({
        result: list(
          record({
            /** "underVoltage", "overVoltage", "overCurrent", "power" … */
            alarmType: text,
            alarmPower: number,
            alarmElectricCurrent: number,
            alarmVoltage: number,
            overloadDate: text,
          }),
        ),
      }),
    ),

  getTrackSocketNotification: (homeId: string, serialNo: string) =>
    cloud.get(
      'gateway-management/track-socket-service',
      { homeId, serialNo },
      record({ trackSocketSetting: anything }),
    ),

  configTrackSocketNotification: (homeId: string, serialNo: string, trackSocketSetting: unknown) =>
    cloud.post('gateway-management/track-socket-service', { homeId, serialNo, trackSocketSetting }),

  /** What a fault of an air conditioner means, and how to mend it. */
  getVRFErroeCode: (brandCode: string | number, errorCode: string) =>
    cloud.get(
      'gateway-management/external-gateway-error-code-service',
      { brandCode, errorCode },
      record({ codeInfoList: list(record({ errorInfo: text, scheme: optional(text) })) }),
    ),
});
