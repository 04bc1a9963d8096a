import { type App, expect } from '../e2e/support/journey.ts';
import { bench } from './support/bench.ts';

const SECONDS = 10;
const PER_SECOND = 200;

interface Switch {
  type?: string;
}

/** Presses the switches of the home at the wall, one after the other, and tells which was the last. */
async function pressSwitches({ cloud, guest }: App, ids: string[]): Promise<string> {
  const start = Date.now();
  let id = '';
  for (let count = 0; count < SECONDS * PER_SECOND; count++) {
    while (((Date.now() - start) * PER_SECOND) / 1000 < count) {
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
    const status = { 1: 1 - (Math.floor(count / ids.length) % 2) };
    id = ids[count % ids.length]!;
    void cloud.control('POST', `homes/${guest.homeId}/devices/${id}/operate`, { status });
  }
  return id;
}

/** What the page has computed, in seconds, and what it holds, in kB. */
async function effortOf({ page }: App) {
  const tools = await page.context().newCDPSession(page);
  // Not what the rest of the machine is doing.
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    await tools.send('HeapProfiler.collectGarbage');
    const { metrics } = await tools.send('Performance.getMetrics');
    const read = (name: string) => metrics.find((metric) => metric.name === name)!.value;
    return { busy: read('TaskDuration'), held: read('JSHeapUsedSize') / 1000 };
  };
}

bench('following a home', async ({ open, figure }) => {
  const costs: number[] = [];
  for (const devices of [100, 2000]) {
    const app = await open({ home: 'large', devices, path: '/playground/live-home' });
    const { page, cloud, guest } = app;
    await page.getByText(`${devices + 1} devices`).waitFor();
    // The published app writes no such log, and a browser that is being watched takes long over it.
    await page.evaluate(() => Object.assign(console, { log: () => undefined }));

    await page.getByRole('button', { name: 'measure' }).click();
    const cost = parseFloat((await page.getByText('ms for 1000 reports').textContent())!);
    costs.push(cost);
    figure(`${devices} devices: 1000 reports`, cost, 'ms');

    const { things } = await cloud.control('GET', `homes/${guest.homeId}`);
    const [{ devices: held }] = Object.values<{ devices: Record<string, Switch> }>(things);
    const switches = Object.keys(held).filter((id) => held[id]!.type === 'Switch_1gang');
    const read = await effortOf(app);
    const before = await read();
    const last = await pressSwitches(app, switches);
    await page.getByText(`${last} {"1":`).waitFor();
    const after = await read();

    const busy = (after.busy - before.busy) / SECONDS;
    figure(`${devices} devices: a second with ${PER_SECOND} reports`, busy * 1000, 'ms');
    figure(`${devices} devices: left in memory`, after.held - before.held, 'kB');
    expect(busy, 'following takes little of one core').toBeLessThan(0.2);
    expect(after.held - before.held, 'nothing piles up').toBeLessThan(2000);
    await page.close();
  }
  expect(costs[1]! / costs[0]!, 'a large home costs hardly more').toBeLessThan(2);
});
