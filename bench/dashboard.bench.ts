import { type App, expect } from '../e2e/support/journey.ts';
import { bench } from './support/bench.ts';
import { pageWork } from './support/page-work.ts';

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
  const stopReports = await startReports(app);
  await expect(page.getByRole('switch', { checked: true })).not.toHaveCount(0);

  await browser.startTracing(page, { categories: ['toplevel'] });
  for (let fling = 0; fling < 30; fling++) {
    await app.swipe(195, fling < 15 ? 780 : 320, { y: fling < 15 ? -450 : 450 });
  }
  const work = pageWork((await browser.stopTracing()).toString());
  stopReports();

  const longest = Math.max(...work);
  figure('longest work between two frames', longest, 'ms');
  figure(
    'all work',
    work.reduce((sum, time) => sum + time),
    'ms',
  );
  expect(work.length).toBeGreaterThan(100);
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
