import { keyCount } from '../../../service/device/channels';
import { getDeviceType } from '../../../service/device/type-lists';
import type { TemplateDevice, TemplateScene } from '../../../service/model/template';
import { isRecord } from '../../../utils/shape';
import { FREE_KEYS, type Room, changeDevices } from './rooms';

/** A key in this mode runs a scene. */
export const RUNS_SCENE = 2;

export const isScenePanel = (device: TemplateDevice): boolean => getDeviceType(device) === 'scene';

/** The numbers of a panel's keys. */
export const keysOf = ({ type }: TemplateDevice): number[] =>
  FREE_KEYS.slice(0, keyCount(type) || undefined);

const entryOf = ({ payload = {} }: TemplateDevice, key: number): Record<string, unknown> => {
  const entry: unknown = Reflect.get(payload, key);
  return isRecord(entry) ? entry : {};
};

export const sceneOfKey = (
  panel: TemplateDevice,
  key: number,
  scenes: readonly TemplateScene[],
): TemplateScene | undefined =>
  scenes.find(({ id }) => Number(id) === Number(entryOf(panel, key)['sceneId']));

/**
 * The panel with the names that its scenes bear now; keys whose scene is gone are free.
 * @param change one key gets this scene, or none
 */
export function withKeys(
  panel: TemplateDevice,
  scenes: readonly TemplateScene[],
  change?: { key: number; scene?: TemplateScene },
): TemplateDevice {
  // Older panels keep a list, by the numbers of their keys.
  const payload = Array.isArray(panel.payload) ? [] : {};
  const labels = FREE_KEYS.map((key) => {
    const isChanged = key === change?.key;
    const scene = isChanged ? change.scene : sceneOfKey(panel, key, scenes);
    if (!scene) return key;
    const binding = isChanged && { mode: RUNS_SCENE, sceneId: Number(scene.id) };
    Reflect.set(payload, key, { ...entryOf(panel, key), ...binding });
    return scene.name;
  });
  const wantDelete = panel.wantDelete?.map(
    (isMarked, place) => isMarked && typeof labels[place] === 'string',
  );
  return { ...panel, payload, scenes: labels, ...(wantDelete && { wantDelete }) };
}

export const withBoundScenes = (rooms: readonly Room[], scenes: readonly TemplateScene[]): Room[] =>
  changeDevices(rooms, (device) => (isScenePanel(device) ? withKeys(device, scenes) : device));
