import { expect } from '../e2e/support/journey.ts';
import { bench } from './support/bench.ts';

const TAPS = 500;

bench('from the tap on a switch to its command on the socket', async ({ open, figure }) => {
  const { page } = await open({ path: '/playground/road' });
  await page.getByRole('button', { name: 'connect' }).click();
  await page.getByText('mqtt connected').waitFor();

  const times = await page.evaluate(async (taps) => {
    const button = [...document.querySelectorAll('button')].find(
      (it) => it.innerText === 'switch',
    )!;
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
