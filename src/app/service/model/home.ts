import {
  anything,
  dictionary,
  flag,
  list,
  listById,
  optional,
  record,
  type Shape,
  type Shaped,
  text,
} from '../../utils/shape';
import type { LogService } from '../log.service';

export const homeRecord = record({
  homeId: text,
  homeName: text,
  homeAddress: text,
  homeAreaCode: text,
  homeProvince: text,
  homeCity: text,
  homeDistrict: text,
  /** The signed-in user owns the home. */
  isOwner: flag,
  /** The owner's member name. */
  homeOwner: text,
  /** Created by an installer. */
  isEngMode: flag,
  default: flag,
});
export type HomeRecord = Shaped<typeof homeRecord>;
export const homeRecords =
  (log: LogService): Shape<HomeRecord[]> =>
  (value) =>
    listById('homeId', homeRecord, log)(value) ?? [];

export const memberRecord = record({
  memberId: text,
  memberName: text,
  username: optional(text),
  telephone: text,
  homeOwner: flag,
});
export type MemberRecord = Shaped<typeof memberRecord>;

/** A room as the cloud keeps it, with the names and icons that its devices bear there. */
export const cloudRoom = record({
  roomId: text,
  /** The floor's index, a hyphen, the name: "2-Kitchen". */
  roomName: text,
  deviceIds: list(text),
  deviceNames: dictionary(text),
  /** An icon name, or JSON text with the names and icons of the channels. */
  icons: dictionary(text),
});
export type CloudRoom = Shaped<typeof cloudRoom>;
export const cloudRooms = (log: LogService) => listById('roomId', cloudRoom, log);

/** The background of a room: a picture of the app, or the file of one that the user took. */
export interface RoomImage {
  key: string;
  isDefault: boolean;
}

/** Rooms look so until the user chooses another picture. */
export const DEFAULT_ROOM_IMAGE: RoomImage = { key: 'living-1', isDefault: true };

/** A room of the home model. */
export interface RoomRecord {
  id: string;
  /** With its floor, as the cloud has it. */
  name: string;
  /** The ids of its devices. */
  devlists: string[];
  image: RoomImage;
}

/** The rooms of one floor, with names that leave the floor out. */
export interface Floor {
  name: string;
  rooms: {
    id: string;
    name: string;
    floor: string;
    /** Devices, without the sub-gateways. */
    devices: string[];
    number: number;
    active: 1;
    image: RoomImage;
  }[];
}

/** What the cloud holds of one home's things, by thing id. */
const state = dictionary(anything);
export const thingEntry = record({
  gateway: optional(state),
  devices: optional(dictionary(state)),
  subgateway: optional(dictionary(state)),
  automation: optional(dictionary(state)),
  linkage: optional(dictionary(state)),
  lock: optional(state),
  socket: optional(state),
});
export type ThingEntry = Shaped<typeof thingEntry>;
export const thingShadow = dictionary(thingEntry);
export type ThingShadow = Shaped<typeof thingShadow>;
