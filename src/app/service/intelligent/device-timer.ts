import type {
  AutomationSaveForm,
  DeviceTimerState,
  EditingScene,
  SceneStep,
  StepDevice,
  StepPayload,
  Weekdays,
} from '../model/scene';
import type { Texts } from '../text.service';
import { clockTime, isClockTime, laterBy, minutesAfter, minutesOf } from './clock-time';
import { getDevicePayload, payloadFor, valuesOf } from './device-states';
import { formatSceneData } from './stored-form';
import { DAY_PRESETS, ONCE } from './weekdays';

// A device's timer is an automation of the gateway: its trigger is the time of the first state, and each
// state is an action with a delay from there. So a state that is earlier in the day comes on the next one.

export const MAX_STATES = 5;
/** By this the pages of a device know its timers, in every language. */
export const TIMER_NAME = 'Device Timer ';

type Timer = Pick<EditingScene, 'conditions' | 'actions'>;
type States = readonly DeviceTimerState[];

const REMOTE_STATE: StepPayload = {
  status: 1,
  workMode: 'r',
  fanMode: 's0',
  horizontal: 'u0',
  vertical: 'l0',
  targetTemperature: '26.00',
};

export function statesOf({ conditions: [trigger], actions }: Timer): DeviceTimerState[] {
  const start = trigger?.payload?.time;
  if (!isClockTime(start)) return [];
  return actions
    .map(({ delay, payload }) => ({ minutes: Math.round((Number(delay) || 0) / 60), payload }))
    .sort((one, other) => one.minutes - other.minutes)
    .map(({ minutes, payload }) => ({ time: laterBy(start, minutes), payload: valuesOf(payload) }));
}

/** Of an arming timer, too. */
export function daysOf({ conditions: [trigger] }: Pick<Timer, 'conditions'>): Weekdays {
  const { oneTime, repeat = DAY_PRESETS.every_day } = trigger?.payload ?? {};
  return Number(oneTime) ? ONCE : repeat;
}

export const repeatOf = (repeat: Weekdays) => ({ oneTime: Number(repeat.includes(-1)), repeat });

/** In the order in which they come; the first stays the first. */
export const inOrder = (states: States): DeviceTimerState[] =>
  [...states].sort(
    (one, other) =>
      minutesAfter(states[0].time, one.time) - minutesAfter(states[0].time, other.time),
  );

export const isNextDay = (states: States, { time }: DeviceTimerState): boolean =>
  minutesOf(time) < minutesOf(states[0].time);

/** With one more, an hour after the last; the very first is at the next full hour. */
export function withNewState(states: States, device: StepDevice, now = new Date()) {
  let time = states.at(-1)?.time ?? clockTime(now.getHours() * 60);
  do time = laterBy(time, 60);
  while (states.some((state) => state.time === time));
  const payload = device.type === 'a_c' ? REMOTE_STATE : getDevicePayload(device);
  return inOrder([...states, { time, payload }]);
}

export function timerActions(states: States, device: StepDevice): SceneStep[] {
  const { id, name, type, rid, irDeviceId, command } = device;
  return states.map(({ time, payload }) => ({
    type: 'device',
    id,
    name,
    // A gateway has little room: it is told only what the device is found by.
    device: { id, type, rid, irDeviceId, command },
    payload: payloadFor(device, payload),
    delay: minutesAfter(states[0].time, time) * 60,
  }));
}

/** The actions of a remote need their codes. */
export function timerForm(
  timer: Pick<EditingScene, 'id' | 'name' | 'actions'> & { start: string; days: Weekdays },
  texts: Texts,
): AutomationSaveForm {
  const { id, name, actions, start, days } = timer;
  const conditions = [{ type: 'timer', payload: { time: start, ...repeatOf(days) } }];
  const form = formatSceneData({ id, name, icon: '', logic: 'or', conditions, actions }, texts);
  return { ...form, trigger: form.trigger.map((trigger) => ({ ...trigger, deviceTimer: 1 })) };
}
