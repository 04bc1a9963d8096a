import { readdir, readFile } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { join } from 'node:path';

interface Package {
  version: string;
  license?: string;
  dependencies: Record<string, string>;
}

interface Notice {
  name: [english: string, chinese: string];
  /** What it is built with; the app's own list when missing. */
  packages?: readonly string[];
}

const GATEWAY = ['node-forge', 'ws'];

/** By the start of their file's name. Cloud and gateways name what they are made of here. */
const NOTICES: Partial<Record<string, Notice>> = {
  app: { name: ['Corvant app', 'Corvant 应用'] },
  cloud: {
    name: ['Corvant Cloud', 'Corvant云'],
    packages: ['aedes', 'china-area-data', 'pinyin-pro', 'werift', 'ws'],
  },
  'smart-socket': { name: ['Smart Socket', '插座网关'], packages: ['aedes'] },
  'touch-panel': { name: ['Touch Panel Gateway', '智能触摸屏'], packages: GATEWAY },
  'switch-gateway': { name: ['Switch Gateway', '开关网关'], packages: GATEWAY },
};

const STYLE = `body { max-width: 640px; margin: 0 auto; padding: 8px 20px 32px; font: 16px/1.45 system-ui, sans-serif; color: #1b2124; background: #f4f2ee }
h1 { font-size: 24px } small, dd { color: #566066 } dt { padding-top: 10px; border-top: 1px solid #e5e1d9; font-weight: 600 } dl { overflow-wrap: anywhere } dd { margin: 0 0 10px }`;

const ROOT = join(import.meta.dirname, '../..');

const read = async (folder: string): Promise<Package> =>
  JSON.parse(await readFile(join(folder, 'package.json'), 'utf8'));

/** What the app is built with, beside the folders of this project. */
async function ownList(): Promise<string[]> {
  const { dependencies } = await read(ROOT);
  return Object.keys(dependencies).filter((name) => !dependencies[name].startsWith('file:'));
}

/** The line of a package's licence that names whose it is, where it has one. */
async function copyright(folder: string): Promise<string> {
  const file = (await readdir(folder)).find((name) => /^licen[cs]e/i.test(name));
  const licence = file ? await readFile(join(folder, file), 'utf8') : '';
  const [line = ''] = /^ *Copyright (\(c\) )?\d{4}.*/im.exec(licence) ?? [];
  return line.trim().replaceAll('&', '&amp;').replaceAll('<', '&lt;');
}

/** An open-source notice, such as "/notices/app-4.0.4.html": one page in both languages. */
export async function notice(path: string, response: ServerResponse): Promise<void> {
  const [, key, version] = /^\/notices\/([a-z-]+)-([\d.]+)\.html$/.exec(path) ?? [];
  const found = Object.hasOwn(NOTICES, key) && NOTICES[key];
  if (!found) return void response.writeHead(404).end('Not found\n');
  const [english, chinese] = found.name;
  const entries = (found.packages ?? (await ownList())).map(async (name) => {
    const folder = join(ROOT, 'node_modules', name);
    const { version, license = '' } = await read(folder);
    return `<dt>${name} ${version}</dt><dd>${license}<br>${await copyright(folder)}</dd>`;
  });
  const list = (await Promise.all(entries)).join('\n');
  response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(
    `<!doctype html><html lang="en"><meta name="viewport" content="width=device-width">
<title>${english}</title><style>${STYLE}</style>
<h1>Open-source notice<br><span lang="zh">开源软件声明</span></h1>
<small>${version} · 2025-02-21</small>
<p>The ${english} is built with the open-source software below. Each part belongs to its authors, and is used under the licence named, without warranty. Our thanks go to all of them.</p>
<p lang="zh">${chinese}使用了下列开源软件。各软件的版权归其作者所有，按所列许可证使用，不提供任何担保。谨向各位作者致谢。</p>
<dl>${list}</dl></html>`,
  );
}
