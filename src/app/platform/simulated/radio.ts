import { lookAround } from './around';
import { MeshDevice } from './mesh-device';
import { simulatedPhone } from './phone';

/** A Bluetooth device near the simulated phone. */
export interface RadioDevice {
  mac: string;
  name?: string;
  /** False for those that only tell that they are there. */
  connectable?: false;
  /** On a device that waits for the home's Wi-Fi: how its serial number begins. */
  serialPrefix?: string;
  /** One of the home's own, which takes a firmware. */
  mesh?: MeshDevice;
}

/** What is in the air; a new kind of device is a new row. */
const DEVICES: RadioDevice[] = [
  { mac: 'A4:C1:38:10:00:01', name: 'CORVANT-SOCKET-0001', serialPrefix: 'SS' },
  { mac: 'A4:C1:38:10:00:02', name: 'CORVANT-TRACK-0002', serialPrefix: 'TS' },
  { mac: 'A4:C1:38:10:00:03', name: 'CORVANT-VIDEOLOCK-0003', serialPrefix: 'VL' },
  { mac: 'A4:C1:38:10:00:04', name: 'CORVANT-MESH-0004', connectable: false },
  { mac: '5C:02:72:AA:10:05', name: 'Headphones' },
  { mac: '5C:02:72:AA:10:06' },
];

/** The locks that wait to be set up, as the Tuya platform's own scan sees them. */
export const TUYA_LOCKS: RadioDevice[] = [{ mac: 'DC:23:4D:20:00:01', name: 'CORVANT-LOCK-2001' }];

/** The home's devices of the mesh. They tell no name, since they wait for nobody to add them. */
export const meshDevices = new Map<string, RadioDevice>();

export async function meetMeshDevices(): Promise<void> {
  for (const { id, version } of await lookAround<{ id: string; version: string }>('mesh')) {
    const mac = id.toUpperCase().replace(/..(?!$)/g, '$&:');
    if (!meshDevices.has(id)) meshDevices.set(id, { mac, mesh: new MeshDevice(id, version) });
  }
}

const inTheAir = () => [...DEVICES, ...meshDevices.values()].filter((it) => !it.mesh?.isRestarting);

export const devicesInReach = (devices = inTheAir()): RadioDevice[] => {
  const { bluetooth, devicesInReach } = simulatedPhone().state;
  return bluetooth && devicesInReach ? devices : [];
};

/** What the phone connects with. iOS hides the devices' addresses. */
export const idOf = ({ mac }: RadioDevice): string =>
  simulatedPhone().kind === 'ios' ? `5F3C0000-0000-4000-8000-${mac.replaceAll(':', '')}` : mac;

/** Repeats itself until the returned operation is called. */
export function sight(devices: () => RadioDevice[], see: (device: RadioDevice) => void) {
  const look = () => devices().forEach(see);
  const first = setTimeout(look, 100);
  const timer = setInterval(look, 1_000);
  return () => {
    clearTimeout(first);
    clearInterval(timer);
  };
}
