/*
 * Maps a device entry to the states that can be chosen for it, each a text key with the payload to
 * store. Triggers and actions have separate functions, which test special types first and end in a
 * plain on and off. Both build their statuses through one helper, so channels are keyed alike. The
 * limits of the air sensor are prepared once, at load, as data for wheels.
 */
import { DeviceCondition } from '../../../service/device/state-words';
import {
  getDeviceType,
  isCurtainMotor,
  isDetector,
  isFreeLocationDevice,
  seesPeople,
} from '../../../service/device/type-lists';
import { payloadFor } from '../../../service/intelligent/device-states';
import type { StepDevice, StepPayload } from '../../../service/model/scene';
import type { PickerItem } from '../../../service/select-dialog.service';

/** A state that can be chosen; its texts are keys. */
export interface StateChoice {
  label: string;
  desc?: string;
  /**
   * Stored in the step as it is, so its shape has to be what the gateway reads.
   */
  payload: StepPayload;
}

const choice = (word: string, payload: StepPayload): StateChoice => ({
  label: `scene_condition.${word}`,
  payload,
});

/**
 * The delay in the fall list that is turned into firstAlarm 2 and not into a waiting time.
 */
const FALL = 100;
const KEY_PRESSED = 5;
export const LOCK = { entered: 8, left: 255 } as const;

/**
 * Channel 2 with status 1 gives { status: { 2: 1 } }. Without a channel payloadFor shapes it,
 * which puts the status of floor heating under "FloorHeating".
 */
const statusOf = (entry: StepDevice, status: number): StepPayload =>
  entry.switchIndex ? { status: { [entry.switchIndex]: status } } : payloadFor(entry, { status });

/** What a device can trigger on. Of two, the first is the one in which something is going on. */
export function triggerChoices(entry: StepDevice): StateChoice[] {
  const { type } = entry;
  if (seesPeople(type) || type === 'FallDetector') {
    // Three cases come from one list: delay 0 gives firstAlarm 1, delays such as 10 give 0, and
    // 100 gives 2. The delay is kept in the payload each time.
    return DeviceCondition[type === 'FallDetector' ? 'fall' : 'pir'].map(({ delay, description }) =>
      choice(description, { firstAlarm: delay === FALL ? 2 : Number(!delay), delay }),
    );
  }
  if (isDetector(type)) return [choice('sensor_triggered', { firstAlarm: 1 })];
  if (type === 'DoorSensor') {
    return [choice('door_open', { firstAlarm: 1 }), choice('door_close', { firstAlarm: 0 })];
  }
  if (getDeviceType(entry) === 'lock') {
    const entered = choice('lock_external', { status: LOCK.entered });
    // This type offers entering alone; other locks offer leaving too.
    return type === 'Lock_K241'
      ? [entered]
      : [entered, choice('lock_internal', { status: LOCK.left })];
  }
  // A free switch has no lasting state, so there is one choice and no opposite.
  if (isFreeLocationDevice(type)) return [choice('element_on', statusOf(entry, KEY_PRESSED))];
  // Status 0 means open here, the reverse of the on and off below, so curtains must be caught
  // before the last line.
  if (getDeviceType(entry) === 'curtain') {
    return [choice('is_open', statusOf(entry, 0)), choice('is_closed', statusOf(entry, 1))];
  }
  return [choice('power_on', statusOf(entry, 1)), choice('power_off', statusOf(entry, 0))];
}

/** What a device that has no values besides can be told. */
export function actionChoices(entry: StepDevice): StateChoice[] {
  const group = getDeviceType(entry);
  // Has to come before the general case, which would offer on and off; the siren can only be
  // started.
  if (entry.type === 'AudibleAndVisualAlarm') {
    return [{ label: 'scene_panel.trigger_alarm', payload: { startwarning: 1 } }];
  }
  if (group === 'infrared') {
    // One choice that toggles, with a description to say so. The status is the same whatever the
    // device was doing.
    return [{ label: 'scene_panel.toggle', desc: 'scene.infrared_toggle', payload: { status: 0 } }];
  }
  const isMotor = isCurtainMotor(entry.type);
  // A curtain motor is written as channel 1 even when its entry names none, so opening gives {
  // status: { 1: 0 } }. The entry itself is left unchanged.
  const channel = isMotor ? { ...entry, switchIndex: 1 } : entry;
  // Curtains count from open.
  if (isMotor || group === 'curtain') {
    return [
      { label: 'scene_panel.open', payload: statusOf(channel, 0) },
      { label: 'scene_panel.close', payload: statusOf(channel, 1) },
    ];
  }
  return [choice('on', statusOf(channel, 1)), choice('off', statusOf(channel, 0))];
}

/** What is good to know before choosing. */
export function hintFor({ type }: StepDevice): string | undefined {
  // The result is a text key; undefined means that there is nothing to say.
  if (isCurtainMotor(type)) return 'device.curtain_motor_must_calibrate';
  return seesPeople(type) && type !== 'PIRSensor' ? 'device_panel.automation_tip' : undefined;
}

/** What the air sensor can watch: the limit is chosen on a wheel. */
export interface AirLimit {
  /**
   * The key under which the chosen value is stored in the payload.
   */
  field: string;
  label: string;
  /**
   * A value and not a place: it has to be among the choices.
   */
  start: number;
  choices: PickerItem<number>[];
}

/**
 * Both ends are included: 10 to 90 in steps of 10 gives nine choices. The step should divide the
 * range, or the last value falls short of the maximum.
 */
const scale = (min: number, max: number, step: number, unit: string) =>
  Array.from({ length: (max - min) / step + 1 }, (_, place) => {
    const value = min + place * step;
    return { value, label: `${value}${unit}` };
  });
const DEGREES = { start: 15, choices: scale(-10, 40, 1, '℃') };
const HUMIDITY = { start: 50, choices: scale(10, 90, 10, '%') };
/**
 * The keys are the index values of DeviceCondition.airQuality, not places in a list, hence the gap
 * after 0.
 */
const WHEELS = {
  0: {
    field: 'AQI',
    start: 5,
    choices: Object.entries({ good: 1, normal: 5, bad: 10 }).map(([word, value]) => ({
      value,
      label: `air_quality_sensor_panel.${word}`,
    })),
  },
  5: { field: 'TemperatureUpper', ...DEGREES },
  6: { field: 'TemperatureLower', ...DEGREES },
  7: { field: 'HumidityUpper', ...HUMIDITY },
  8: { field: 'HumidityLower', ...HUMIDITY },
};

/**
 * The order is that of DeviceCondition.airQuality. The state dialog finds the wheel of a limit by
 * its place here, so both orders must agree.
 */
export const AIR_LIMITS: readonly AirLimit[] = DeviceCondition.airQuality.map(
  ({ index, description }) => ({ ...WHEELS[index], label: `scene_condition.${description}` }),
);
