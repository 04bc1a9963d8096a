import type { DeviceRecord } from '../model/device';
import type { ReplyEvent } from '../model/reply-event';

/** The changed part of a device's state; null for a device that was removed. */
export type DeviceReport = Partial<DeviceRecord> | null;

/** Under which names the things of a home put what they report. */
interface Reported {
  /** Gateways, through the cloud: their devices, or themselves. */
  state?: { reported?: { devices?: Record<string, DeviceReport>; gateway?: DeviceReport } };
  /** Gateways, in a device report. */
  data?: Record<string, DeviceReport>;
  lock?: DeviceReport;
  /** Smart sockets: themselves. */
  gateway?: DeviceReport;
  /** Smart sockets: a Bluetooth device that they serve, whose report is all of this. */
  mac?: string;
  /** Wi-Fi products. */
  socket?: DeviceReport;
}

/** What a message of a home's thing ("shadow/update", "device/report") tells of the devices, by device id. */
export function deviceReports({
  gatewayType,
  gateway: sender = '',
  data,
}: ReplyEvent): Readonly<Record<string, DeviceReport>> {
  const { state, data: listed, lock, gateway, mac, socket } = data as Reported;
  const own = (report?: DeviceReport) => (report ? { [sender]: report } : {});
  switch (gatewayType.toLowerCase()) {
    case 'lock':
      return lock?.id ? { [lock.id]: lock } : own(lock);
    case 'wifi':
      return own(socket);
    case 'ble':
      return mac && mac !== sender ? { [mac]: data as Partial<DeviceRecord> } : own(gateway);
    default:
      return state?.reported?.devices ?? listed ?? own(unkeyed(state?.reported?.gateway, sender));
  }
}

/** The home, which hears first, puts a panel's record under its serial number in place of its report. */
const unkeyed = (report: DeviceReport | undefined, serialNo: string) =>
  (report as Partial<Record<string, DeviceReport>> | undefined)?.[serialNo] ?? report;
