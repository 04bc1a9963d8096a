/** A favourite: a device, or one channel of it. */
export interface FavouriteDevice {
  deviceId: string;
  /** 0 for a device without channels, else the channel, counted from 1. */
  switchIndex: number;
}

/** How one home is shown to the user. Members that the app doesn't know travel with it. */
export interface HomeSettings {
  /** What the dashboard opens with: "dashboard", "common_device" or a room's id. */
  defaultRoomId?: string;
  /** Per floor, its label and the ids of its rooms. */
  roomOrder?: [floor: string, roomIds: string[]][];
  /** Per room, the ids of its devices. */
  deviceOrder?: Record<string, string[]>;
  sceneOrder?: (string | number)[];
  commonDevice?: FavouriteDevice[];
  hiddenRoom?: string[];
  [other: string]: unknown;
}

/** The account's settings: one member per home, named by its id, and the default location. */
export interface UserSettings {
  /** "<province index>&<city index>", the same for all homes. */
  defaultLocation?: string;
  [homeId: string]: HomeSettings | string | undefined;
}
