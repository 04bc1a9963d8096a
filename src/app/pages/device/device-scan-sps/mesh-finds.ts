import { isRecord } from '../../../utils/shape';

/** A device that a socket has found. It goes back to that socket whole. */
export interface SubDevice {
  type: string;
  mac: string;
  /** The socket's serial number. */
  gateway: string;
  name: string;
}

/** The devices of a type in the sockets' answers, each once. It is named by its label and the end of its MAC. */
export function meshFinds(answers: Iterable<unknown[]>, type: string, label: string): SubDevice[] {
  const finds = new Map<string, SubDevice>();
  for (const record of [...answers].flat().filter(isRecord)) {
    const { mac, gateway } = record;
    if (record['type'] !== type || typeof mac !== 'string' || typeof gateway !== 'string') continue;
    if (!finds.has(mac))
      finds.set(mac, { ...record, type, mac, gateway, name: label + mac.slice(-4) });
  }
  return [...finds.values()];
}
