import { number, optional, record, type Shaped, text } from '../../utils/shape';
import type { DeviceType } from '../device/device-types';
import type { Equipment } from './device';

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

/** An automation as a gateway keeps it: a timer, or number 999, which arms the home. Its lists are JSON text. */
export interface GatewayAutomation {
  id: string;
  name?: string;
  icon?: string;
  enable?: number;
  logic?: string;
  trigger?: string;
  action?: string;
  validTime?: string;
  /** Of number 999: JSON text of the ranges that can be armed, by their id. */
  range?: string;
  /** Of number 999: the device that has set off the alarm. */
  reason?: string;
}

/** A manual scene as a gateway keeps it. */
export interface GatewayScene {
  id: string;
  name?: string;
  icon?: string;
  /** What it does. */
  lists?: unknown;
}

/** Channels that a gateway switches together; with the type "group" a light group. */
export interface LinkageRecord {
  id: string;
  name?: string;
  /** Device id to its channels. */
  devlists?: Record<string, number[] | null>;
  /** JSON text: one `{ id, name, switchIndex, icon, type }` per channel. */
  payload?: string;
  enable?: number;
  type?: 'group';
  icon?: string;
}

/** What a condition or an action of a scene is about. Each kind has further fields. */
export interface SceneStep {
  /** "device", "scene", "security", "notification", "timer", "manual" … */
  type: string;
  /** The device or scene that is meant. */
  id?: string;
  name?: string;
  device?: Partial<Equipment>;
  payload?: unknown;
  delay?: number;
  /** The device, remote, key or range that is meant has left the home. */
  isDelete?: boolean;
  /** In a template: a place for a device of one of these types, and what it is for. */
  is_template?: boolean;
  text?: string;
  filterDevices?: readonly DeviceType[];
  /** Timers of a device's panel, and those that arm the home. */
  deviceTimer?: number;
  securityTimer?: number;
}

/** A manual scene or an automation as screens show and edit it. */
export interface EditingScene {
  id: string;
  reportId?: number;
  name: string;
  icon: string;
  conditions: SceneStep[];
  actions: SceneStep[];
  enable?: number;
  logic?: string;
  is_template?: boolean;
}

/** Number 999 of a gateway's automations, which holds whether the home is armed. */
export interface SecurityAutomation extends EditingScene {
  /** JSON text of the ranges that can be armed, by their id. */
  range?: string;
  /** The device that has set off the alarm. */
  reason?: string;
}
