import { type Shaped, dictionary, record, text } from '../../utils/shape';
import type { DeviceRecord } from '../model/device';
import type { InfraredPayload, StepPayload } from '../model/scene';

/** The codes of one remote's keys. `zip` says how they are written. */
export const irCodeSet = record({
  rid: text,
  zip: text,
  rc_command: dictionary(record({ src: text })),
});
export type IrCodeSet = Shaped<typeof irCodeSet>;

type Remote = Partial<Pick<DeviceRecord, 'type' | 'command'>>;

/** What the hub is told to send for a key. One that was learned in its place goes before the library's. */
export function getPayload(
  remote: Remote,
  codes: IrCodeSet | undefined,
  key: string,
  substitute = '',
): InfraredPayload | undefined {
  const learned = remote.command?.find(({ replace_key }) => replace_key === key);
  if (learned?.id) return { selfcode: learned.id };
  const names = key === 'on' ? [substitute, key] : [key, substitute, 'on'];
  const src = names.map((name) => codes?.rc_command[name]?.src).find(Boolean);
  return src ? { code: `0${codes!.zip}${src}` } : undefined;
}

/** The key that brings a state about, and one that does nearly the same. */
export function stateKeys({ type }: Remote, state: StepPayload = {}): [string, string?] {
  if (type !== 'a_c') return ['power'];
  if (Number(state.status) === 0) return ['off'];
  const { workMode = 'r', fanMode = 's0', sleepMode = 'p0' } = state;
  const { horizontal = 'u0', vertical = 'l0' } = state;
  const degrees = Number(state['targetTemperature']) || 16;
  const key = (...swing: unknown[]) => [workMode, fanMode, degrees, ...swing, sleepMode].join('_');
  return [key(horizontal, vertical), key('', '')];
}
