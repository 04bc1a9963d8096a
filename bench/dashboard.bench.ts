/*
 * Measures how the home page keeps up with taps and device reports. One bench clicks a lamp inside
 * the page and times the way to the socket. The other opens a home of 200 devices, presses its
 * switches through the cloud, and reads work, frames and memory from the page. Its order matters:
 * the cost per report is taken before slowDown, which stays in force for the frames that follow,
 * and memory comes last, once the code for reports has run.
 */
import type { Page } from '@playwright/test';
import { type App, expect } from '../e2e/support/journey.ts';
import { bench } from './support/bench.ts';
import {
  FRAME_MS,
  atRest,
  framesDuring,
  meterOf,
  openLargeHome,
  slowDown,
} from './support/slow-phone.ts';

const TAPS = 200;
const REPORTS = 40;
const REPORTS_PER_SECOND = 50;

bench(
  'from the tap on a card to its command on the socket, at full speed',
  async ({ open, figure }) => {
    const { page } = await open({ phone: 'android', home: 'demo' });
    const times = await page
      .getByRole('switch', { name: 'Ceiling light' })
      .evaluate(async (button: HTMLElement, taps) => {
        const times: number[] = [];
        // Kept once, before the first tap replaces it. Each tap puts in a new wrapper that calls
        // this one, so the wrappers don't nest and the times don't grow with the number of taps.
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

    // The times come back sorted. With one for each of 200 taps, the median is at index 100 and
    // the 99 % mark at 198, the second slowest.
    const median = times[TAPS / 2]!;
    figure('median', median, 'ms');
    figure('99 % within', times[Math.floor(0.99 * TAPS)]!, 'ms');
    expect(median, 'a tap is felt at once').toBeLessThan(5);
  },
);

bench('a lively home of 200 devices', async ({ open, figure }) => {
  const app = await openLargeHome(open, 200);
  const { page } = app;
  await atRest(page);
  const meter = await meterOf(page);
  const switches = await switchesOf(app);

  // work() is a running total, so a report costs the difference divided by 40. The pause of 100 ms
  // after each press gives the page time to draw within the measured span.
  const before = await meter.work();
  for (let count = 0; count < REPORTS; count++) {
    await switches.press(0);
    await page.waitForTimeout(100);
  }
  const perReport = ((await meter.work()) - before) / REPORTS;
  figure('full speed: work for a report that is seen', perReport, 'ms');

  await slowDown(page);
  const tab = page.locator('nav [aria-current]');
  const longest: number[] = [];
  for (let swipe = 0; swipe < 5; swipe++) {
    const left = await tab.innerText();
    const frames = await framesDuring(page, async () => {
      await app.swipe(340, 500, { x: -280 });
      await page.waitForTimeout(800);
    });
    // Without a change of tab the frames would show a page standing still, and the figure would
    // look good for nothing.
    await expect(tab).not.toHaveText(left);
    longest.push(Math.max(...frames));
  }
  figure('slow phone: longest frame of a swipe (median)', longest.sort((a, b) => a - b)[2]!, 'ms');

  await page.locator('nav button', { hasText: 'All Devices' }).tap();
  await page.waitForTimeout(1500);
  let count = 0;
  // 1000 / 50 gives a press every 20 ms, whether or not the one before has been answered. The
  // rising count moves on to another switch each time.
  const reporting = setInterval(() => void switches.press(count++), 1000 / REPORTS_PER_SECOND);
  const gaps = await gapsOf(page);
  const frames = await framesDuring(page, async () => {
    for (let fling = 0; fling < 16; fling++) {
      // Eight flings go up from 700 by 420, which scrolls down the list, and eight go down from
      // 280, which brings it back.
      await app.swipe(195, fling < 8 ? 700 : 280, { y: fling < 8 ? -420 : 420 });
      await page.waitForTimeout(300);
    }
  }).finally(() => clearInterval(reporting));
  // The border is 25 ms, halfway between one beat of 16.7 ms and two of 33.3 ms, so a little
  // jitter doesn't make a frame late.
  const late = frames.filter((frame) => frame > 1.5 * FRAME_MS).length / frames.length;
  figure(`slow phone: late frames, scrolling, ${REPORTS_PER_SECOND} reports/s`, 100 * late, '%');
  const empty = await gaps.evaluate(({ frames }) => frames);
  figure('slow phone: frames with empty places, scrolling', (100 * empty) / frames.length, '%');

  // By now all code has run that reports need.
  const held = await meter.memory();
  // Each press is awaited here, and count goes on from the scrolling. memory() collects garbage
  // before it reads, so the difference is what is still held.
  for (let report = 0; report < 500; report++) await switches.press(count++);
  const left = 1000 * ((await meter.memory()) - held);
  figure('left in memory by 500 more reports', left, 'kB');

  expect(perReport, 'a report draws its own card, once').toBeLessThan(10);
  expect(left, 'nothing piles up').toBeLessThan(1000);
});

/** Counts the frames in which places of the list wait for their cards in sight of the user. */
function gapsOf(page: Page) {
  // A handle leaves the object in the page, where the loop goes on counting. The caller reads the
  // number from it later.
  return page.evaluateHandle(() => {
    const gaps = { frames: 0 };
    const look = () => {
      const isEmpty = [...document.querySelectorAll('app-card-batch.unfilled')].some((rows) => {
        const { top, bottom } = rows.getBoundingClientRect();
        // Any overlap with the screen counts. On a screen 800 high, rows from 790 to 900 are in
        // sight, and rows that begin at 800 are not.
        return top < innerHeight && bottom > 0;
      });
      if (isEmpty) gaps.frames++;
      requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
    return gaps;
  });
}

/** The home's switches, the first of them in the first room. Each press at the wall turns one over. */
async function switchesOf({ cloud, guest }: App) {
  const home = `homes/${guest.homeId}`;
  const { things } = await cloud.control('GET', home);
  const all = Object.values(things as Record<string, { devices?: object }>)
    .flatMap(({ devices }) => Object.entries(devices ?? {}))
    .filter(([, { type }]) => type.startsWith('Switch'))
    .map(([id]) => ({ id, status: 0 }));
  // The status of each switch is kept here, starting from an assumed 0, and is not read from the
  // cloud. The first press therefore sends 1, the next one 0.
  return {
    press(place: number) {
      // Wraps around, so callers can count on without end: with 3 switches, place 4 is the second
      // one. A home without switches would fail here.
      const one = all[place % all.length]!;
      one.status = 1 - one.status;
      const payload = { status: { 1: one.status } };
      return cloud.control('PUT', `${home}/devices/${one.id}`, { payload });
    },
  };
}
