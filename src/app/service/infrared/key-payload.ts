import { type Shaped, dictionary, optional, record, text } from '../../utils/shape';
import type { DeviceRecord } from '../model/device';
import type { InfraredPayload, StepPayload } from '../model/scene';
import { type KeyNames, LEAST_DEGREES, keyOf, substituteOf } from './air-conditioner';

/** The codes of one remote's keys. `zip` says how they are written, `kn` what a fan's key is called. */
export const irCodeSet = record({
  rid: text,
  /** A candidate: the group that it stands for, or what its codes are fetched with. */
  gid: optional(text),
  dn_code: optional(text),
  zip: text,
  rc_command: dictionary(record({ src: text, kn: optional(text) })),
});
export type IrCodeSet = Shaped<typeof irCodeSet>;

type Remote = Partial<Pick<DeviceRecord, 'type' | 'command'>>;

/** The code that was learned in the place of a library's key. Digits may be stored as numbers. */
export const learnedCode = ({ command }: Remote, key: string): string | undefined =>
  command?.find(({ replace_key }) => String(replace_key) === key)?.id;

/** What the hub is told to send for a key. One that was learned in its place goes before the library's. */
export function getPayload(
  remote: Remote,
  codes: IrCodeSet | undefined,
  key: string,
  substitute = '',
): InfraredPayload | undefined {
  const selfcode = learnedCode(remote, key);
  if (selfcode) return { selfcode };
  const names = key === 'on' ? [substitute, key] : [key, substitute, 'on'];
  return names.map((name) => libraryPayload(codes, name)).find(Boolean);
}

function libraryPayload(codes: IrCodeSet | undefined, key: string): InfraredPayload | undefined {
  const src = codes?.rc_command[key]?.src;
  return src ? { code: `0${codes.zip}${src}` } : undefined;
}

/** The keys that bring about the state of a scene or a timer. */
export function stateKeys({ type }: Remote, values: StepPayload = {}): KeyNames {
  if (type !== 'a_c') return ['power'];
  if (Number(values.status) === 0) return ['off'];
  const state = {
    mode: text(values['workMode']) || 'r',
    fan: text(values['fanMode']) || 's0',
    degrees: Number(values['targetTemperature']) || LEAST_DEGREES,
    // Stored scenes have the names of the two the other way round.
    u: text(values['horizontal']) || 'u0',
    l: text(values['vertical']) || 'l0',
    sleep: text(values['sleepMode']) || 'p0',
  };
  return [keyOf(state), substituteOf(state)];
}
