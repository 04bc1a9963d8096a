/*
 * Checks the wording of an action's state together with what a tap on it does, since both are read
 * from the same device and payload. Each row holds the device, the payload, the expected word and
 * the expected next step.
 */
import { describe, expect, it } from 'vitest';
import type { SceneStep } from '../../../service/model/scene';
import type { Texts } from '../../../service/text.service';
import { afterTap, stateText } from './action-state';

/**
 * Gives back the part of the key after the first dot, so "scene_panel.close" reads "close" and the
 * rows can expect bare keys.
 */
const texts = { get: (key: string) => key.split('.')[1], language: 'en' } as Texts;
/**
 * This level belongs to the device's own payload, apart from the one in the action.
 */
const motor = (Level: string) => ({ type: 'CurtainMotor', payload: { Mode: { 1: { Level } } } });

describe('the state of an action', () => {
  // prettier-ignore
  it.each([
    [{ type: 'Socket_3gang', switchIndex: 2 }, { status: { 2: 0 } }, 'turn_off', { status: { 2: 1 } }],
    [{ type: 'Curtain_1gang' }, { status: { 1: 1 } }, 'close', { status: { 1: 0 } }],
    [motor('255'), { status: { 1: 1 } }, 'turn_off', { status: { 1: 0 } }],
    [motor('0'), { status: { 1: 0 } }, 'turn_on', 'level'],
    [motor('100'), { Level: '0' }, 'Level 0%', 'level'],
    [motor('255'), { Level: '40' }, 'Level 40%', { status: { 1: 1 } }],
    [{ type: 'Light_1gang' }, { status: { 1: 1 } }, 'turn_on', 'values'],
    [{ type: 'VeltaAirCondition' }, { AirCondition: { status: 1 } }, 'turn_on', 'values'],
    [{ type: 'a_c' }, { status: 0 }, 'turn_off', 'values'],
    [{ type: 'PIRSensor' }, { enable: 1 }, 'turn_on', { enable: 0 }],
    [{ type: 'AudibleAndVisualAlarm' }, { startwarning: 1 }, 'trigger_alarm', undefined],
  ])('%j with %j', (device, payload, text, next) => {
    const action = { type: 'device', device, payload } as SceneStep;
    expect([stateText(action, texts), afterTap(action)]).toEqual([text, next]);
    // Holds for every row, also those that led somewhere above.
    expect(afterTap({ ...action, isDelete: true })).toBeUndefined();
  });
});
