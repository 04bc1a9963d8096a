import { list, optional, record, type Shaped, text } from '../../utils/shape';
import type { DeviceRecord } from './device';
import type { GatewayAutomation, SceneAction } from './scene';

const entries = list(record({ id: text, name: text }));

/** A house template as the cloud keeps it. */
export const templateContent = record({
  rooms: entries,
  devices: entries,
  gateways: entries,
  scenes: entries,
  automation: entries,
  /** The floors, in their order. */
  constructedRooms: list(record({ name: text })),
});
export type TemplateContent = Shaped<typeof templateContent>;

/** A room of the template that an installer works on. */
export interface TemplateRoom {
  id: string;
  /** Without its floor. */
  name: string;
  /** With its floor, as the rooms of a home are named: "2-Kitchen". */
  fullName: string;
  devlists: string[];
  /** Copies of the template's devices, in the order of `devlists`. */
  devices?: DeviceRecord[];
}

export interface TemplateScene {
  id: string;
  name: string;
  icon?: string;
  lists: SceneAction[];
  /** How many of its actions have a device. */
  actionNum: number;
  missed?: boolean;
}

export interface TemplateAutomation extends GatewayAutomation {
  name: string;
  actionNum: number;
}

export const houseTemplate = record({ temId: text, uuid: optional(text), name: text });
export type HouseTemplate = Shaped<typeof houseTemplate>;

/** An installation that was left before its end. */
export const templateSetup = record({
  setupId: text,
  templateName: text,
  homeName: text,
  /** JSON text of the template's content. */
  templateContent: text,
  /** The step reached: "home", "gateway", "device", "scene" or "automation". */
  process: text,
  progressGateway: optional(text),
});
export type TemplateSetup = Shaped<typeof templateSetup>;
