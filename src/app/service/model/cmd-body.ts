/** A command that a gateway carries out. A reply is told apart by its topic only: there is no id. */
export class CmdBody {
  /**
   * @param topic the protocol's relative topic, such as "device/ctrl"
   * @param serialNo the gateway that is meant; without one, the gateway of the transport in use
   */
  constructor(
    readonly topic: string,
    readonly serialNo?: string | null,
    readonly data?: Readonly<Record<string, unknown>>,
  ) {}
}

/** A command to a smart lock, a smart socket, a Wi-Fi product or the wired gateway. */
export interface CmdRecord {
  /** The absolute topic: "lock/<serial>/…", "ble/<serial>/…" or "things/<serial>/…". */
  topic: string;
  /** Who is addressed; the last one is the wired gateway. */
  type: 'lock' | 'ble' | 'wifi' | 'HalvoGateway_KQ4';
  serialNo: string;
  payload: Readonly<Record<string, unknown>>;
  action?: string;
}

export const isCmdRecord = (command: CmdBody | CmdRecord): command is CmdRecord =>
  'type' in command;
