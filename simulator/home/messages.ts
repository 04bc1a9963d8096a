import type { Payload } from './records.ts';

/** A command as it reaches a thing, whichever road it took. */
export interface Command {
  /** The thing addressed, or several sockets joined by commas, of which any may pass it on. */
  serial: string;
  /** Without the thing in front: "device/ctrl". */
  topic: string;
  data: Payload;
  action?: string;
}

/** What a thing sends back to whoever gave the command. */
export interface Answer {
  serial: string;
  /** "device/ctrl/rsp". */
  topic: string;
  /** `error` 0 is success; the rest mostly lies under `data`. */
  payload: Payload;
}

/** What a thing tells unasked, to everybody. */
export type Report = { serial: string } & (
  | {
      /** Changed parts of a gateway's state: `{ devices: { id: part } }`, null where one went. */
      reported: Payload;
    }
  | {
      /** The changed part of a lock, a smart socket, a mesh device or a Wi-Fi product. */
      changed: Payload;
    }
  | {
      /** A list of the gateway, told whole: "scene/report". */
      topic: string;
      list: Payload;
      /** How it went, when a lock tells of what the cloud has asked of it. */
      error?: number;
    }
);
