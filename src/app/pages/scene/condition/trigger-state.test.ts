/*
 * Feeds triggerState a step per row and compares two things in its answer: the last part of the
 * text key and the payload that a tap would set. Undefined stands for no state at all, or for a
 * state that a tap can't turn over.
 */
import { describe, expect, it } from 'vitest';
import type { SceneStep } from '../../../service/model/scene';
import { triggerState } from './trigger-state';

describe('the state of a trigger', () => {
  // prettier-ignore
  it.each([
    ['device', 'TouchPanelGateway', { status: { 2: 1 } }, 'single_on', { status: { 2: 0 } }],
    ['device', 'Curtain_2gang', { status: { 1: 1 } }, 'close', { status: { 1: 0 } }],
    ['device', 'BlemeshGateway', { status: 0 }, 'single_off', { status: 1 }],
    ['device', 'VeltaFreshAir', { FreshAir: { status: 1 } }, 'single_on', { FreshAir: { status: 0 } }],
    ['device', 'BlemeshFreeLocationSwitch_2gang', { status: { 2: 5 } }, 'single_triggered', undefined],
    ['sensor', 'DoorSensor', { firstAlarm: 1 }, 'single_on', { firstAlarm: 0 }],
    ['sensor', 'PIRSensor', { firstAlarm: 0 }, 'no_one_for_1_minute', undefined],
    ['sensor', 'SmokeDetector', { firstAlarm: 1 }, 'sensor_triggered', undefined],
    ['sensor', 'FallDetector', { firstAlarm: 2, delay: 100 }, undefined, undefined],
    ['lock', 'Lock', { status: 8 }, 'lock_external', { status: 255 }],
    ['lock', 'Lock', { status: 255 }, 'lock_internal', { status: 8 }],
    ['lock', 'Lock_K241', { status: 8 }, undefined, undefined],
  ])('%s on %s with %j', (kind, type, payload, word, afterTap) => {
    const state = triggerState({ type: kind, device: { type }, payload } as SceneStep);
    // The key is cut at its dot, so 'scene_panel.close' counts as 'close'. For the FallDetector
    // and for Lock_K241 there is no state, and both optional chains then give undefined.
    expect([state?.text.split('.')[1], state?.other]).toEqual([word, afterTap]);
  });
});
