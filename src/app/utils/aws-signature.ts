import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

export interface AwsCredentials {
  accessKeyId: string;
  secretAccessKey: string;
  sessionToken: string;
}

export interface SignOptions {
  service: string;
  region: string;
  credentials: AwsCredentials;
  /** Seconds that the address stays good. */
  expires?: number;
  /** The message broker wants the session token beside what is signed, all others within it. */
  tokenBeside?: boolean;
  now?: Date;
}

/** Signs the address of a WebSocket or GET request (AWS Signature Version 4, in the query). */
export function signUrl(address: string, options: SignOptions): string {
  const { service, region, credentials, expires, tokenBeside } = options;
  const url = new URL(address);
  const time = (options.now ?? new Date()).toISOString().replace(/[-:]|\.\d+/g, '');
  const scope = `${time.slice(0, 8)}/${region}/${service}/aws4_request`;
  const token: [string, string] = ['X-Amz-Security-Token', credentials.sessionToken];

  const fields: [string, string][] = [
    ...url.searchParams,
    ['X-Amz-Algorithm', 'AWS4-HMAC-SHA256'],
    ['X-Amz-Credential', `${credentials.accessKeyId}/${scope}`],
    ['X-Amz-Date', time],
    ['X-Amz-SignedHeaders', 'host'],
  ];
  if (expires) fields.push(['X-Amz-Expires', String(expires)]);
  if (!tokenBeside) fields.push(token);

  const query = fields.map(encodeField).sort().join('&');
  const path = url.pathname.split('/').map(encode).join('/');
  const request = ['GET', path, query, `host:${url.host}`, '', 'host', hash('')].join('\n');
  const toSign = ['AWS4-HMAC-SHA256', time, scope, hash(request)].join('\n');
  const key = scope
    .split('/')
    .reduce(sign, utf8ToBytes(`AWS4${credentials.secretAccessKey}`));

  const signature = `&X-Amz-Signature=${bytesToHex(sign(key, toSign))}`;
  return `${url.origin}${url.pathname}?${query}${signature}${tokenBeside ? `&${encodeField(token)}` : ''}`;
}

const hash = (text: string): string => bytesToHex(sha256(utf8ToBytes(text)));

const sign = (key: Uint8Array, text: string): Uint8Array => hmac(sha256, key, utf8ToBytes(text));

const encodeField = ([key, value]: [string, string]): string => `${encode(key)}=${encode(value)}`;

/** Stricter than the browser's own: these characters count as reserved, too. */
const encode = (text: string): string =>
  encodeURIComponent(text).replace(
    /[!'()*]/g,
    (character) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`,
  );
