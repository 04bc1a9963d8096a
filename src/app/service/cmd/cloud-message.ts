import { parseJson } from '../../utils/parse-json';
import { CmdMgrEvent, CmdShadowEvent } from '../event/cmd-events';
import { isCmdRecord, type CmdBody, type CmdRecord } from '../model/cmd-body';
import type { ReplyEvent } from '../model/reply-event';

/** From whom a command goes out, and to where when it names no gateway. */
export interface Sender {
  homeId: string;
  serialNo: string | null;
  clientToken: string;
}

/**
 * The message that takes a command through the cloud, with the broker's topic that it goes to;
 * null when no gateway is known that could be meant.
 */
export function writeMessage(
  command: CmdBody | CmdRecord,
  { homeId, serialNo, clientToken }: Sender,
): { topic: string; text: string } | null {
  const message = (content: object): { topic: string; text: string } => ({
    topic: `tarnel/${homeId}/req`,
    text: JSON.stringify({ ...content, home_id: homeId }),
  });

  if (isCmdRecord(command)) {
    const signed = command.type === 'HalvoGateway_KQ4';
    return message(signed ? { clientToken, ...command } : command);
  }
  if (command.topic.includes(CmdMgrEvent.SceneExecuteApi)) {
    return { ...message({ ...command.data, homeId }), topic: command.topic };
  }
  const gateway = command.serialNo || serialNo;
  if (!gateway) return null;
  return message({
    clientToken,
    topic: `things/${gateway}/${command.topic}`,
    type: 'gateway',
    serialNo: gateway,
    payload: { ...command.data, clientToken },
  });
}

/** What a thing of the home tells, with the name of its event; null for noise. */
export function readMessage(text: string): { name: string; event: ReplyEvent } | null {
  const message: { topic?: unknown; type?: unknown; serialNo?: unknown; payload?: unknown } =
    parseJson(text) || {};
  const topic = String(message.topic ?? '');
  const parts = topic.split('/');
  if (parts.length < 3) return null;

  const { type, serialNo, payload } = message;
  const event: ReplyEvent = {
    gatewayType: typeof type === 'string' && type ? (LOCK_TYPES[type] ?? type) : 'gateway',
    data: { ...(typeof payload === 'object' ? payload : {}), topic },
  };
  if (typeof serialNo === 'string') event.gateway = serialNo;
  return { name: eventName(topic, parts), event };
}

const LOCK_TYPES: Partial<Record<string, string>> = {
  'Smart-Lock': 'lock',
  'Smart-Lock-IPC': 'lock',
};

function eventName(topic: string, parts: string[]): string {
  if (topic.includes('$aws') && topic.includes('update')) return CmdShadowEvent.UpdateAccepted;
  return parts.slice(topic.includes('aws') ? 3 : 2).join('/');
}
