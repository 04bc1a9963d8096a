/*
 * A script to be run by itself: it serves the testing build from the simulator, connects a page to
 * it, and times 500 clicks until their commands reach the socket. It prints the median and the 99
 * % mark, and tells by its exit code whether the median kept the limit.
 */
import { chromium } from 'playwright-core';
import { startSimulator } from '../simulator/simulator.ts';
import { installedBrowser } from '../tools/browser.mjs';

// From the tap on a switch to its command on the socket, through the cloud, in the testing build.
const LIMIT_MS = 5;
const TAPS = 500;

const simulator = await startSimulator({ staticRoot: 'dist/testing/browser' });
const browser = await chromium.launch({ executablePath: installedBrowser() });
try {
  const page = await browser.newPage({ baseURL: simulator.address });
  await page.goto('/playground/road');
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

  // For 500 times these are the indexes 250 and 495 of the sorted list.
  const [median, slow] = [0.5, 0.99].map((part) => times[Math.floor(part * times.length)]);
  console.log(
    `tap to socket: median ${median.toFixed(2)} ms, 99 % within ${slow.toFixed(2)} ms (limit ${LIMIT_MS} ms)`,
  );
  // Setting the code, instead of calling process.exit, lets the finally block still close the
  // browser and the simulator.
  process.exitCode = median < LIMIT_MS ? 0 : 1;
} finally {
  await browser.close();
  await simulator.close();
}
