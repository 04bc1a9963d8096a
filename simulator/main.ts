import { parseArgs } from 'node:util';
import { startSimulator } from './simulator.ts';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '8100' },
    static: { type: 'string' },
  },
});

try {
  const simulator = await startSimulator({ port: Number(values.port), staticRoot: values.static });
  simulator.world.startDailyLife();
  console.log(`ready ${simulator.address}`);
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
  console.error(`Port ${values.port} is in use. Stop what runs there, or choose another: --port N`);
  process.exit(1);
}
