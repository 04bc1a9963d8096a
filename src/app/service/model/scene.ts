import { number, optional, record, type Shaped, text } from '../../utils/shape';
import type { Equipment, PerChannel } from './device';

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

/** Seven flags, Monday first. A timer that runs once has seven times -1. */
export type Weekdays = readonly number[];

/** When an automation may fire. Times are "HH:mm"; an end that isn't after the start lies on the next day. */
export interface ValidTimeRecord {
  wholeDay: number;
  start: string;
  end: string;
  repeat: Weekdays;
  /** Only towards the cloud: the windows of each UTC day, "1" being Monday; none crosses midnight. */
  scope?: Record<string, { start: string; end: string }[]>;
}

/** The state that a trigger waits for or an action brings about. A device's own fields stand beside these. */
export interface StepPayload {
  status?: PerChannel | number;

  // Timers.
  /** "HH:mm", "sunrise" or "sunset". */
  time?: string;
  /** From sunrise or sunset; before it when negative. */
  offsetMinute?: number;
  oneTime?: number;
  repeat?: Weekdays;
  /** The time as it was chosen, in words. */
  displayTime?: string;

  // Sensors.
  firstAlarm?: number;
  /** Minutes for which the state must have lasted. */
  delay?: number;

  // Arming.
  enable?: number;
  rangeID?: number | string;
  rangeText?: string;

  [field: string]: unknown;
}

/** A device, or one of its channels or parts, as a scene remembers it. */
export interface StepDevice extends Partial<Equipment> {
  /** In an installer's template: the names and icons of a panel's own lights. */
  iconDevice?: string;
  /** In a template, too: there, many rooms have a "Light1". */
  roomName?: string;
}

/** What an infrared hub sends: a code of the library, or a key that it has learned. */
export interface InfraredPayload {
  code?: string;
  selfcode?: string;
}

/** A trigger or an action as screens show and edit it. */
export interface SceneStep {
  /** Triggers: "manual", "timer", "sensor", "lock", "device". Actions: "device", "scene", "security", "notification". */
  type: string;
  /** The device or scene that is meant. */
  id?: string;
  name?: string;
  device?: StepDevice;
  payload?: StepPayload;
  /** Seconds before an action. */
  delay?: number;
  /** The device, remote, key, scene or range that is meant has left the home. */
  isDelete?: boolean;
  /** As it is stored, of one whose thing isn't found here, or that this version doesn't know. It is saved so. */
  stored?: SceneAction;
  /** In a template: a place for a device of one of these types, and what it is for. */
  is_template?: boolean;
  text?: string;
  filterDevices?: readonly string[];
  /** Timers of a device's panel, and those that arm the home. */
  deviceTimer?: number;
  securityTimer?: number;
  /** Of a remote: what its hub sends for that state. It is void once the payload is another. */
  infraredCode?: { state?: StepPayload; sent: InfraredPayload };
  /** Tells the step from all others while it is edited; never saved. */
  timestamp?: number;
}
export type EditingCondition = SceneStep;
export type EditingAction = SceneStep;

/** A manual scene or an automation as screens show and edit it, in the phone's time. */
export interface EditingScene {
  /** Empty until it is saved. */
  id: string;
  reportId?: number;
  name: string;
  icon: string;
  conditions: EditingCondition[];
  actions: EditingAction[];
  validTime?: ValidTimeRecord;
  enable?: number;
  /** "and", "or", or empty while there is nothing to join. */
  logic?: string;
  is_template?: boolean;
}

/** A trigger as the cloud and the gateways keep it, in UTC. */
export interface SceneTrigger {
  type: string;
  id?: string;
  payload?: StepPayload;
  /** Seconds. */
  delay?: number;
  device?: StepDevice;
  deviceTimer?: number;
  securityTimer?: number;
}

/** An action as the cloud and the gateways keep it. */
export interface SceneAction {
  /** The kind of action, or the device's type; the kind then stands in `classify`. */
  type: string;
  classify?: string;
  id?: string;
  name?: string;
  /** A text for a notification. */
  payload?: StepPayload | string;
  /** Seconds. */
  delay?: number;
  device?: StepDevice;
  /** Who carries it out. */
  gateway?: string;
  /** 1 for a Bluetooth device behind a smart socket. */
  lpn?: number;
  category?: string;
  isDelete?: boolean;
}

export interface SceneSaveForm {
  id: string;
  name: string;
  icon: string;
  lists: SceneAction[];
}

export interface AutomationSaveForm {
  id: string;
  name: string;
  icon: string;
  trigger: SceneTrigger[];
  action: SceneAction[];
  logic: 'and' | 'or';
  validTime: ValidTimeRecord;
  /** The devices that it names and that are gone. Their steps aren't sent. */
  gone?: string[];
}

/** What is being done to the record in the editor; `index` is the place of the step that is edited. */
export interface EditMotion {
  target?: 'condition' | 'action';
  type?: 'add' | 'edit';
  index?: number;
}

/** One of the states that a device's timer brings about, at "HH:mm". */
export interface DeviceTimerState {
  time: string;
  payload: StepPayload;
}

/** Number 999 of a gateway's automations, which holds whether the home is armed. */
export interface SecurityAutomation extends EditingScene {
  /** JSON text of what an alarm does, as the gateway keeps it. */
  action?: string;
  /** JSON text of the ranges that can be armed, by their id. */
  range?: string;
  /** The device that has set off the alarm. */
  reason?: string;
}
