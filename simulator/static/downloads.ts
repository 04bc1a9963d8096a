/*
 * Answers straight on the response, with status 200 on both branches: a path that ends in .html
 * gets a short legal page, and any other gets bytes made in memory.
 */
import type { ServerResponse } from 'node:http';
import { makeImage } from '../../src/app/platform/simulated/firmware-maker.ts';

const IMAGE_SIZE = 300_000;

/** What the cloud's replies link to: legal texts to read, and packages and firmware to fetch. */
export function download(path: string, response: ServerResponse): void {
  if (path.endsWith('.html')) {
    const title = path.includes('policy')
      ? ['Privacy policy', '隐私政策']
      : ['Terms of use', '用户协议'];
    const chinese = path.endsWith('-zh.html');
    response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(
      `<!doctype html><html lang="${chinese ? 'zh' : 'en'}"><meta name="viewport" content="width=device-width">
<title>${title[Number(chinese)]}</title><h1>${title[Number(chinese)]}</h1>
<p>${chinese ? '演示环境，不收集任何数据。' : 'This is the demo home. It collects nothing.'}</p></html>`,
    );
    return;
  }
  // "/x-1.2.3-damaged.bin" gives version "1.2.3" and a truthy damaged. Without a match both stay
  // undefined, and the reply is 64 KiB that repeat the path.
  const [, version, damaged] = /-([\d.]+)(-damaged)?\.bin$/.exec(path) ?? [];
  const file = version ? makeImage(version, IMAGE_SIZE, !!damaged) : Buffer.alloc(64 * 1024, path);
  response
    .writeHead(200, { 'Content-Type': 'application/octet-stream', 'Content-Length': file.length })
    .end(file);
}
