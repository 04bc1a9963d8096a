import { parseJson } from '../../utils/parse-json';
import type { CmdBody } from '../model/cmd-body';
import type { ReplyEvent } from '../model/reply-event';

/** The text frame that takes a command to a gateway. */
export function writeFrame(command: CmdBody, serialNo: string | null, clientToken: string): string {
  return JSON.stringify({
    topic: command.topic,
    // Null on a gateway's own hotspot, where only one can be meant.
    serialNo: command.serialNo || serialNo || null,
    data: { ...command.data, clientToken },
  });
}

/** What a gateway tells this app; null for noise, and for what answers another app. */
export function readFrame(
  text: string,
  clientToken: string,
): (ReplyEvent & { topic: string }) | null {
  const frame: { topic?: unknown; appRspToken?: unknown } = parseJson(text) || {};
  const { topic, appRspToken } = frame;
  if (typeof topic !== 'string' || !topic) return null;
  if (appRspToken && appRspToken !== clientToken) return null;
  return { topic, data: { ...frame, topic }, gatewayType: 'gateway' };
}
