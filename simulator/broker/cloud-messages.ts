/*
 * Translates between the JSON text that apps exchange with the broker and the commands, answers
 * and reports of a simulated home. Incoming text is parsed leniently and yields undefined where it
 * makes no sense. Outgoing messages get their topic and type from the kind of thing that sends
 * them.
 */
import type { Answer, Command, Report } from '../home/messages.ts';
import { isRecord } from '../home/merge.ts';
import type { Payload } from '../home/records.ts';
import type { SimHome } from '../home/sim-home.ts';

/** What the cloud passes on to the apps of a home. */
interface CloudMessage {
  topic: string;
  type: string;
  serialNo: string;
  payload: Payload;
}

/**
 * Broken JSON and JSON that isn't a record both give undefined, so callers have one case to
 * handle.
 */
export function recordIn(text: string): Payload | undefined {
  try {
    const record: unknown = JSON.parse(text);
    return isRecord(record) ? record : undefined;
  } catch {
    return undefined;
  }
}

/** The command in a message to "tarnel/<home>/req"; none in a heartbeat or in nonsense. */
export function commandIn(text: string): Command | undefined {
  const message = recordIn(text);
  if (typeof message?.topic !== 'string') return undefined;
  // 'things/G1/device/ctrl' gives the serial 'G1' and the topic 'device/ctrl'; the first part is
  // dropped.
  const [, serial, ...topic] = message.topic.split('/');
  return {
    // Any of the sockets that are listed here may pass a command on to the mesh.
    serial: message.type === 'ble' ? String(message.serialNo) : serial,
    topic: topic.join('/'),
    data: isRecord(message.payload) ? message.payload : {},
    action: message.action as string | undefined,
  };
}

export function answerMessage(home: SimHome, { serial, topic, payload }: Answer): CloudMessage {
  return message(home, serial, topic, payload);
}

export function reportMessage(home: SimHome, report: Report): CloudMessage {
  const { serial } = report;
  if ('list' in report) {
    return message(home, serial, report.topic, { data: report.list, error: report.error });
  }
  // Reported state is wrapped as a device shadow has it; other changes go out as they are.
  const payload = 'reported' in report ? { state: { reported: report.reported } } : report.changed;
  const topic = `$aws/things/${serial}/shadow/update/accepted`;
  // `message` serves here for the type and serial; its topic is replaced, so the spread must come
  // first.
  return { ...message(home, serial, '', payload), topic };
}

function message(home: SimHome, serial: string, topic: string, payload: Payload): CloudMessage {
  const [road, type] = senderOf(home, serial);
  return { topic: `${road}/${serial}/${topic}`, type, serialNo: serial, payload };
}

/**
 * A serial that the home doesn't know counts as a plain gateway: 'things' and 'gateway'.
 */
function senderOf(home: SimHome, serial: string): [road: string, type: string] {
  const { gateway, lock, socket } = home.things[serial] ?? {};
  if (lock) return ['lock', lock.type === 'Lock_K481' ? 'Smart-Lock-IPC' : 'Smart-Lock'];
  if (socket) return ['things', 'wifi'];
  return gateway?.type === 'BlemeshGateway' ? ['ble', 'ble'] : ['things', 'gateway'];
}
