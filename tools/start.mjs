/*
 * Starts the simulator and then Angular's development server, which sends it what the app doesn't
 * serve itself. The simulator must come first, because the address it prints is handed to the
 * server's proxy in SIMULATOR. Both run as children of this script, and if either ends, the other
 * is stopped as well.
 */
import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { parseArgs } from 'node:util';
import { installPackages, stop } from './install.mjs';

const port = portAsked();
const address = `http://localhost:${port}`;
/**
 * Suggests 4300 for 4200. From 60000 on it falls back to 4300, so that the number stays within the
 * valid ports.
 */
const PORT_IN_USE =
  `Port ${port} is in use, perhaps by another npm start. End that, or take another port:\n` +
  `npm start -- --port ${port < 60_000 ? port + 100 : 4300}`;

// Comes before the packages, so that a taken port is told before a long installation.
await portIsFree();
installPackages();

/** @type {import('node:child_process').ChildProcess[]} */
const children = [];
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => end(0));

console.log('Starting …');
/**
 * Port 0 lets the system pick a free one, which the "ready" line then tells.
 */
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
  const options = ['--port', String(port), '--proxy-config', 'tools/proxy.conf.mjs'];
  const app = run(['node_modules/@angular/cli/bin/ng.js', 'serve', ...options], {
    SIMULATOR: simulator,
  });
  // The server's output is held back until it names its address; after the welcome it is passed
  // on.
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
  Login      "Username password login": demo, corvant1
  On a phone ${address}/?phone=android or ?phone=ios
  Simulator  ${address}/simulator/… (simulator/README.md)

  Ctrl-C ends it.
`);
}

/** @param {string[]} args @param {NodeJS.ProcessEnv} env */
function run(args, env = {}) {
  const child = spawn(process.execPath, args, {
    stdio: ['ignore', 'pipe', 'pipe'],
    env: { ...process.env, ...env },
  });
  child.stderr.on('data', (data) => {
    if (ending) return;
    // Two starts at once both found it free, and the other one was quicker.
    if (!String(data).includes(`Port ${port} is already in use`)) process.stderr.write(data);
    else stopAll(PORT_IN_USE);
  });
  // Children that end() kills come here, too, but by then `ending` is true, so neither a message
  // nor a new code follows. A child ended by a signal has a null code, which becomes 1.
  child.on('exit', (code) => {
    stopAll(`This ended by itself: node ${args.join(' ')}`, code ?? 1);
  });
  children.push(child);
  return child;
}

/** @param {string} reason */
function stopAll(reason, code = 1) {
  if (!ending) console.error(`\n${reason}`);
  end(code);
}

/**
 * The handlers above may use this although it is declared later, since they run only after the
 * module's code has gone through.
 */
let ending = false;

/** @param {number} code */
function end(code) {
  if (ending) return;
  ending = true;
  for (const child of children) child.kill();
  // Sets the code without exiting, so Node.js stays until the children are gone.
  process.exitCode = code;
}

function portAsked() {
  try {
    const { values } = parseArgs({ options: { port: { type: 'string', default: '4200' } } });
    const number = Number(values.port);
    // An empty value becomes 0 and a word NaN; both fall through to the message, as does an
    // unknown option, for which parseArgs throws.
    if (Number.isInteger(number) && number > 0 && number < 65_536) return number;
  } catch {
    // Told below.
  }
  return stop('The one option is the port, from 1 to 65535: npm start -- --port 4300');
}

/** @returns {Promise<void>} */
function portIsFree() {
  return new Promise((resolve) => {
    const server = createServer();
    server.once('error', () => stop(PORT_IN_USE));
    // Resolves only once the trial server has closed, so that the port is free again for Angular.
    server.listen(port, 'localhost', () => server.close(() => resolve()));
  });
}
