import { newDevice } from './device-kinds.ts';
import type { DeviceRecord, ThingEntry } from './records.ts';

/** The hub's own place among its devices. */
const HUB = '0000000000000000';

/** A serial number begins with what the thing is. */
export const SERIAL_PREFIXES: Record<string, string> = {
  Gateway: 'GW',
  TouchPanelGateway: 'TP',
  SwitchGateway: 'SG',
  HalvoGateway_KQ4: 'HW',
  BlemeshGateway: 'SS',
  TrackSocket: 'TS',
  Lock_K481: 'VL',
  Lock_K241: 'LK',
};

/** Locks that another platform knows by an id of its own. */
const ON_OTHER_PLATFORM = /K591|K251|K265|M137/;

/** It would sleep from 22:30 to 06:30 in UTC+8. */
const VIDEO_LOCK = { streamVer: '1.0.4', Sleep: 0, startTime: '14:30', endTime: '22:30' };

/** A thing that was just bought: a gateway, smart socket, track socket or lock. */
export function newThing(serial: string, type: string): ThingEntry {
  const record = newDevice(serial, type);
  if (type.startsWith('Lock')) {
    const own = ON_OTHER_PLATFORM.test(type)
      ? { iotId: `iot-${serial}` }
      : { mcuSN: `MCU${serial}`, ...(type === 'Lock_K481' && VIDEO_LOCK) };
    return { lock: { ...record, ...own } };
  }
  const address = `192.168.1.${20 + ((Number(serial.slice(-2)) || 0) % 100)}`;
  if (type === 'BlemeshGateway') record.payload!.ip = address;
  else if (type.includes('Gateway')) record.payload!.ipAddress = address;
  if (type === 'TrackSocket') return { socket: record };
  if (type === 'BlemeshGateway' || type === 'HalvoGateway_KQ4') {
    return { gateway: record, devices: {} };
  }
  const isHub = type === 'Gateway';
  const own: DeviceRecord = {
    id: isHub ? HUB : serial,
    type: isHub ? 'Gateway_COO' : type,
    alive: 1,
    version: { DateCode: '41104', mcuVer: '1.7.2' },
  };
  return {
    gateway: record,
    devices: {
      [own.id!]: own,
      ...(isHub && { VIRTSECURITYNODE: newDevice('VIRTSECURITYNODE', 'ThirdPartyDevice') }),
    },
    subgateway: {},
    automation: isHub ? { 999: { enable: 0, range: '{}', action: '[]', trigger: '[]' } } : {},
    linkage: {},
  };
}
