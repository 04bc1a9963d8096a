import { isRecord } from './merge.ts';
import type { Payload, SceneRecord } from './records.ts';
import type { SimHome } from './sim-home.ts';

interface SceneAction {
  type?: string;
  id?: string;
  /** A text for a notification. */
  payload?: Payload;
  /** Seconds. */
  delay?: number;
}

const NOTICES = 50;

/** A list that is kept as text. */
export function listIn<Entry>(text = '[]'): Entry[] {
  const list: unknown = JSON.parse(text || '[]');
  return Array.isArray(list) ? (list.filter(isRecord) as Entry[]) : [];
}

/** The lists of a scene are kept as texts, however they came. */
export function sceneTexts(
  given: Partial<Record<keyof SceneRecord, unknown>>,
): Partial<SceneRecord> {
  return Object.fromEntries(
    Object.entries(given).map(([field, value]) => [
      field,
      typeof value === 'object' ? JSON.stringify(value) : value,
    ]),
  );
}

/** Actions come as a list, or from a gateway as states by device id. */
export function runActions(home: SimHome, actions: SceneAction[] | Record<string, Payload>): void {
  const list = Array.isArray(actions)
    ? actions
    : Object.entries(actions).map(([id, payload]) => ({ id, payload }) as SceneAction);
  for (const action of list) {
    const run = () => runAction(home, action);
    if (action.delay) home.clock.after(action.delay * 1000, run);
    else run();
  }
}

function runAction(home: SimHome, { type, id = '', payload }: SceneAction): void {
  if (type === 'scene') home.runScene(id);
  else if (type === 'notification')
    home.notices = [...home.notices, String(payload)].slice(-NOTICES);
  else if (type === 'security') home.arm(Number(payload?.enable), payload?.rangeID as number);
  else if (isRecord(payload)) home.operate(id, payload);
}
