import { isDetector, isFreeLocationDevice, seesPeople } from '../../../service/device/type-lists';
import {
  type Tone,
  flipStatus,
  hasStatus,
  stepKind,
  stepTone,
} from '../../../service/intelligent/device-states';
import type { SceneStep, StepPayload } from '../../../service/model/scene';
import { LOCK } from '../device/state-choices';

/** The state that a trigger waits for, as its page shows it. */
export interface TriggerState {
  /** A key. */
  text: string;
  tone: Tone;
  /** In place of the device's own. */
  picture?: string;
  /** What a tap makes of it. */
  other?: StepPayload;
  /** Of a sensor that sees people: the minutes without anyone, 0 for someone. A tap asks for others. */
  minutes?: number;
}

/** Nothing for triggers that can only be replaced. */
export function triggerState(condition: SceneStep): TriggerState | undefined {
  const { payload = {}, device: { type } = {} } = condition;
  const says = (word: string, isLit: unknown, more?: Partial<TriggerState>): TriggerState => ({
    text: `scene_condition.${word}`,
    tone: isLit ? 'warm' : 'rest',
    ...more,
  });
  const alarm = Number(payload.firstAlarm);

  if (isDetector(type)) return says('sensor_triggered', true);
  if (isFreeLocationDevice(type)) return says('single_triggered', true);
  if (seesPeople(type)) {
    if (alarm) return says('detected_someone', true, { minutes: 0 });
    const minutes = payload.delay || 1;
    return says(`no_one_for_${minutes}_minute`, false, { minutes, picture: 'nobody' });
  }
  if (type === 'DoorSensor') {
    const other = { ...payload, firstAlarm: Number(!alarm) };
    return alarm
      ? says('single_on', true, { other })
      : says('single_off', false, { other, picture: 'door-closed' });
  }
  if (type === 'Lock') {
    const isEntering = Number(payload.status) === LOCK.entered;
    const other = { ...payload, status: isEntering ? LOCK.left : LOCK.entered };
    return says(isEntering ? 'lock_external' : 'lock_internal', isEntering, { other });
  }
  if (condition.type !== 'device') return undefined;
  const [on, off] =
    stepKind(condition) === 'curtain'
      ? ['scene_panel.close', 'scene_panel.open']
      : ['scene_condition.single_on', 'scene_condition.single_off'];
  return {
    text: hasStatus(condition) ? on : off,
    tone: stepTone(condition),
    other: flipStatus(condition),
  };
}
