/*
 * Starts the simulator on a temporary folder that stands for a built app and asks it for files
 * over HTTP. The tests check status and content type by path, the licences in the notices, and
 * compression. They share one server and folder, made before the first test and removed after the
 * last.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { build } from '../../src/environments/build.ts';
import { startSimulator, type Simulator } from '../simulator.ts';

describe('the files of the app', () => {
  let simulator: Simulator;
  let folder: string;
  beforeAll(async () => {
    folder = await mkdtemp(join(tmpdir(), 'app-'));
    await writeFile(join(folder, 'index.html'), '<app-root></app-root>');
    // Seven characters, 1000 times: the 7000 that the compression test expects.
    await writeFile(join(folder, 'main.js'), 'start()'.repeat(1000));
    simulator = await startSimulator({ staticRoot: folder });
  });
  afterAll(async () => {
    await simulator.close();
    await rm(folder, { recursive: true });
  });

  // ".5" is no known file type, so that path opens index.html, while the missing .js gives 404.
  it.each([
    ['/', 200, 'text/html'],
    ['/myHome/dashboard;id=1.5', 200, 'text/html'],
    ['/main.js', 200, 'text/javascript'],
    ['/gone.js', 404, 'text/plain'],
    ['/%2e%2e/%2e%2e/etc/passwd', 200, 'text/html'],
    ['/cities_en.json', 200, 'application/json'],
  ])('%s', async (path, status, type) => {
    const response = await fetch(simulator.address + path);
    expect(response.status).toBe(status);
    expect(response.headers.get('Content-Type')).toContain(type);
  });

  it.each(Object.values(build.notices))('has the notice %s, with licences', async (file) => {
    const response = await fetch(`${simulator.address}/${build.noticesFolder}/${file}`);
    const page = await response.text();
    expect(page).toMatch(/open-source software[^]*开源软件[^]*<dd>MIT<br>Copyright/);
    // No licence may be missing, and no author's address may stand unescaped as a tag.
    expect(page).not.toMatch(/<dd><br>|<(?:\w+@|https?:)/);
  });

  it('compresses scripts', async () => {
    const headers = { 'Accept-Encoding': 'br' };
    const response = await fetch(`${simulator.address}/main.js`, { headers });
    expect(response.headers.get('Content-Encoding')).toBe('br');
    // fetch has unpacked the body by now.
    expect(await response.text()).toHaveLength(7000);
  });
});
