import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { parseArgs } from 'node:util';
import { installPackages, stop } from './install.mjs';

const { values } = parseArgs({ options: { port: { type: 'string', default: '4200' } } });
const address = `http://localhost:${values.port}`;

await portIsFree(Number(values.port));
installPackages();

/** @type {import('node:child_process').ChildProcess[]} */
const children = [];
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => end(0));

console.log('Starting …');
const simulator = run(['--import', 'tsx', 'simulator/main.ts', '--port', '0']);
simulator.stdout?.on('data', onSimulator);

/** Its first line tells the address, and the rest is for the developer. @param {Buffer} data */
function onSimulator(data) {
  const ready = /ready (http\S+)\n?/.exec(String(data));
  if (ready) serve(ready[1]);
  else process.stdout.write(data);
}

/** @param {string} simulator */
function serve(simulator) {
  const options = ['--port', values.port, '--proxy-config', 'tools/proxy.conf.mjs'];
  const app = run(['node_modules/@angular/cli/bin/ng.js', 'serve', ...options], {
    SIMULATOR: simulator,
  });
  let running = false;
  app.stdout?.on('data', (data) => {
    if (running) process.stdout.write(data);
    else if (String(data).includes(address)) {
      running = true;
      welcome();
    }
  });
}

function welcome() {
  console.log(`
  Corvant    ${address}
  Login      demo, password corvant1
  On a phone ${address}/?phone=android or ?phone=ios

  Ctrl-C ends it.
`);
}

/** @param {string[]} args @param {NodeJS.ProcessEnv} env */
function run(args, env = {}) {
  const child = spawn(process.execPath, args, {
    stdio: ['ignore', 'pipe', 'inherit'],
    env: { ...process.env, ...env },
  });
  child.on('exit', (code) => {
    if (!ending) console.error(`\nThis ended by itself: node ${args.join(' ')}`);
    end(code ?? 1);
  });
  children.push(child);
  return child;
}

let ending = false;

/** @param {number} code */
function end(code) {
  if (ending) return;
  ending = true;
  for (const child of children) child.kill();
  process.exitCode = code;
}

/** @param {number} port @returns {Promise<void>} */
function portIsFree(port) {
  return new Promise((resolve) => {
    const server = createServer();
    server.once('error', () =>
      stop(
        `Port ${port} is in use, perhaps by another npm start. End that, or take another port:\n` +
          `npm start -- --port ${port + 100}`,
      ),
    );
    server.listen(port, 'localhost', () => server.close(() => resolve()));
  });
}
