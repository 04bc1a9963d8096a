import { isRecord } from '../../utils/shape';
import { SecurityDeviceID } from '../device/type-lists';
import { storedActions } from '../intelligent/stored-actions';
import type { EditingScene, SceneAction, StepPayload } from '../model/scene';
import { WHOLE_HOUSE } from '../model/security';

// A manual scene is bound to the security mode by one of its own actions, and a lamp by one of the
// alarm's. Both lists are written back whole, so all other actions stay exactly as they are stored.

/** What a scene does to the arming; nothing for most. */
export function armingOf({ actions }: Pick<EditingScene, 'actions'>) {
  const action = actions.find(({ id }) => id === SecurityDeviceID);
  if (!action) return undefined;
  const { enable, rangeID } = action.payload ?? {};
  return { arms: !!Number(enable), rangeID: Number(rangeID) || WHOLE_HOUSE };
}

const isArming = ({ id }: SceneAction) => id === SecurityDeviceID;

/** @param payload none takes the binding away */
export function withArming(stored: unknown, payload?: StepPayload, gateway?: string) {
  const actions = storedActions(stored);
  const last = actions.filter(isArming).at(-1);
  if (!payload) return actions.filter((action) => action !== last);
  const arming = {
    type: 'security',
    classify: 'security',
    id: SecurityDeviceID,
    ...(gateway && { gateway }),
    payload,
  };
  return last
    ? actions.map((action) => (isArming(action) ? { ...action, ...arming } : action))
    : [...actions, arming];
}

export interface Lamp {
  id: string;
  switchIndex?: number;
}

/** One channel, as lists compare it. A whole device is known by its id. */
export const lampKey = ({ id, switchIndex }: Lamp): string =>
  switchIndex ? `${id} ${switchIndex}` : id;

export function lampOf(key: string): Lamp {
  const [id, channel] = key.split(' ');
  return { id, switchIndex: Number(channel) || undefined };
}

const channelsOf = ({ payload }: SceneAction) =>
  isRecord(payload) && isRecord(payload['alarm']) ? payload['alarm'] : undefined;

/** The channels that flash in an alarm. */
export const flashingLamps = (stored: unknown): Lamp[] =>
  storedActions(stored).flatMap((action) =>
    Object.entries(channelsOf(action) ?? {})
      .filter(([, isOn]) => isOn)
      .map(([channel]) => ({ id: action.id ?? '', switchIndex: Number(channel) })),
  );

export const withFlashing = (stored: unknown, lamps: readonly Lamp[]): SceneAction[] => [
  ...storedActions(stored).filter((action) => !channelsOf(action)),
  ...lamps.map(({ id, switchIndex = 1 }) => ({
    id,
    type: 'device',
    payload: { alarm: { [switchIndex]: 1 } },
  })),
];
