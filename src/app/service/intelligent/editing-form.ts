import { isEqual } from '../../utils/is-equal';
import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import type {
  EditingScene,
  GatewayAutomation,
  GatewayScene,
  SceneStep,
  ValidTimeRecord,
} from '../model/scene';
import { ALWAYS, formatLocalValidTime, isClockTime } from './clock-time';
import {
  type Surroundings,
  getAutomationActions,
  getAutomationConditions,
  getSceneActions,
  steps,
} from './stored-steps';

export const formatScene = (
  { id, reportId, name = '', icon = '', lists }: GatewayScene & { reportId?: number },
  around: Surroundings,
): EditingScene => ({
  id,
  ...(reportId && { reportId }),
  icon,
  name,
  conditions: [{ type: 'manual' }],
  actions: getSceneActions(lists, around),
});

export function formatAutomation(stored: GatewayAutomation, around: Surroundings): EditingScene {
  if (isSecurityAutomation(stored)) return securityAutomation(stored);
  const { name = '', icon = '', trigger, action, validTime, ...rest } = stored;
  return {
    ...rest,
    name,
    icon,
    conditions: getAutomationConditions(trigger, around),
    actions: getAutomationActions(action, around),
    validTime: formatLocalValidTime(storedValidTime(validTime)),
  };
}

/** Its actions are what an alarm does; they are written back as they are. */
export const securityAutomation = (stored: GatewayAutomation): EditingScene => ({
  ...stored,
  name: stored.name ?? '',
  icon: stored.icon ?? '',
  conditions: [],
  actions: steps(stored.action),
  validTime: undefined,
});

function storedValidTime(text?: string): ValidTimeRecord {
  const stored = parseJson(text);
  if (!isRecord(stored)) return { ...ALWAYS };
  const { wholeDay, start, end, repeat } = stored;
  const days = Array.isArray(repeat) && repeat.length === 7 ? repeat.map(Number) : ALWAYS.repeat;
  return isClockTime(start) && isClockTime(end)
    ? { wholeDay: Number(wholeDay) ? 1 : 0, start, end, repeat: days }
    : { ...ALWAYS, repeat: days };
}

/** The windows of whole days are those of the phone that has chosen them. Who changes something else leaves them. */
export function keptValidTime(
  stored: string | undefined,
  validTime: ValidTimeRecord,
): ValidTimeRecord | undefined {
  const { scope } = (parseJson(stored) || {}) as Partial<ValidTimeRecord>;
  return isRecord(scope) && isEqual(storedValidTime(stored), validTime)
    ? { ...validTime, scope }
    : undefined;
}

type Triggered = Partial<Pick<EditingScene, 'conditions'>>;
const hasCondition = (scene: Triggered | undefined, test: (step: SceneStep) => unknown) =>
  scene?.conditions?.some(test) ?? false;

export const isManualScene = (scene?: Triggered) =>
  hasCondition(scene, ({ type }) => type === 'manual');
export const isDeviceTimer = (automation?: Triggered) =>
  hasCondition(automation, ({ deviceTimer }) => deviceTimer);
export const isSecurityTimer = (automation?: Triggered) =>
  hasCondition(automation, ({ securityTimer }) => securityTimer);

/** The automation that arms the home. */
export const isSecurityAutomation = ({ id }: { id: string | number }): boolean =>
  Number(id) === 999;

/** @param isAll false leaves out the timers, too */
export const chosenAutomations = (
  automations: EditingScene[],
  isAll: boolean,
  includeSecurity: boolean,
): EditingScene[] =>
  automations.filter((automation) =>
    isSecurityAutomation(automation)
      ? isAll && includeSecurity
      : isAll || !(isDeviceTimer(automation) || isSecurityTimer(automation)),
  );
