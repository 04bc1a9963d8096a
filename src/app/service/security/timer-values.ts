import { laterBy } from '../intelligent/clock-time';
import type { EditingScene } from '../model/scene';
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
  const time = conditions[0]?.payload?.time ?? '';
  const first = actions[0]?.payload ?? {};
  const values = {
    rangeID: first.rangeID ?? WHOLE_HOUSE,
    securityTime: '',
    withdrawTime: '',
  };
  if (actions.length === 1) {
    return { ...values, [Number(first.enable) ? 'securityTime' : 'withdrawTime']: time };
  }
  if (actions.length === 2) {
    const withdrawTime = laterBy(time, Math.floor((actions[1].delay ?? 0) / 60));
    return { ...values, securityTime: time, withdrawTime };
  }
  return values;
}
