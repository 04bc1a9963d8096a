/*
 * Finds the file behind a request path, picks its type and coding, and sends it from a cache in
 * memory. answer() asks find() for the file and its time of change, then read() for the body,
 * which pack() compresses when it isn't cached yet. The cache lives as long as the object and
 * holds one entry for each coding and path, replaced when the file changes.
 */
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, normalize } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.pdf': 'application/pdf',
};
const COMPRESSIBLE = /text|json|svg/;

interface Packed {
  changed: number;
  /**
   * A promise, so that requests arriving during the first read share its work.
   */
  body: Promise<Buffer>;
}

/** Serves a built app: a path without a file behind it is a page of the app, which index.html opens. */
export class StaticFiles {
  private readonly packed = new Map<string, Packed>();

  /** @param under the start of the paths that lead into the folder */
  constructor(
    private readonly root: string,
    private readonly under = '',
  ) {}

  async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // Decoding can bring back slashes and dots, as in "/a%2F..%2Fb", so the path is normalised
    // after it, here to "/b".
    const path = normalize(decodeURIComponent(new URL(request.url ?? '', 'http://app').pathname));
    // A missing asset must give 404, as a browser can't run index.html in place of a script.
    const isAsset = extname(path) in TYPES;
    const file =
      (await this.find(path.replace(this.under, ''))) ??
      (isAsset ? null : await this.find('/index.html'));
    if (!file) {
      response.writeHead(404, { 'Content-Type': 'text/plain' }).end('Not found\n');
      return;
    }
    const type = TYPES[extname(file.path)] ?? 'application/octet-stream';
    const coding = COMPRESSIBLE.test(type) ? accepted(request) : undefined;
    // A name such as main-AB12CD34.js may be kept for 365 days, so its eight characters have to
    // change with the content. Any other file is checked with the server before it is used again.
    response.writeHead(200, {
      'Content-Type': type,
      'Cache-Control': /-[A-Z0-9]{8}\.\w+$/.test(file.path) ? 'max-age=31536000' : 'no-cache',
      Vary: 'Accept-Encoding',
      ...(coding && { 'Content-Encoding': coding }),
    });
    response.end(await this.read(file.path, file.changed, coding));
  }

  private async find(path: string): Promise<{ path: string; changed: number } | null> {
    const file = join(this.root, path);
    // A folder, such as the root behind "/", also yields null, which leads to index.html.
    const found = await stat(file).catch(() => null);
    return found?.isFile() ? { path: file, changed: found.mtimeMs } : null;
  }

  private read(path: string, changed: number, coding: string | undefined): Promise<Buffer> {
    const key = `${coding} ${path}`;
    let packed = this.packed.get(key);
    // Also true when nothing is cached yet.
    if (packed?.changed !== changed) {
      packed = { changed, body: readFile(path).then((body) => pack(body, coding)) };
      this.packed.set(key, packed);
    }
    return packed.body;
  }
}

function accepted(request: IncomingMessage): 'br' | 'gzip' | undefined {
  // Without the header the text is "undefined", which names neither coding, and the body goes out
  // as it is.
  const codings = String(request.headers['accept-encoding']);
  return /\bbr\b/.test(codings) ? 'br' : /\bgzip\b/.test(codings) ? 'gzip' : undefined;
}

function pack(body: Buffer, coding: string | undefined): Buffer | Promise<Buffer> {
  const params = { [constants.BROTLI_PARAM_QUALITY]: 5 };
  if (coding === 'br') return promisify(brotliCompress)(body, { params });
  return coding === 'gzip' ? promisify(gzip)(body) : body;
}
