import { list, number, optional, record, type Shape, type Shaped, text } from '../../utils/shape';
import type { DeviceType } from '../device/device-types';
import type { ChannelIcon, DeviceRecord } from './device';
import type { GatewayAutomation, SceneAction } from './scene';

// A house template has two forms: the cloud keeps `TemplateContent`, the app works on `WorkingContent`.
// All ids in it are whole numbers from 1, as texts.

/** A channel of a planned device, or one function of a combined thermostat. */
export interface TemplateChannel extends ChannelIcon {
  type?: DeviceType;
  /** One of the two lights of a gateway. */
  isGateway?: boolean;
  validInput?: boolean;
  invalidInputMsg?: string;
}

/** A device as it is planned. `gatewayId` is the template's own id of the gateway that serves it. */
export interface TemplateDevice extends DeviceRecord {
  name: string;
  /** What the installer has picked; `type` is that as a gateway reports it. */
  realType: DeviceType;
  iconType?: DeviceType;
  iconDevice: TemplateChannel[];
  typeName?: string;
  defaultTypeName?: string;
  /** For each of six keys its own number, or the name of the scene that it runs. */
  scenes?: (number | string)[];
  /** Where it was added, with `roomId`. */
  roomName?: string;
  floor?: string;

  // Gateways.
  devices?: TemplateDevice[];
  devIdList?: string[];

  // The wizard's own marks, which are stored along.
  validInput?: boolean;
  edited?: boolean;
  wantDelete?: boolean[];

  // An installation: a gateway is bound (1) to the real one with this serial number.
  status?: number;
  serialNo?: string;

  // An installation over the gateway's hotspot: scanned as this device, and joined.
  deviceId?: string;
  installCode?: string;
  installed?: boolean;
  uploaded?: boolean;
}

/** How many devices of a kind a room has. */
export interface DeviceTypeSummary extends Pick<
  TemplateDevice,
  'realType' | 'iconType' | 'typeName'
> {
  number: number;
}

export interface TemplateRoom {
  id: string;
  /** Without its floor. */
  name: string;
  /** With its floor, as the rooms of a home are named: "2-Kitchen". */
  fullName: string;
  /** The floor's label, in the language of the phone that saved it. */
  floor?: string;
  type?: string;
  devlists: string[];
  /** In the order of `devlists`; a combined thermostat is one record here. */
  devices?: TemplateDevice[];
  devTypeLists?: DeviceTypeSummary[];
  validInput?: boolean;
  invalidInputMsg?: string;
}

/** A room as its floor lists it. */
export interface TemplateFloorRoom {
  id: string;
  name: string;
  floor: string;
  type: string;
  devlists: string[];
  devices: TemplateDevice[];
  /** How many devices it has. */
  number: number;
}

export interface TemplateFloor<Room = TemplateFloorRoom> {
  name: string;
  rooms: Room[];
}

export interface TemplateScene {
  id: string;
  name: string;
  icon?: string;
  lists: SceneAction[];
  /** How many of its actions have a device. */
  actionNum: number;
  /** It names a device that the template lacks. */
  missed?: boolean;
}

export interface TemplateAutomation extends GatewayAutomation {
  name: string;
  actionNum: number;
  missed?: boolean;
}

export interface WorkingContent {
  rooms: TemplateRoom[];
  /** Gateways included. */
  devices: TemplateDevice[];
  gateways: TemplateDevice[];
  scenes: TemplateScene[];
  automation: TemplateAutomation[];
  constructedRooms: TemplateFloor<TemplateRoom>[];
}

/** A gateway names its devices by their ids. */
export type StoredDevice = Omit<TemplateDevice, 'devices' | 'devIdList'> & { devices?: string[] };

export interface TemplateContent extends Pick<WorkingContent, 'scenes' | 'automation'> {
  rooms: Omit<TemplateRoom, 'devices' | 'devTypeLists'>[];
  devices: StoredDevice[];
  gateways: StoredDevice[];
  /** The floors, in their order. */
  constructedRooms: { name: string }[];
}

const named = { id: text, name: text };

const plannedDevice = record({
  ...named,
  type: text,
  realType: text,
  icon: text,
  iconDevice: list(record({ name: text, icon: text })),
  gatewayId: optional(text),
  devices: optional(list(text)),
});
const devices = list((value) => {
  const device = plannedDevice(value);
  return { ...device, realType: device.realType || device.type };
});

export const templateContent = record({
  rooms: list(record({ ...named, fullName: text, devlists: list(text) })),
  devices,
  gateways: devices,
  scenes: list(record({ ...named, lists: list(record({})), actionNum: number })),
  automation: list(record({ ...named, actionNum: number })),
  constructedRooms: list(record({ name: text })),
}) as Shape<unknown> as Shape<TemplateContent>;

/** An entry of the installer's list; older ones have their id in `uuid`. */
export const houseTemplate = record({ temId: text, uuid: optional(text), name: text });
export type HouseTemplate = Shaped<typeof houseTemplate>;
