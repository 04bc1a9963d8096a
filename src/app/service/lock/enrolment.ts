import { numberOf } from '../../utils/number-of';
import { text } from '../../utils/shape';
import { KEY_KINDS } from '../device/lock-key-kinds';
import type { LockKeyKind } from '../model/lock';

export const PRESSES = 8;

const PRESSED = 252;
const ENDED = 253;
const ADDED = 255;

/** Why an enrolment has ended without a key, by its `result`. */
const REASONS: Partial<Record<number, string>> = {
  0: 'enrollment_timeout',
  1: 'enrollment_failed',
  2: 'enrollment_failed',
};

export type Progress =
  { is: 'pressed'; count: number } | { is: 'added' } | { is: 'ended'; error?: string };

/** The payload that has a lock learn a key, or stop learning it. */
export const enrolment = (lockId: string, kind: LockKeyKind, active: boolean, content = '') => ({
  clientToken: `APP-${lockId}`,
  type: 'Lock',
  id: lockId,
  keyInfo: {
    source: KEY_KINDS[kind].source[0],
    active: Number(active),
    ...(content && { content }),
  },
});

/**
 * What a lock's answer says of the enrolment of this kind. The answers to its settings come under the same
 * topic, and so does what somebody else enrols there. An end that names no kind is that of the one under way.
 */
export function progressIn(data: Record<string, unknown>, kind: LockKeyKind): Progress | undefined {
  const [step, result] = [numberOf(data['step']), numberOf(data['result'])];
  const source = text(data['source']);
  if (source && !KEY_KINDS[kind].source.includes(source)) return undefined;
  if (step === ENDED) return { is: 'ended', error: REASONS[result ?? -1] };
  if (result !== 0) return undefined;
  if (step === ADDED) return { is: 'added' };
  if (step !== PRESSED || kind !== 'finger_print') return undefined;
  return { is: 'pressed', count: Math.min(PRESSES, numberOf(data['count']) ?? 0) };
}
