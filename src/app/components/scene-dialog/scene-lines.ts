import { actionWording, sentence, settingText } from '../../service/intelligent/wording';
import type { SceneStep } from '../../service/model/scene';
import type { Texts } from '../../service/text.service';
import { joinWords } from '../../utils/languages';

/** What a scene does, one thing in each line. */
export interface SceneLine {
  label: string;
  /** Why it can't be done: what is meant has left the home, or is off the network. */
  fault?: string;
}

/** @param isAway whether no order would reach its device now */
export const sceneLines = (
  actions: readonly SceneStep[],
  texts: Texts,
  isAway: (action: SceneStep) => boolean,
): SceneLine[] =>
  actions.flatMap((action) =>
    action.type === 'security'
      ? armingLine(action, texts)
      : deviceLines(action, texts, isAway(action)),
  );

function armingLine(action: SceneStep, texts: Texts): SceneLine {
  const label = sentence(actionWording(action, texts));
  return { label, ...(action.isDelete && { fault: 'scene.range_deleted' }) };
}

function deviceLines(action: SceneStep, texts: Texts, isAway: boolean): SceneLine[] {
  const words = actionWording(action, texts);
  const settings = words.settings.map((setting) =>
    joinWords(texts, setting.field.startsWith('light') ? '' : words.subject, settingText(setting)),
  );
  // The name alone says nothing that the settings don't.
  const isBare = settings.length && !words.before && !words.after;
  const labels = isBare ? settings : [sentence(words), ...settings];
  // Of what this phone doesn't know yet, nobody can tell.
  const isOffline = isAway && !action.stored;
  const fault = action.isDelete
    ? 'scene_panel.device_deleted'
    : isOffline && 'errors.device_offline';
  return labels.map((label) => ({ label, ...(fault && { fault }) }));
}
