/*
 * Starts the simulator from the command line and prints its address once it listens. A port that
 * is taken or a wrong option ends in a short hint and exit code 1; other errors are thrown on.
 */
import { parseArgs } from 'node:util';
import { startSimulator } from './simulator.ts';

const USAGE =
  'Usage: npx tsx simulator/main.ts [--port N] [--static FOLDER], with a port from 0 to 65535';

try {
  const { port, staticRoot } = options();
  const simulator = await startSimulator({ port, staticRoot });
  simulator.world.startDailyLife();
  // Everybody's homes are in memory only: one command that fails must not end them.
  process.on('uncaughtException', (error) => console.error(error));
  console.log(`ready ${simulator.address}`);
} catch (error) {
  const { code, message } = error as NodeJS.ErrnoException;
  if (code === 'EADDRINUSE') {
    console.error(`${message}: stop what runs there, or choose another port: --port N`);
  } else if (code?.startsWith('ERR_PARSE_ARGS') || code === 'ERR_SOCKET_BAD_PORT') {
    console.error(USAGE);
  } else throw error;
  process.exit(1);
}

function options() {
  const { values } = parseArgs({
    options: { port: { type: 'string', default: '4200' }, static: { type: 'string' } },
  });
  // Not checked here: "abc" becomes NaN, which listen() refuses with ERR_SOCKET_BAD_PORT, and that
  // prints the usage.
  return { port: Number(values.port), staticRoot: values.static };
}
