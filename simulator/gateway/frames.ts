import type { Answer, Command, Report } from '../home/messages.ts';
import { isRecord } from '../home/merge.ts';

/** A command as an app puts it on a gateway's own link; no serial number means this gateway. */
export interface CommandFrame extends Command {
  /** "APP-<client id>": whose answer it will be. */
  token?: unknown;
}

export function commandFrame(text: string, serial: string): CommandFrame | undefined {
  let frame: unknown;
  try {
    frame = JSON.parse(text);
  } catch {
    return undefined;
  }
  if (!isRecord(frame) || typeof frame.topic !== 'string') return undefined;
  const data = isRecord(frame.data) ? frame.data : {};
  return {
    serial: typeof frame.serialNo === 'string' ? frame.serialNo : serial,
    topic: frame.topic,
    data,
    token: data.clientToken,
  };
}

export function answerFrame({ topic, payload }: Answer, { token }: CommandFrame): object {
  return { topic, appRspToken: token, ...payload };
}

/** The gateway tells of its devices and lists here; of locks and sockets only the cloud hears. */
export function reportFrame(report: Report): object | undefined {
  if ('list' in report) return { topic: report.topic, data: report.list };
  if (!('reported' in report)) return undefined;
  const { devices, gateway } = report.reported;
  if (devices) return { topic: 'device/report', data: devices };
  if (gateway) return { topic: 'shadow/update', state: { reported: { gateway } } };
  return undefined;
}
