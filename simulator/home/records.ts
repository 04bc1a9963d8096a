/** The records of a home in the form in which the cloud and the gateways pass them on. */

export type Payload = Record<string, unknown>;

/** What a device or gateway reports of itself; further members travel untouched. */
export interface DeviceRecord {
  id?: string;
  type?: string;
  modelId?: string;
  model?: string;
  alive?: number;
  payload?: Payload;
  /** A text on Bluetooth devices. */
  version?: string | { DateCode?: string; mcuVer?: string };
  [member: string]: unknown;
}

/** One thing of a home: a gateway, smart socket, lock or track socket, with what hangs on it. */
export interface ThingEntry {
  gateway?: DeviceRecord;
  /** A smart socket wraps its mesh devices: `{ reported: record }`. */
  devices?: Record<string, DeviceRecord | { reported: DeviceRecord }>;
  subgateway?: Record<string, DeviceRecord>;
  automation?: Record<string, AutomationRecord>;
  linkage?: Record<string, LinkageRecord>;
  lock?: DeviceRecord;
  socket?: DeviceRecord;
}

/** The state of a whole home, by serial number of its things. */
export type ThingShadow = Record<string, ThingEntry>;

/** An automation as a gateway keeps it; 999 is the one that arms the home. */
export interface AutomationRecord {
  name?: string;
  icon?: string;
  enable: number;
  logic?: string;
  /** JSON texts. */
  trigger?: string;
  action?: string;
  validTime?: string;
  range?: string;
  [member: string]: unknown;
}

export interface LinkageRecord {
  name: string;
  /** Device id to its channels. */
  devlists: Record<string, number[] | null>;
  /** JSON text: one `{ id, name, switchIndex, icon, type }` per channel. */
  payload: string;
  enable: number;
  type?: 'group';
  icon?: string;
  [member: string]: unknown;
}

export interface BoundChannel {
  deviceId: string;
  deviceElement: number;
}

/** A room as the cloud lists it. The name begins with the floor: `2-Kitchen` is on the first. */
export interface RoomRecord {
  roomId: string;
  roomName: string;
  deviceIds: string[];
  deviceNames: Record<string, string>;
  /** Icon name, or JSON text: channels of a switch, remotes of an infrared hub. */
  icons: Record<string, string>;
}

/** A manual scene or an automation as the cloud lists it; lists are JSON texts. */
export interface SceneRecord {
  id: string;
  reportId?: number;
  sceneType: 'scene' | 'auto';
  sceneName: string;
  icon: string;
  enable: number;
  action: string;
  trigger?: string;
  validTime?: string;
  logic?: 'and' | 'or' | '';
}

export interface SecurityRecord {
  /** 0 disarmed, 1 armed, 2 alarm. */
  enable: number;
  rangeId: number | string;
  reason: string;
  action: { type: number; enable: number; serialNoList?: string[] }[];
  range: { rangeId: number | string; name: string; deviceList: string[] }[];
  timer: {
    timerId: number | string;
    oneTime: number;
    repeat: number[];
    enableTime: string;
    disableTime: string;
    rangeId: number | string;
    enable: number;
  }[];
}

/** A line of the alarm log: device `id` has set the alarm off (1), or it has ended for a `reason` (0). */
export interface AlarmLogRecord {
  /** Seconds since the epoch. */
  timeStamp: number;
  alarm: number;
  id?: string;
  /** The floor and the name of the device. */
  trigger?: string;
  reason?: number;
}

/** A key of a lock; keys of nobody belong to "others". */
export interface LockKeyRecord {
  id: string;
  lockUserName: string;
  /** Kind of key: "1" password, "8" fingerprint, "5" card, "34" face. */
  source: string;
  addr: number;
  alias?: string;
  /** "1" for an administrator's. */
  flag_admin?: string;
}

/** What a sensor has noticed, at milliseconds since the epoch. */
export interface SensorRecord {
  time: number;
  firstAlarm?: number;
  secondAlarm?: number;
}
