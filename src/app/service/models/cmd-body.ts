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

/** Who is addressed by name instead of through the gateway; the last one is the wired gateway. */
export const RECORD_TYPES = ['lock', 'ble', 'wifi', 'HalvoGateway_KQ4'] as const;
export type RecordType = (typeof RECORD_TYPES)[number];

/** A command to a smart lock, a smart socket, a Wi-Fi product or the wired gateway. */
export interface CmdRecord {
  /** The absolute topic: "lock/<serial>/…", "ble/<serial>/…" or "things/<serial>/…". */
  topic: string;
  type: RecordType;
  serialNo: string;
  payload: Readonly<Record<string, unknown>>;
  action?: string;
}
