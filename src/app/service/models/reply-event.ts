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
