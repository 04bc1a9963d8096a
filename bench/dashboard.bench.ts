import { type App, expect } from '../e2e/support/journey.ts';
import { bench } from './support/bench.ts';

const TAPS = 200;
const REPORTS_PER_SECOND = 50;

bench('from the tap on a card to its command on the socket', async ({ open, figure }) => {
  const { page } = await open({ phone: 'android', home: 'demo' });
  const times = await page
    .getByRole('switch', { name: 'Ceiling light' })
    .evaluate(async (button: HTMLElement, taps) => {
      const times: number[] = [];
      const send = WebSocket.prototype.send;
      for (let tap = 0; tap < taps; tap++) {
        await new Promise((resolve) => setTimeout(resolve, 10));
        const start = performance.now();
        await new Promise<void>((sent) => {
          WebSocket.prototype.send = function (data) {
            // Keeping the connection alive takes two bytes.
            if ((data as ArrayBuffer).byteLength > 100)
              sent(void times.push(performance.now() - start));
            send.call(this, data);
          };
          button.click();
        });
      }
      return times.sort((a, b) => a - b);
    }, TAPS);

  const median = times[TAPS / 2]!;
  figure('median', median, 'ms');
  figure('99 % within', times[Math.floor(0.99 * TAPS)]!, 'ms');
  expect(median, 'a tap is felt at once').toBeLessThan(5);
});

bench('scrolling a home of 500 devices that report', async ({ open, browser, figure }) => {
  const app = await open({ phone: 'android', home: 'large' });
  const { page } = app;
  await page.getByRole('button', { name: 'All Devices' }).click();
  await page.locator('equip-card').nth(700).waitFor({ state: 'attached' });
  const finger = await page.context().newCDPSession(page);
  const stopReports = await startReports(app);

  await browser.startTracing(page, { categories: ['toplevel'] });
  for (const yDistance of [-6000, 6000, -12_000, 12_000]) {
    const gestureSourceType = 'touch';
    const way = { x: 195, y: 600, yDistance, speed: 4000, gestureSourceType } as const;
    await finger.send('Input.synthesizeScrollGesture', way);
  }
  const work = pageWork((await browser.stopTracing()).toString());
  stopReports();

  const longest = Math.max(...work);
  figure('longest work of the page between two frames', longest, 'ms');
  expect(work.length).toBeGreaterThan(REPORTS_PER_SECOND);
  expect(longest, 'no frame waits').toBeLessThan(50);
});

/** Switches are pressed all over the house, one after another. */
async function startReports({ cloud, guest }: App): Promise<() => void> {
  const home = `homes/${guest.homeId}`;
  const { things } = await cloud.control('GET', home);
  const ids = Object.values(things as Record<string, { devices?: object }>)
    .flatMap(({ devices }) => Object.entries(devices ?? {}))
    .filter(([, { type }]) => type.startsWith('Switch'))
    .map(([id]) => id);
  let count = 0;
  const reporting = setInterval(() => {
    const status = { 1: 1 - (Math.floor(count / ids.length) % 2) };
    void cloud.control('PUT', `${home}/devices/${ids[count++ % ids.length]}`, {
      payload: { status },
    });
  }, 1000 / REPORTS_PER_SECOND);
  return () => clearInterval(reporting);
}

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** In microseconds of the processor, so that a busy machine measures the same. */
  tdur?: number;
  args: { name?: string };
}

/** How long each task of the busiest page took, in ms. */
function pageWork(trace: string): number[] {
  const { traceEvents } = JSON.parse(trace) as { traceEvents: TraceEvent[] };
  const pages = traceEvents
    .filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain')
    .map(({ pid, tid }) =>
      traceEvents
        .filter((event) => event.pid === pid && event.tid === tid && event.tdur)
        .map(({ tdur }) => tdur! / 1000),
    );
  return pages.sort((a, b) => b.length - a.length)[0] ?? [];
}
