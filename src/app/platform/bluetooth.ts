import type {
  BluetoothLePlugin,
  ReadResult,
  ScanResultInternal,
} from '@capacitor-community/bluetooth-le';
import { fromHex, toHex } from '../utils/bytes';
import { Queue } from '../utils/queue';
import { listen, phoneKind, phonePlugin } from './phone';

const central = phonePlugin<BluetoothLePlugin>(
  'BluetoothLe',
  SIMULATED_PHONE &&
    (() => import('./simulated/bluetooth').then((m) => new m.SimulatedBluetooth())),
);

/** A device as a scan reports it. */
export interface BlePeripheral {
  /** To connect with: on Android the device's MAC address, on iOS something that the system made up. */
  id: string;
  name?: string;
  /** Only iOS tells it. */
  advertising?: {
    /** 1 when the device takes connections. */
    kCBAdvDataIsConnectable?: number;
    kCBAdvDataManufacturerData?: Uint8Array;
  };
}

/** One value of a device; services and characteristics go by short ids, such as "FEB3". */
export interface BleValue {
  device: string;
  service: string;
  characteristic: string;
}

/** Phones can't do two things with a device at once, and refuse a second scan. */
const queue = new Queue();
const scans = new Queue();
/** What ends the listening to an event, by its name. */
const listeners = new Map<string, () => void>();

/** A second initialisation would end all connections. */
let initialised: Promise<void> | undefined;

/** Whether Bluetooth is on; fails when the app may not know. */
export async function isBluetoothOn(): Promise<boolean> {
  initialised ??= central.initialize();
  try {
    await initialised;
  } catch (error) {
    initialised = undefined;
    throw error;
  }
  return (await central.isEnabled()).value;
}

/** Has the user switch Bluetooth on; fails when that is refused. Android only. */
export const switchBluetoothOn = (): Promise<void> => central.requestEnable();

/** Reports every sighting of every device until `stopScan`. */
export const scan = (onDevice: (device: BlePeripheral) => void): Promise<void> =>
  scans.run(async () => {
    await endScan();
    hear<Sighting>('onScanResult', (result) => onDevice(peripheral(result)));
    await central.requestLEScan({ allowDuplicates: true });
  });

export const stopScan = (): Promise<void> => scans.run(endScan);

async function endScan(): Promise<void> {
  stopHearing('onScanResult');
  await central.stopLEScan();
}

/** `onLost` is called when an established connection breaks, not when `disconnect` ends it. */
export async function connect(device: string, onLost: () => void): Promise<void> {
  const event = `disconnected|${device}`;
  let isConnected = false;
  hear(event, () => {
    if (!isConnected) return;
    stopHearing(device);
    onLost();
  });
  try {
    await central.connect({ deviceId: device, timeout: CONNECT_MS });
    isConnected = true;
  } catch (error) {
    stopHearing(event);
    throw error;
  }
}

export async function disconnect(device: string): Promise<void> {
  stopHearing(device);
  await central.disconnect({ deviceId: device });
}

/** How many bytes a write may carry; the phone has agreed on that with the device when it connected. */
export const grantedMtu = async (device: string): Promise<number> =>
  (await central.getMtu({ deviceId: device })).value;

export const readValue = async (of: BleValue): Promise<Uint8Array> =>
  bytesOf(await queue.run(() => central.read(address(of))));

export const writeValue = (of: BleValue, bytes: Uint8Array): Promise<void> =>
  queue.run(() => central.write({ ...address(of), value: toHex(bytes) }));

export const writeValueWithoutResponse = (of: BleValue, bytes: Uint8Array): Promise<void> =>
  queue.run(() => central.writeWithoutResponse({ ...address(of), value: toHex(bytes) }));

export async function notify(of: BleValue, receiver: (bytes: Uint8Array) => void): Promise<void> {
  hear<ReadResult>(notification(of), (result) => receiver(bytesOf(result)));
  await queue.run(() => central.startNotifications(address(of)));
}

export async function stopNotifying(of: BleValue): Promise<void> {
  stopHearing(notification(of));
  await queue.run(() => central.stopNotifications(address(of)));
}

/** Callers have limits of their own, all shorter than this. */
const CONNECT_MS = 60_000;

function hear<T = void>(event: string, receiver: (data: T) => void): void {
  stopHearing(event);
  listeners.set(event, listen<T>(central, event, receiver));
}

/** Ends what is heard of an event, or of a device. */
function stopHearing(part: string): void {
  for (const [event, stop] of listeners) {
    if (!event.includes(part)) continue;
    listeners.delete(event);
    stop();
  }
}

const uuid = (short: string) =>
  short.length === 4 ? `0000${short.toLowerCase()}-0000-1000-8000-00805f9b34fb` : short;

const address = ({ device, service, characteristic }: BleValue) => ({
  deviceId: device,
  service: uuid(service),
  characteristic: uuid(characteristic),
});

const notification = (of: BleValue) => {
  const { deviceId, service, characteristic } = address(of);
  return `notification|${deviceId}|${service}|${characteristic}`;
};

/** iOS puts blanks between the bytes. */
const bytes = (hex: unknown) => fromHex(String(hex ?? '').replace(/\s/g, ''));
const bytesOf = ({ value }: ReadResult) => Uint8Array.from(bytes(value));

/** Until the plug-in tells it, a device passes for one that takes connections. */
type Sighting = ScanResultInternal<string> & { connectable?: boolean };

function peripheral(result: Sighting): BlePeripheral {
  const { device, localName, manufacturerData, connectable = true } = result;
  const found = { id: device.deviceId, name: localName ?? device.name };
  if (phoneKind() !== 'ios') return found;
  const [[maker, data] = []] = Object.entries(manufacturerData ?? {});
  // The plug-in has taken the maker's number off the bytes.
  const number = Number(maker);
  return {
    ...found,
    advertising: {
      kCBAdvDataIsConnectable: Number(connectable),
      ...(maker && {
        kCBAdvDataManufacturerData: Uint8Array.of(number & 0xff, number >> 8, ...bytes(data)),
      }),
    },
  };
}
