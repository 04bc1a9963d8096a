/*
 * Turns a timer's stored states into what a screen needs: times, texts, tone and warmth. The power
 * state and the temperature are split off the payload, so that they can be shown apart from the
 * other settings.
 */
import { isNextDay } from '../../../service/intelligent/device-timer';
import { hasStatus, stepTone } from '../../../service/intelligent/device-states';
import { getTimerAction } from '../../../service/intelligent/wording';
import type { DeviceTimerState, StepDevice } from '../../../service/model/scene';
import type { Texts } from '../../../service/text.service';

/** What the screens show of a timer's states. */
export const shownStates = (
  states: readonly DeviceTimerState[],
  device: StepDevice,
  texts: Texts,
) =>
  states.map((state) => {
    const { status, targetTemperature, ...others } = state.payload;
    const step = { type: 'device', device, payload: state.payload };
    const isOn = hasStatus(step);
    // Undefined when the device is off or the temperature is missing, zero or not a number. 22
    // gives a warmth of (22 - 16) / 12 = 0.5, 30 is held at 1, and no degrees give 0.3.
    const degrees = (isOn && Number(targetTemperature)) || undefined;
    return {
      time: state.time,
      isNextDay: isNextDay(states, state),
      isOn,
      degrees,
      tone: stepTone(step),
      /** From 0 at 16 ℃ to 1 at 28 ℃. */
      warmth: degrees ? Math.min(Math.max((degrees - 16) / 12, 0), 1) : 0.3,
      power: getTimerAction({ status }, device, texts),
      settings: getTimerAction(others, device, texts),
      words: getTimerAction(state.payload, device, texts),
    };
  });
