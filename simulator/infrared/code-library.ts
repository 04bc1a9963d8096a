/*
 * Answers the signed forms of an infrared code service out of the catalogue. The signature is
 * checked first, then field c picks the reply: an object goes out with status 200, while a bare
 * number becomes a 400 that carries it as the code. Commands other than r need a hub that has
 * registered before, and those hubs are remembered only as long as the instance lives.
 */
import { createHash } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { MODELS, TYPES, brandsIn, codeSet } from './catalogue.ts';

export const CODE_LIBRARY = '/chip/m2.php';

const NO_DATA = 10001;
const NO_APP = 10003;
const NO_DEVICE = 10004;
const WRONG_SIGNATURE = 10006;
const NOT_REGISTERED = 10007;
const REGISTERED_BEFORE = 10011;
const WRONG_REQUEST = 10016;

const TRIAL_KEYS = ['power', 'ch+', 'vol+'];

const md5 = (text: string) => createHash('md5').update(text).digest('hex');
/**
 * Derived from the rid alone, so m2 can hand it out and md can check it later with nothing stored
 * in between.
 */
const downloadCode = (rid: string) => md5(`download ${rid}`).slice(0, 12);

type Fields = Partial<Record<string, string>>;

/** The outside service that knows the codes of infrared remotes. It takes signed forms. */
export class CodeLibrary {
  /** The demo home's hub has been here before. */
  private readonly registered = new Set(['MAPLE0001']);

  async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const headers = { 'Content-Type': request.headers['content-type'] ?? '' };
    // The content type goes along because the boundary of a multipart form stands in it.
    const form = await new Response(await buffer(request), { headers }).formData();
    const fields = Object.fromEntries(form) as Fields;
    const reply = isSigned(fields, String(request.headers['client']))
      ? this.reply(fields, String(request.headers['accept-language']))
      : WRONG_SIGNATURE;
    const isRefused = typeof reply === 'number';
    response
      .writeHead(isRefused ? 400 : 200, { 'Content-Type': 'application/json' })
      .end(JSON.stringify(isRefused ? { code: reply } : reply));
  }

  /** A number is a refusal. */
  private reply(
    { appid, c, f, t, bid, gid, r, dn_code }: Fields,
    language: string,
  ): object | number {
    if (!/^\d{14}$/.test(appid ?? '')) return NO_APP;
    if (!f) return NO_DEVICE;
    // Has to come before the next check, or no new hub could ever register.
    if (c === 'r') return this.register(f);
    if (!this.registered.has(f)) return NOT_REGISTERED;

    // A missing t or bid becomes NaN, which equals nothing, so the list stays empty and listed()
    // turns it into NO_DATA.
    const ofBrand = MODELS.filter((model) => model.t === Number(t) && model.bid === Number(bid));
    const named = MODELS.find(({ rid }) => rid === r);
    switch (c) {
      case 'ac':
        return { ret_code: 1, ret_msg: md5(`activation ${f}`) };
      case 't':
        return { rs: TYPES };
      case 'f':
        return TYPES.some((type) => type.t === Number(t)) ? { rs: brandsIn(language) } : NO_DATA;
      case 'l':
        return listed(ofBrand.map((model) => codeSet(model, language)));
      case 'm1':
        // One remote stands for its group: a television brand has six in three groups, so three
        // are offered for trial.
        return listed(
          ofBrand.filter(({ place }) => place === 1).map((it) => codeSet(it, language, TRIAL_KEYS)),
        );
      case 'm2':
        return listed(
          ofBrand
            .filter((model) => model.gid === gid)
            .map(({ rid }) => ({ rid, dn_code: downloadCode(rid) })),
        );
      case 'md':
        // A wrong dn_code is no refusal by status: its code travels inside the array, with a 200.
        return [
          named && dn_code === downloadCode(named.rid)
            ? codeSet(named, language)
            : { code: NO_DATA },
        ];
      case 'd':
        return named ? [codeSet(named, language)] : NO_DATA;
      default:
        return WRONG_REQUEST;
    }
  }

  private register(hub: string): object {
    if (this.registered.has(hub)) {
      return { ret_code: REGISTERED_BEFORE, ret_msg: "Don't repeat register device id" };
    }
    this.registered.add(hub);
    return { ret_code: 1, ret_msg: 'success' };
  }
}

const listed = (rs: object[]) => (rs.length ? { rs } : NO_DATA);

function isSigned(fields: Fields, client: string): boolean {
  const [time, mark] = client.split('_');
  const signed = Object.keys(fields).filter((name) => name !== 'appid' && name !== 'c');
  // Values are joined in the order of their field names, then the time: bid=101, f=X and t=2 at
  // time 5 give "101X25".
  const digest = md5([...signed.sort().map((name) => fields[name]), time].join(''));
  return mark === [1, 3, 7, 15, 31].map((place) => digest[place]).join('');
}
