import { newDevice } from '../home/device-kinds.ts';
import type { ThingEntry } from '../home/records.ts';
import type { Call } from './call.ts';
import { Refusal } from './refusal.ts';

const HUB = '0000000000000000';

/** What a thing is stands in the first letters of its serial number; anything else is a hub. */
const PRODUCTS: Record<string, (serial: string) => ThingEntry> = {
  TP: (serial) => ({ gateway: newDevice(serial, 'TouchPanelGateway'), devices: {} }),
  SG: (serial) => ({ gateway: newDevice(serial, 'SwitchGateway'), devices: {} }),
  HW: (serial) => ({ gateway: newDevice(serial, 'HalvoGateway_KQ4'), devices: {} }),
  SS: (serial) => ({ gateway: newDevice(serial, 'BlemeshGateway'), devices: {} }),
  TS: (serial) => ({ socket: newDevice(serial, 'TrackSocket') }),
  LK: (serial) => ({ lock: newDevice(serial, 'Lock_K241') }),
  VL: (serial) => ({ lock: newDevice(serial, 'Lock_K481') }),
};

function newHub(serial: string): ThingEntry {
  return {
    gateway: { ...newDevice(serial, 'Gateway') },
    devices: {
      [HUB]: newDevice(HUB, 'Gateway_COO'),
      VIRTSECURITYNODE: newDevice('VIRTSECURITYNODE', 'ThirdPartyDevice'),
    },
    subgateway: {},
    automation: { 999: { enable: 0, range: '{}', action: '[]', trigger: '[]' } },
    linkage: {},
  };
}

/**
 * Takes a gateway, smart socket or lock into the home: by the one-time number that it gave when it was
 * set up, or by the code on a touch panel's screen. Gives back its serial number.
 */
export function bindThing(call: Call, serialNo = call.text('serialNo')): string {
  const { home } = call.household;
  const code = call.text('qrCode');
  if (!code && !call.text('randomNo')) throw new Refusal(801);
  const serial = code ? `TP${code.replace(/\W|^UI/g, '').slice(0, 12)}` : serialNo;
  if (!serial || call.cloud.households.isBound(serial)) throw new Refusal(802);

  const thing = (PRODUCTS[serial.slice(0, 2)] ?? newHub)(serial);
  const takesTheLead = !home.mainGateway && call.number('keep') !== 1;
  if (thing.gateway) thing.gateway['isMaster'] = Number(takesTheLead);
  home.addThing(serial, thing);
  return serial;
}
