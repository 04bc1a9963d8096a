import { newThing, SERIAL_PREFIXES } from '../home/new-thing.ts';
import type { Call } from './call.ts';
import { Refusal } from './refusal.ts';

/**
 * Takes a gateway, smart socket or lock into the home: by the one-time number that it gave when it was
 * set up, or by the code on a touch panel's screen. Gives back its serial number.
 */
export function bindThing(call: Call, serialNo = call.text('serialNo')): string {
  const { home } = call.household;
  const code = call.text('qrCode');
  // Zeros are the number of a thing that has not got into the network, and so never told it the cloud.
  if (!code && /^0*$/.test(call.text('randomNo'))) throw new Refusal(801);
  if (!code) needHeardOf(call, serialNo);
  const serial = code ? `TP${code.replace(/\W|^UI/g, '').slice(0, 12)}` : serialNo;
  if (!serial || call.cloud.households.isBound(serial)) throw new Refusal(802);

  const thing = newThing(serial, typeOf(serial));
  if (thing.gateway && 'isMaster' in thing.gateway) {
    thing.gateway.isMaster = Number(!home.leader);
  }
  home.unbound.delete(serial);
  home.addThing(serial, thing);
  return serial;
}

/** The cloud learns a gateway's one-time number from the gateway itself, once that is in its network. */
export function needHeardOf(call: Call, serial: string): void {
  const setUp = call.household.home.setUps.get(serial);
  if (!setUp) return;
  if (setUp.state !== 'online' || setUp.randomNo !== call.text('randomNo')) throw new Refusal(801);
  if (setUp.faults.boundElsewhere || call.cloud.households.isBound(serial)) throw new Refusal(802);
}

function typeOf(serial: string): string {
  const known = Object.entries(SERIAL_PREFIXES).find(([, prefix]) => serial.startsWith(prefix));
  return known?.[0] ?? 'Gateway';
}
