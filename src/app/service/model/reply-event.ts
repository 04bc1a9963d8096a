import { isRecord } from '../../utils/shape';

/**
 * What a transport publishes on the event bus for each message, under the message's topic.
 * Listeners read `data`, whichever road it came by; an `error` of 0 there means success.
 */
export interface ReplyEvent<Data = Record<string, unknown>> {
  /** The kind of sender: "gateway", "lock", "ble", "wifi" … */
  gatewayType: string;
  /** The sender's serial number; only the cloud tells it. */
  gateway?: string;
  /** Only on a local link: the relative topic. */
  topic?: string;
  data: Data & { topic: string };
}

/** What a shadow update says of its thing: `devices`, `gateway`, `automation` … */
export function reportedIn({ state }: Record<string, unknown>): Record<string, unknown> {
  const reported = isRecord(state) ? state['reported'] : undefined;
  return isRecord(reported) ? reported : {};
}
