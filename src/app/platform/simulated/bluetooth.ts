/*
 * Plays a Bluetooth LE radio on top of the simulated phone. Scan results, notifications and lost
 * connections all travel as events of the phone, which `addListener` passes on. A caller connects
 * first, since reading, writing and notifications fail without a connection. Writes to a device of
 * the mesh go through `tell`, whose answers come back as notification events; writes to other
 * devices are just recorded.
 */
import type {
  BluetoothLePlugin,
  BooleanResult,
  DeviceIdOptions,
  GetMtuResult,
  ReadOptions,
  ReadResult,
  ScanResultInternal,
  WriteOptions,
} from '@capacitor-community/bluetooth-le';
import type { PluginListenerHandle } from '@capacitor/core';
import { fromHex, toHex } from '../../utils/bytes';
import type { MeshDevice } from './mesh-device';
import { SimulatedPermissions } from './permissions';
import { simulatedPhone } from './phone';
import { type RadioDevice, devicesInReach, idOf, meetMeshDevices, sight } from './radio';

/**
 * A radio with the devices of `radio.ts`. What is written to them stands in `phone.done`; they answer with
 * `phone.emit('notification|<id>|<service>|<characteristic>', { value: '00ff' })`.
 * The home's devices of the mesh answer by themselves.
 */
export class SimulatedBluetooth implements Partial<BluetoothLePlugin> {
  private readonly phone = simulatedPhone();
  /**
   * Ids of the devices with an open connection. `connect` adds to it and `lose` removes, so that a
   * removal comes with its `disconnected` event.
   */
  private readonly connected = new Set<string>();
  /**
   * Set while a scan runs, so it also tells `requestLEScan` that one is under way.
   */
  private stopSighting?: () => void;

  constructor() {
    // Any change of the phone may put a device out of reach, so open connections are checked again
    // each time. Deleting the current entry while looping over a Set is allowed and skips no
    // other.
    this.phone.on('change', () => {
      for (const id of this.connected) if (!isInReach(id)) this.lose(id);
    });
  }

  async initialize(): Promise<void> {
    // iOS has one permission for Bluetooth; Android needs both scanning and connecting, and
    // refusing one of them makes the whole call fail.
    const { granted } = await new SimulatedPermissions().request({
      permissions:
        this.phone.kind === 'ios'
          ? ['bluetooth']
          : ['android.permission.BLUETOOTH_SCAN', 'android.permission.BLUETOOTH_CONNECT'],
    });
    if (!granted) throw new Error('Permission denied.');
  }

  async isEnabled(): Promise<BooleanResult> {
    return { value: this.phone.state.bluetooth };
  }

  async requestEnable(): Promise<void> {
    if (this.phone.kind === 'ios') throw new Error('requestEnable is not available on iOS.');
    if (this.phone.ask('bluetooth') !== 'yes') throw new Error('requestEnable failed.');
    this.phone.change({ bluetooth: true });
  }

  async requestLEScan(): Promise<void> {
    if (this.stopSighting) throw new Error('Already scanning. Stopping now.');
    // Without a simulator there is no home around the phone.
    meetMeshDevices().catch(() => undefined);
    // The search for mesh devices above isn't awaited, so the scan starts at once. `sight` gets
    // the function itself, not a list taken now.
    this.stopSighting = sight(devicesInReach, (device) =>
      this.phone.emit('onScanResult', advertisement(device, this.phone.kind === 'ios')),
    );
  }

  /**
   * Does nothing without a scan. Clearing the field is what permits the next one.
   */
  async stopLEScan(): Promise<void> {
    this.stopSighting?.();
    this.stopSighting = undefined;
  }

  async connect({ deviceId }: DeviceIdOptions): Promise<void> {
    await takeTime();
    // Looked up after the delay, so a device that leaves in the meantime can't be connected.
    if (!isInReach(deviceId)) throw new Error('Connection timeout.');
    this.connected.add(deviceId);
  }

