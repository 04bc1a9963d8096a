import { isRecord, text } from '../../../utils/shape';

/** How long a device is waited for. */
export const JOIN_LIMIT_S = 180;

export const JOINED = 1;
const NOT_ON_WHITELIST = 2;

/** What a gateway says of a device that wanted in. On the local link it stands one level deeper. */
export function addResultIn(data: Record<string, unknown>): { result: unknown; id: string } {
  const inner = isRecord(data['data']) ? data['data'] : {};
  return { result: data['result'] || inner['result'], id: text(data['id'] || inner['id']) };
}

/** The key of the text for any other result than `JOINED`. */
export const failureOf = (result: unknown): string =>
  result === NOT_ON_WHITELIST ? 'bind_device.not_on_the_whitelist' : 'errors.2007';
