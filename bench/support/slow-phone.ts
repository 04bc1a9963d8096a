import type { Page } from '@playwright/test';
import type { App, Setting } from '../../e2e/support/journey.ts';

/** A phone of some years ago, against the machine that measures. */
const SLOWER = 4;
export const FRAME_MS = 1000 / 60;

export async function slowDown(page: Page): Promise<void> {
  const tools = await page.context().newCDPSession(page);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
}

/** The published app writes no such log, and a browser that is being watched takes long over it. */
export const silence = () => void Object.assign(console, { log: () => undefined });

/** The home page, with the home stored on the phone. */
export async function openLargeHome(open: (setting: Setting) => Promise<App>, devices: number) {
  const app = await open({ phone: 'android', home: 'large', devices });
  const { page } = app;
  await page.addInitScript(silence);
  await page.evaluate(silence);
  await page.locator('equip-card').first().waitFor();
  await page.waitForFunction(() =>
    Object.keys(localStorage).some((key) => key.endsWith('_shadow')),
  );
  return app;
}

/** Has the other pages loaded now, not one in each idle moment of the next minute, and waits until they are. */
export async function atRest(page: Page): Promise<void> {
  const hurried = await page.evaluateHandle(() => {
    const patient = globalThis.requestIdleCallback;
    globalThis.requestIdleCallback = (run) =>
      setTimeout(run, 0, { didTimeout: false, timeRemaining: () => 50 }) as unknown as number;
    return () => void (globalThis.requestIdleCallback = patient);
  });
  const { work } = await meterOf(page);
  let before: number;
  do {
    before = await work();
    await page.waitForTimeout(3000);
  } while ((await work()) - before > 10);
  await hurried.evaluate((end) => end());
}

/** How long each frame stayed on the screen meanwhile, in ms. A late one stays for two beats or more. */
export async function framesDuring(page: Page, work: () => Promise<unknown>): Promise<number[]> {
  const watch = await page.evaluateHandle(() => {
    const watch = { times: [] as number[], isOver: false };
    const note = (time: number) => {
      watch.times.push(time);
      if (!watch.isOver) requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
    return watch;
  });
  await work();
  const { times } = await watch.evaluate((it) => Object.assign(it, { isOver: true }));
  return times.slice(1).map((time, before) => time - times[before]!);
}

/** Reads what the page has computed so far, in ms, and what its scripts hold, in MB. */
export async function meterOf(page: Page) {
  const tools = await page.context().newCDPSession(page);
  // Not what the rest of the machine is doing.
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const read = async (name: string) => {
    const { metrics } = await tools.send('Performance.getMetrics');
    return metrics.find((metric) => metric.name === name)!.value;
  };
  return {
    work: async () => 1000 * (await read('TaskDuration')),
    memory: async () => {
      await tools.send('HeapProfiler.collectGarbage');
      return (await read('JSHeapUsedSize')) / 1e6;
    },
  };
}
