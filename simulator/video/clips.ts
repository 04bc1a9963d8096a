import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { build } from '../../src/environments/build.ts';
import type { Accounts } from '../cloud/accounts.ts';

/** Where to find what a video lock has recorded. */
export const CLIP = '/clips/porch.m3u8';

const SIGNED = '?X-Amz-Algorithm=AWS4-HMAC-SHA256&X-Amz-Signature=5e1f';

/** The cloud keeps the playlist and the first segment itself, and the rest in its storage. */
const PLAYLIST = `#EXTM3U
#EXT-X-VERSION:7
#EXT-X-TARGETDURATION:2
#EXT-X-PLAYLIST-TYPE:VOD
#EXT-X-MAP:URI="init.mp4${SIGNED}"
#EXTINF:2,
1.m4s
#EXTINF:2,
2.m4s${SIGNED}
#EXTINF:2,
3.m4s${SIGNED}
#EXT-X-ENDLIST
`;

export async function clip(
  request: IncomingMessage,
  response: ServerResponse,
  accounts: Accounts,
): Promise<void> {
  const { pathname, search } = new URL(request.url ?? '', 'http://cloud');
  const segment = /^\/clips\/(init\.mp4|[123]\.m4s)$/.exec(pathname)?.[1];
  if (search === SIGNED ? request.headers.authorization : !isSignedIn(request, accounts)) {
    // The storage also refuses who brings a login along with a signature.
    response.writeHead(403).end();
  } else if (segment) {
    response.writeHead(200, { 'Content-Type': 'video/mp4' });
    response.end(await readFile(new URL(`clip/${segment}`, import.meta.url)));
  } else if (pathname === CLIP) {
    response.writeHead(200, { 'Content-Type': 'application/vnd.apple.mpegurl' }).end(PLAYLIST);
  } else {
    response.writeHead(404).end();
  }
}

function isSignedIn({ headers }: IncomingMessage, accounts: Accounts): boolean {
  try {
    return (
      headers['x-api-key'] === build.xApiKey &&
      !!accounts.session(headers.authorization?.split(' ')[1] ?? '')
    );
  } catch {
    return false;
  }
}