  async disconnect({ deviceId }: DeviceIdOptions): Promise<void> {
    // A second call emits no second `disconnected` event.
    if (this.connected.has(deviceId)) this.lose(deviceId);
  }

  async getMtu({ deviceId }: DeviceIdOptions): Promise<GetMtuResult> {
    this.needConnection(deviceId);
    return { value: 512 };
  }

  async write(options: WriteOptions): Promise<void> {
    this.needConnection(options.deviceId);
    await takeTime();
    // The device may have been lost during the wait, so the connection is checked a second time. A
    // write that fails here is neither recorded nor heard by the device.
    if (!this.connected.has(options.deviceId)) throw new Error('Write timeout.');
    this.phone.do('bluetooth.write', options);
    this.tell(options);
  }

  /** The chunks of an image are too many to list, and go as fast as the device answers. */
  async writeWithoutResponse(options: WriteOptions): Promise<void> {
    // Devices outside the mesh take the ordinary path, with its delay and its record.
    if (!meshDevice(options.deviceId)) return this.write(options);
    this.needConnection(options.deviceId);
    this.tell(options);
  }

  async read({ deviceId }: ReadOptions): Promise<ReadResult> {
    this.needConnection(deviceId);
    return { value: '00' };
  }

  /**
   * There is no subscription to keep: notifications are emitted to whoever listens for their
   * event, whether or not this was called.
   */
  async startNotifications({ deviceId }: ReadOptions): Promise<void> {
    this.needConnection(deviceId);
  }

  async stopNotifications({ deviceId }: ReadOptions): Promise<void> {
    this.needConnection(deviceId);
  }

  async addListener(event: string, receiver: (data: never) => void): Promise<PluginListenerHandle> {
    const remove = this.phone.on(event, receiver);
    return { remove: async () => void remove() };
  }

  /**
   * Hands the bytes to the mesh device and turns its answers into events; for other devices
   * nothing happens.
   */
  private tell({ deviceId, service, value }: WriteOptions): void {
    meshDevice(deviceId)?.hear(Uint8Array.from(fromHex(String(value))), (short, frame) => {
      // Puts the short name into the service's long UUID: with service
      // `0000180a-0000-1000-8000-00805f9b34fb`, `FED8` becomes
      // `0000fed8-0000-1000-8000-00805f9b34fb`.
      const characteristic = `0000${short.toLowerCase()}${service.slice(8)}`;
      const event = `notification|${deviceId}|${service}|${characteristic}`;
      // Answers come after a timeout, by which time the connection may be gone; such an answer is
      // dropped.
      if (this.connected.has(deviceId)) this.phone.emit(event, { value: toHex(frame) });
    });
  }

  /**
   * The id goes first, so a listener that reacts to the event finds the device already
   * disconnected.
   */
  private lose(id: string): void {
    this.connected.delete(id);
    this.phone.emit(`disconnected|${id}`);
  }

  private needConnection(id: string): void {
    if (!this.connected.has(id)) throw new Error('Not connected to device.');
  }
}

/**
 * A device that doesn't say whether it is connectable counts as connectable.
 */
const isInReach = (id: string) =>
  devicesInReach().some((device) => device.connectable !== false && idOf(device) === id);

const meshDevice = (id: string): MeshDevice | undefined =>
  devicesInReach().find((device) => idOf(device) === id)?.mesh;

const takeTime = () => new Promise((resolve) => setTimeout(resolve, 30));

function advertisement(device: RadioDevice, isIos: boolean): ScanResultInternal<string> {
  // The address goes out last byte first: `AA:BB:CC:DD:EE:FF` becomes `ff ee dd cc bb aa`. It is
  // added just for iOS, in the manufacturer data.
  const backwards = device.mac.split(':').reverse().join(' ').toLowerCase();
  return {
    device: { deviceId: idOf(device), name: device.name },
    localName: device.name,
    ...(isIos && {
      connectable: device.connectable ?? true,
      manufacturerData: { 1447: `01 00 00 00 00 00 ${backwards}` },
    }),
  };
}
