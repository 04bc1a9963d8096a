import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { installedBrowser } from './browser.mjs';

// Runs before anything is installed, so it may import nothing but Node's own modules.

const [major, minor] = process.versions.node.split('.').map(Number);
const isFit = major >= 24 || (major === 22 && minor >= 13) || (major === 20 && minor >= 19);
if (!isFit) {
  stop(
    `This is Node.js ${process.versions.node}. Install version 24 or newer; 22.13 and 20.19 do, too.`,
  );
}

/** @param {string} reason @returns {never} */
export function stop(reason) {
  console.error(`\n${reason}`);
  process.exit(1);
}

/** Installs the packages that package-lock.json names, unless they are there. */
export function installPackages() {
  if (packagesAreThere()) return;
  console.log('Installing the packages …');
  try {
    run('npm', ['ci', '--no-progress', '--loglevel=error']);
  } catch {
    stop('npm could not install the packages; it says why above.');
  }
}

function packagesAreThere() {
  const locks = ['package-lock.json', 'node_modules/.package-lock.json'];
  if (!locks.every((lock) => existsSync(lock))) return false;
  const [wanted, there] = locks.map((lock) => JSON.parse(readFileSync(lock, 'utf8')).packages);
  return Object.entries(wanted).every(
    ([path, { version, optional }]) =>
      !path || there[path]?.version === version || (optional && !there[path]),
  );
}

/** Sees to a Chromium for the journeys: the machine's own, Playwright's, or Debian's. */
export async function installBrowser() {
  const { chromium } = await import('@playwright/test');
  if (installedBrowser() || existsSync(chromium.executablePath())) return;
  console.log('Installing a browser …');
  const asRoot = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  try {
    run('npx', ['playwright', 'install', 'chromium'], 'pipe');
    if (asRoot) run('npx', ['playwright', 'install-deps', 'chromium'], 'pipe');
  } catch (error) {
    const reason = reasonOf(error);
    if (!asRoot) {
      stop(
        `No browser could be downloaded: ${reason}\nInstall Chromium, and have it on the PATH; or mend the cause, and run this again.`,
      );
    }
    try {
      run('apt-get', ['update', '-qq']);
      run('apt-get', ['install', '-qq', '--no-install-recommends', 'chromium-headless-shell']);
    } catch {
      stop(
        `No browser could be installed. Playwright's download failed: ${reason}\nApt says above why it failed. Install Chromium, and have it on the PATH.`,
      );
    }
  }
}

/** The first line in which a command told of an error. @param {unknown} error */
function reasonOf(error) {
  const lines = String(Reflect.get(Object(error), 'stderr') || error).split('\n');
  return (lines.find((line) => /error/i.test(line)) ?? lines[0]).trim();
}

/** @param {string} command @param {string[]} args @param {'inherit' | 'pipe'} complaints */
function run(command, args, complaints = 'inherit') {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  const shell = process.platform === 'win32';
  execFileSync(command, args, { stdio: ['ignore', 'ignore', complaints], env, shell });
}
