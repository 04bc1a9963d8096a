import { isRecord } from '../../utils/shape';
import type { EditingScene, SceneStep } from '../model/scene';
import { WHOLE_HOUSE } from '../model/security';

/** What the editor of a security timer sets. The times are "HH:mm" on the phone's clock, or empty. */
export interface SecurityTimerValues {
  rangeID: number | string;
  /** When the home is armed. */
  securityTime: string;
  /** When it is disarmed. */
  withdrawTime: string;
}

/** Reads a timer that a gateway keeps: it arms, disarms, or arms and disarms some time later. */
export function timerValues({
  conditions,
  actions,
}: Pick<EditingScene, 'conditions' | 'actions'>): SecurityTimerValues {
  const time = String(payloadOf(conditions[0])['time'] ?? '');
  const first = payloadOf(actions[0]);
  const values = {
    rangeID: (first['rangeID'] as number | string | undefined) ?? WHOLE_HOUSE,
    securityTime: '',
    withdrawTime: '',
  };
  if (actions.length === 1) {
    return { ...values, [Number(first['enable']) ? 'securityTime' : 'withdrawTime']: time };
  }
  if (actions.length === 2) {
    return { ...values, securityTime: time, withdrawTime: later(time, actions[1].delay ?? 0) };
  }
  return values;
}

const payloadOf = (step: SceneStep | undefined): Record<string, unknown> =>
  isRecord(step?.payload) ? step.payload : {};

function later(time: string, seconds: number): string {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  const total = hours * 60 + minutes + Math.floor(seconds / 60);
  const two = (value: number) => String(value).padStart(2, '0');
  return `${two(Math.floor(total / 60) % 24)}:${two(total % 60)}`;
}
