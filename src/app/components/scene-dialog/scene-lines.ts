import { actionWording, sentence, settingText } from '../../service/intelligent/wording';
import type { DeviceRecord } from '../../service/model/device';
import type { SceneStep } from '../../service/model/scene';
import { WHOLE_HOUSE } from '../../service/model/security';
import type { SecurityService } from '../../service/security.service';
import type { Texts } from '../../service/text.service';
import { joinWords } from '../../utils/languages';

/** What a scene does, one thing in each line. */
export interface SceneLine {
  label: string;
  /** Why it can't be done: what is meant has left the home, or is off the network. */
  fault?: string;
}

interface Context {
  texts: Texts;
  ranges: Pick<SecurityService, 'getRangeText' | 'isValidRange'>;
  devices: readonly DeviceRecord[];
  /** No order would reach its device now. */
  isAway(action: SceneStep): boolean;
}

export const sceneLines = (actions: readonly SceneStep[], context: Context): SceneLine[] =>
  actions.flatMap((action) =>
    action.type === 'security' ? armingLine(action, context) : deviceLines(action, context),
  );

function armingLine(action: SceneStep, { texts, ranges, devices }: Context): SceneLine {
  const { enable, rangeID } = action.payload ?? {};
  const payload = { enable, rangeID, rangeText: ranges.getRangeText(rangeID) };
  const label = sentence(actionWording({ ...action, payload }, texts));
  const isThere = ranges.isValidRange(enable ? rangeID : WHOLE_HOUSE, devices);
  return { label, ...(!isThere && { fault: 'scene.range_deleted' }) };
}

function deviceLines(action: SceneStep, { texts, isAway }: Context): SceneLine[] {
  const words = actionWording(action, texts);
  const settings = words.settings.map((setting) =>
    joinWords(texts, setting.field.startsWith('light') ? '' : words.subject, settingText(setting)),
  );
  // The name alone says nothing that the settings don't.
  const isBare = settings.length && !words.before && !words.after;
  const labels = isBare ? settings : [sentence(words), ...settings];
  const isGone = action.isDelete || !words.subject;
  const fault = isGone
    ? 'scene_panel.device_deleted'
    : isAway(action)
      ? 'errors.device_offline'
      : undefined;
  return labels.map((label) => ({ label, ...(fault && { fault }) }));
}
