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
  now?: Date;
}

export interface SignUrlOptions extends SignOptions {
  /** Seconds that the address stays good. */
  expires?: number;
  /** The message broker wants the session token beside what is signed, all others within it. */
  tokenBeside?: boolean;
}

/** Signs the address of a WebSocket or GET request (AWS Signature Version 4, in the query). */
export function signUrl(address: string, options: SignUrlOptions): string {
  const { credentials, expires, tokenBeside } = options;
  const url = new URL(address);
  const { time, scope, sign } = signer(options);
  const token: [string, string] = ['X-Amz-Security-Token', credentials.sessionToken];

  const fields: [string, string][] = [
    ...url.searchParams,
    ['X-Amz-Algorithm', ALGORITHM],
    ['X-Amz-Credential', `${credentials.accessKeyId}/${scope}`],
    ['X-Amz-Date', time],
    ['X-Amz-SignedHeaders', 'host'],
  ];
  if (expires) fields.push(['X-Amz-Expires', String(expires)]);
  if (!tokenBeside) fields.push(token);

  const query = fields.map(encodeField).sort().join('&');
  const signature = sign(['GET', pathOf(url), query, `host:${url.host}`, '', 'host', hash('')]);
  const signed = `${url.origin}${url.pathname}?${query}&X-Amz-Signature=${signature}`;
  return tokenBeside ? `${signed}&${encodeField(token)}` : signed;
}

/** The headers of a POST request with this JSON text, signed (AWS Signature Version 4). */
export function signPost(
  address: string,
  body: string,
  options: SignOptions,
): Record<string, string> {
  const { credentials } = options;
  const url = new URL(address);
  const { time, scope, sign } = signer(options);
  const headers = {
    'content-type': 'application/json',
    'x-amz-date': time,
    'x-amz-security-token': credentials.sessionToken,
  };
  // The browser itself sends the host, and lets nobody else do it.
  const signed = Object.entries({ ...headers, host: url.host }).sort(([a], [b]) =>
    a < b ? -1 : 1,
  );
  const names = signed.map(([name]) => name).join(';');
  const lines = signed.map(([name, value]) => `${name}:${value}`);
  const signature = sign(['POST', pathOf(url), '', ...lines, '', names, hash(body)]);
  return {
    ...headers,
    authorization: `${ALGORITHM} Credential=${credentials.accessKeyId}/${scope}, SignedHeaders=${names}, Signature=${signature}`,
  };
}

const ALGORITHM = 'AWS4-HMAC-SHA256';

function signer({ service, region, credentials, now = new Date() }: SignOptions) {
  const time = now.toISOString().replace(/[-:]|\.\d+/g, '');
  const scope = `${time.slice(0, 8)}/${region}/${service}/aws4_request`;
  const key = scope.split('/').reduce(mac, utf8ToBytes(`AWS4${credentials.secretAccessKey}`));
  const sign = (request: string[]) =>
    bytesToHex(mac(key, [ALGORITHM, time, scope, hash(request.join('\n'))].join('\n')));
  return { time, scope, sign };
}

const pathOf = (url: URL): string => url.pathname.split('/').map(encode).join('/');

const hash = (text: string): string => bytesToHex(sha256(utf8ToBytes(text)));

const mac = (key: Uint8Array, text: string): Uint8Array => hmac(sha256, key, utf8ToBytes(text));

const encodeField = ([key, value]: [string, string]): string => `${encode(key)}=${encode(value)}`;

/** Stricter than the browser's own: these characters count as reserved, too. */
const encode = (text: string): string =>
  encodeURIComponent(text).replace(
    /[!'()*]/g,
    (character) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`,
  );
