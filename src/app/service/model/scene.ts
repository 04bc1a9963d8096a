import { number, optional, record, type Shaped, text } from '../../utils/shape';

/** A manual scene or an automation as the cloud lists it; its lists are JSON text. */
export const cloudScene = record({
  id: text,
  /** The number under which the gateway holds a manual scene. */
  reportId: optional(number),
  sceneName: text,
  icon: text,
  /** "scene" or "auto"; others are none of the app's. */
  sceneType: text,
  action: text,
  enable: optional(number),
  logic: optional(text),
  trigger: optional(text),
  validTime: optional(text),
});
export type CloudScene = Shaped<typeof cloudScene>;
