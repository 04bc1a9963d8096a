import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import type { DeviceRecord } from '../model/device';
import type { SceneAction, StepDevice } from '../model/scene';

// What the cloud and the gateways keep, changed without a look at the rest.

export type Meant = Partial<Pick<DeviceRecord, 'id' | 'rid' | 'irDeviceId'>>;

/** A stored action names the hub, and its remote by the number in the code library: the id moves with the hub. */
export function isAbout(action: SceneAction, { id, rid, irDeviceId }: Meant): boolean {
  if (!irDeviceId) return action.id === id;
  const named: StepDevice = action.device ?? {};
  return action.id === irDeviceId && !!rid && String(named.rid) === String(rid);
}

/** Takes a list or its JSON text; triggers are kept in the same form. */
export function storedActions<Step = SceneAction>(stored: unknown): Step[] {
  const list = typeof stored === 'string' ? parseJson(stored) : stored;
  return Array.isArray(list) ? (list.filter(isRecord) as unknown as Step[]) : [];
}

/** The very same record when none of its actions changes. */
export function withActions<Stored extends { action?: string }>(
  stored: Stored,
  change: (action: SceneAction) => SceneAction,
): Stored {
  const before = storedActions(stored.action);
  const after = before.map(change);
  return after.every((action, place) => action === before[place])
    ? stored
    : { ...stored, action: JSON.stringify(after) };
}
