import { createHash } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';

export const CODE_LIBRARY = '/chip/m2.php';

const REFUSALS = { device: 10004, signature: 10006, request: 10016 };

const md5 = (text: string) => createHash('md5').update(text).digest('hex');

/** An air conditioner has a key for each whole state; this one can't be told how to swing. */
const CLIMATE_KEYS = ['r', 'h', 'w', 'd'].flatMap((mode) =>
  [0, 1, 2, 3].flatMap((fan) =>
    Array.from({ length: 15 }, (_, step) => `${mode}_s${fan}_${16 + step}___p0`),
  ),
);

/** Every remote has every key, each with a code of its own. */
function codeSet(rid: string) {
  const keys = ['power', 'on', 'off', ...CLIMATE_KEYS];
  const codes = keys.map((key) => [key, { src: md5(rid + key).toUpperCase() }]);
  return { rid, zip: 1, rc_command: Object.fromEntries(codes) as object };
}

/** The outside service that knows the codes of infrared remotes. It takes signed forms. */
export async function codeLibrary(request: IncomingMessage, response: ServerResponse) {
  const answer = (status: number, body: unknown) =>
    void response
      .writeHead(status, { 'Content-Type': 'application/json' })
      .end(JSON.stringify(body));
  const headers = { 'Content-Type': request.headers['content-type'] ?? '' };
  const form = await new Response(await buffer(request), { headers }).formData();
  const fields = Object.fromEntries(form) as Record<string, string>;

  const [time, mark] = String(request.headers['client']).split('_');
  const signed = Object.keys(fields).filter((name) => name !== 'appid' && name !== 'c');
  const digest = md5([...signed.sort().map((name) => fields[name]), time].join(''));
  if (mark !== [1, 3, 7, 15, 31].map((place) => digest[place]).join('')) {
    return answer(400, { code: REFUSALS.signature });
  }
  if (!fields.f) return answer(400, { code: REFUSALS.device });
  if (fields.c !== 'd' || !fields.r) return answer(400, { code: REFUSALS.request });
  answer(200, [codeSet(fields.r)]);
}
