/*
 * Checks whether the address of a WebSocket request was signed with a given secret key. The
 * constructor parses the address once; the getters and isSignedWith then read from that parsed
 * query. accessKeyId can be read before any check, so that a caller can find the secret that
 * isSignedWith needs. The signature is computed anew from the request's own parts and compared
 * with the one it carries.
 */
import { createHash, createHmac, timingSafeEqual } from 'node:crypto';
import type { IncomingMessage } from 'node:http';

const SERVICE = 'iotdevicegateway';
const TIME_TOLERANCE = 5 * 60 * 1000;

/** The parts of a WebSocket address that is signed with AWS Signature Version 4. */
export class SignedAddress {
  private readonly url: URL;
  private readonly query: URLSearchParams;

  constructor(private readonly request: IncomingMessage) {
    this.url = new URL(request.url ?? '', 'ws://broker');
    this.query = this.url.searchParams;
  }

  get accessKeyId(): string {
    return this.scope[0];
  }

  get sessionToken(): string {
    return this.query.get('X-Amz-Security-Token') ?? '';
  }

  /** @param endpoint as it was given out: a phone on the Wi-Fi comes by another name */
  isSignedWith(secretKey: string, endpoint: string, now = Date.now()): boolean {
    const host = this.request.headers.host ?? '';
    const time = this.query.get('X-Amz-Date') ?? '';
    // The credential reads id/day/region/service/end. Parts that are absent come out undefined and
    // fail the comparisons below.
    const [, day, region, service, end] = this.scope;
    const lifetime = Number(this.query.get('X-Amz-Expires') ?? 0) * 1000;
    const signedAt = Date.parse(
      time.replace(/(\d{4})(\d\d)(\d\d)T(\d\d)(\d\d)(\d\d)Z/, '$1-$2-$3T$4:$5:$6Z'),
    );
    // An unreadable date or lifetime becomes NaN, which makes a comparison false, so the address
    // is refused. A lifetime of 60 seconds still counts as five minutes.
    const inTime =
      signedAt <= now + TIME_TOLERANCE && now <= signedAt + Math.max(lifetime, TIME_TOLERANCE);
    const rightPlace =
      this.url.pathname === '/mqtt' &&
      region === endpoint.split('.')[3] &&
      service === SERVICE &&
      end === 'aws4_request' &&
      time.startsWith(day) &&
      this.query.get('X-Amz-Algorithm') === 'AWS4-HMAC-SHA256' &&
      this.query.get('X-Amz-SignedHeaders') === 'host';
    if (!inTime || !rightPlace) return false;

    const canonical = ['GET', '/mqtt', this.canonicalQuery(), `host:${host}\n`, 'host', hash('')];
    const text = [
      'AWS4-HMAC-SHA256',
      time,
      [day, region, service, end].join('/'),
      hash(canonical.join('\n')),
    ].join('\n');
    // Each digest is the key for the next part, so the order day, region, service, end must stay.
    const key = [day, region, service, end].reduce(hmac, Buffer.from(`AWS4${secretKey}`));
    const given = Buffer.from(this.query.get('X-Amz-Signature') ?? '', 'hex');
    const expected = hmac(key, text);
    // timingSafeEqual throws on buffers of unequal length, so the lengths are compared first.
    return given.length === expected.length && timingSafeEqual(given, expected);
  }

  private get scope(): string[] {
    return (this.query.get('X-Amz-Credential') ?? '').split('/');
  }

  /** The broker wants the session token added after the signing. */
  private canonicalQuery(): string {
    return [...this.query]
      .filter(([name]) => name !== 'X-Amz-Signature' && name !== 'X-Amz-Security-Token')
      .map((pair) => pair.map(encode).join('='))
      .sort()
      .join('&');
  }
}

function hmac(key: Buffer, text: string): Buffer {
  return createHmac('sha256', key).update(text).digest();
}

function hash(text: string): string {
  return createHash('sha256').update(text).digest('hex');
}

function encode(text: string): string {
  return encodeURIComponent(text).replace(
    /[!'()*]/g,
    (character) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`,
  );
}
