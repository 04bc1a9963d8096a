/*
 * Turns the payload of a device action into words and into the step that a tap leads to. Both
 * functions go through their cases from special to general, so the order of the checks matters.
 */
import { isCurtainMotor } from '../../../service/device/type-lists';
import {
  flipStatus,
  hasStatus,
  hasValuePage,
  stepKind,
  takesLevel,
} from '../../../service/intelligent/device-states';
import type { SceneStep, StepPayload } from '../../../service/model/scene';
import type { Texts } from '../../../service/text.service';
import { joinWords } from '../../../utils/languages';

/**
 * "40" gives 40, and a missing level gives undefined by way of NaN. Level 0 is a real value, so
 * callers compare with undefined.
 */
export const levelOf = ({ payload }: SceneStep): number | undefined => {
  const level = parseFloat(String(payload?.['Level']));
  return Number.isNaN(level) ? undefined : level;
};

const isSiren = ({ device }: SceneStep) => device?.type === 'AudibleAndVisualAlarm';

/** What a device is told, without its name: "Turn on ". */
export function stateText(action: SceneStep, texts: Texts): string {
  const word = (key: string) => texts.get(`scene_panel.${key}`);
  const { type } = action.device ?? {};
  const [kind, level] = [stepKind(action), levelOf(action)];
  if (isSiren(action)) return word('trigger_alarm');
  if (level !== undefined) return joinWords(texts, word('Level'), `${level}%`);
  if (kind === 'infrared' && type !== 'a_c') return word('toggle');
  if (kind === 'curtain') return word(hasStatus(action) ? 'close' : 'open');
  // Motors count from the open curtain.
  const isOn =
    kind === 'sensor' ? action.payload?.enable : hasStatus(action) !== isCurtainMotor(type);
  // For a curtain motor the status is turned round: `{ 1: 1 }` gives true !== true, hence
  // "turn_off".
  return word(isOn ? 'turn_on' : 'turn_off');
}

/** What a tap on the state leads to: a page or a dialog, the other state, or nothing. */
export function afterTap(action: SceneStep): 'values' | 'level' | StepPayload | undefined {
  const { device = {}, payload } = action;
  if (action.type !== 'device' || action.isDelete || action.stored || isSiren(action))
    return undefined;
  if (takesLevel(device)) return 'level';
  // Reached when the payload holds a level that the device doesn't take; a tap then leads to a
  // plain status.
  if (levelOf(action) !== undefined) return { status: { 1: 1 } };
  if (hasValuePage(device)) return 'values';
  // A sensor keeps the rest of its payload while `enable` goes from 1 to 0, or from 0 or none to
  // 1.
  return stepKind(action) === 'sensor'
    ? { ...payload, enable: Number(!payload?.enable) }
    : flipStatus(action);
}
