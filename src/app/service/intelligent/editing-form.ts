import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import type {
  CloudScene,
  EditingScene,
  GatewayAutomation,
  GatewayScene,
  SceneStep,
} from '../model/scene';

export const editingScene = ({
  id,
  reportId,
  icon,
  sceneName,
  action,
}: CloudScene): EditingScene => ({
  id,
  ...(reportId && { reportId }),
  icon,
  name: sceneName,
  conditions: [{ type: 'manual' }],
  actions: cloudActions(action),
});

export const cloudAutomation = (scene: CloudScene): EditingScene => ({
  ...editingScene(scene),
  enable: scene.enable,
  logic: scene.logic,
  conditions: steps(scene.trigger),
});

export const gatewayAutomation = (automation: GatewayAutomation): EditingScene => ({
  ...automation,
  name: automation.name ?? '',
  icon: automation.icon ?? '',
  conditions: steps(automation.trigger),
  actions: steps(automation.action),
});

export const gatewayScene = ({ id, name = '', icon = '', lists }: GatewayScene): EditingScene => ({
  id,
  name,
  icon,
  conditions: [{ type: 'manual' }],
  actions: steps(lists),
});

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
      : isAll ||
        !automation.conditions.some(
          ({ deviceTimer, securityTimer }) => deviceTimer || securityTimer,
        ),
  );

/** The cloud names the kind of device in an action's type; what kind of action it is stands beside. */
const cloudActions = (action: string): SceneStep[] =>
  steps(action).map(({ classify, ...step }) =>
    step.type === 'scene' || step.type === 'notification' || !classify
      ? step
      : { ...step, type: classify },
  );

function steps(text: unknown): (SceneStep & { classify?: string })[] {
  const list = typeof text === 'string' ? parseJson(text) : text;
  return Array.isArray(list) ? (list.filter(isRecord) as unknown as SceneStep[]) : [];
}
