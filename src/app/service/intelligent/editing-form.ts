import { computed } from '@angular/core';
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

// A list shows names. What its records wait for and do is read once somebody asks, and then kept.

export function formatScene(
  { id, reportId, name = '', icon = '', lists }: GatewayScene & { reportId?: number },
  around: Surroundings,
): EditingScene {
  const actions = computed(() => getSceneActions(lists, around));
  return {
    id,
    ...(reportId && { reportId }),
    icon,
    name,
    conditions: [{ type: 'manual' }],
    get actions() {
      return actions();
    },
  };
}

/** The same with what is known by now of the steps that weren't found when it was read. */
export function readAgain<Scene extends EditingScene>(
  scene: Scene,
  around: () => Surroundings,
): Scene {
  const isUnread = ({ stored }: SceneStep) => !!stored;
  if (![...scene.conditions, ...scene.actions].some(isUnread)) return scene;
  const now = around();
  const again = (read: typeof getSceneActions) => (step: SceneStep) =>
    step.stored ? { ...read([step.stored], now)[0], timestamp: step.timestamp } : step;
  return {
    ...scene,
    conditions: scene.conditions.map(again(getAutomationConditions)),
    actions: scene.actions.map(
      again(isManualScene(scene) ? getSceneActions : getAutomationActions),
    ),
  };
}

export function formatAutomation(stored: GatewayAutomation, around: Surroundings): EditingScene {
  if (isSecurityAutomation(stored)) return securityAutomation(stored);
  const { id, name = '', icon = '', enable, logic } = stored;
  const conditions = computed(() => getAutomationConditions(stored.trigger, around));
  const actions = computed(() => getAutomationActions(stored.action, around));
  const validTime = computed(() => formatLocalValidTime(storedValidTime(stored.validTime)));
  return {
    id,
    name,
    icon,
    enable,
    logic,
    get conditions() {
      return conditions();
    },
    get actions() {
      return actions();
    },
    get validTime() {
      return validTime();
    },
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

/** Timers of a device's panel, and those that arm the home, by their stored form. */
export const isTimer = ({ trigger }: Partial<GatewayAutomation>): boolean =>
  steps(trigger).some(({ deviceTimer, securityTimer }) => deviceTimer || securityTimer);

/** @param isAll false leaves out the timers, too */
export const formatAutomations = (
  stored: readonly GatewayAutomation[],
  around: Surroundings,
  isAll: boolean,
  includeSecurity: boolean,
): EditingScene[] =>
  stored
    .filter((automation) =>
      isSecurityAutomation(automation) ? isAll && includeSecurity : isAll || !isTimer(automation),
    )
    .map((automation) => formatAutomation(automation, around));
