import { autoMaxNumber, sceneMaxNumber } from '../../../service/intelligent/catalogue';
import { compareTime } from '../../../service/intelligent/clock-time';
import { isManualScene } from '../../../service/intelligent/editing-form';
import { isReal } from '../../../service/intelligent/stored-form';
import { dayNames, presetOf } from '../../../service/intelligent/weekdays';
import type {
  EditingScene,
  SceneAction,
  SceneStep,
  ValidTimeRecord,
} from '../../../service/model/scene';
import type { Texts } from '../../../service/text.service';
import { lengthRules, removeForbidden, textLength } from '../../../utils/input-rules';

/** A moment can't be true together with something else. */
export const hasMoment = (conditions: readonly Pick<SceneStep, 'type'>[]): boolean =>
  conditions.some(({ type }) => type === 'timer' || type === 'lock');

/** How the triggers are joined, now that they are these. */
export function settledLogic({ conditions, logic = '' }: EditingScene): string {
  if (conditions.length <= 1) return '';
  if (hasMoment(conditions)) return 'or';
  return logic || (conditions.length === 2 ? 'and' : '');
}

/** @param stem "Scene " */
export function defaultName(stem: string, isTaken: (name: string) => boolean): string {
  let number = 1;
  while (isTaken(stem + number)) number++;
  return stem + number;
}

interface Others {
  /** Another record bears the name. */
  isTaken: boolean;
  /** How many of its kind there are. */
  count: number;
  language: string;
}

/** The same for its name alone. */
export function nameFault(scene: EditingScene, language: string): string | undefined {
  const { name } = scene;
  const kind = isManualScene(scene) ? 'scene' : 'automation';
  if (!name) return 'no_scene_name';
  if (removeForbidden(name, language) !== name) return 'name_special_char';
  return textLength(name) > lengthRules[`${kind}_name`] ? `${kind}_name_length` : undefined;
}

/** Why the record can't be saved, as a key of "errors."; nothing when it can. */
export function verifyScene(scene: EditingScene, others: Others): string | undefined {
  const { id, conditions, actions } = scene;
  const kind = isManualScene(scene) ? 'scene' : 'automation';
  const fault = nameFault(scene, others.language);
  if (fault) return fault;
  if (!conditions.some(isReal)) return 'no_scene_condition';
  if (!actions.some(isReal)) return 'no_scene_action';
  if (others.isTaken) return 'scene_name_repeat';
  const most = kind === 'scene' ? sceneMaxNumber : autoMaxNumber;
  return !id && others.count >= most ? `${kind}_max_num` : undefined;
}

const INFRARED_GAP = 5;

/** The infrared hubs that would have to send two codes within a few seconds. */
export function crowdedHubs(actions: readonly SceneAction[]): string[] {
  const sent = actions.filter(({ device }) => device?.irDeviceId);
  const crowded = sent.filter((one) =>
    sent.some(
      (other) =>
        other !== one &&
        other.id === one.id &&
        Math.abs((other.delay ?? 0) - (one.delay ?? 0)) < INFRARED_GAP,
    ),
  );
  return [...new Set(crowded.map(({ id = '' }) => id))];
}

/** The kinds of action that one of a kind can't stand beside. */
const CONFLICTS: Readonly<Partial<Record<string, readonly string[]>>> = {
  device: ['scene'],
  scene: ['device', 'scene'],
  notification: ['notification'],
  security: ['security'],
};

export const isInConflict = (kind: string, actions: readonly SceneStep[]): boolean =>
  actions.some(({ type, is_template }) => !is_template && CONFLICTS[kind]?.includes(type));

/** "Every day", "22:00-2nd day 06:00". */
export function validTimeWords({ wholeDay, start, end, repeat }: ValidTimeRecord, texts: Texts) {
  const word = (key: string) => texts.get(`scene_condition.${key}`);
  const preset = presetOf(repeat);
  const morrow = compareTime(start, end) ? `${word('morrow')} ` : '';
  const days = preset ? word(preset) : dayNames(repeat, texts);
  return wholeDay
    ? { days: preset === 'every_day' ? '' : days, time: word('whole_day') }
    : { days, time: `${start}-${morrow}${end}` };
}
