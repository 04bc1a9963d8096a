import type { Page } from '@playwright/test';
import { bench } from './support/bench.ts';
import { atRest, meterOf, openLargeHome, silence, slowDown } from './support/slow-phone.ts';

/** The welcome page stays for so long in any case. */
const WELCOME_MS = 1500;

bench('the login page of the published app, on a slow phone', async ({ browser, measure }) => {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(process.env['PUBLISHED_ADDRESS']!);
  await slowDown(page);
  await measure('from the start until it is painted', await startUntil(page, 'app-login'), 3);
  await page.close();
});

bench('opening a stored home of 200 devices, on a slow phone', async ({ open, measure }) => {
  const { page } = await openLargeHome(open, 200);
  await slowDown(page);
  const start = await startUntil(page, 'equip-card');
  await measure(
    `cards painted, beyond the welcome's ${WELCOME_MS} ms`,
    async () => (await start()) - WELCOME_MS,
  );
});

bench('memory with a home of 200 devices open', async ({ open, figure }) => {
  const { page: first } = await openLargeHome(open, 200);
  // No locator has been here: each brings a large script of its own into the page.
  const page = await first.context().newPage();
  await first.close();
  await page.addInitScript(silence);
  await page.goto('/?phone=android');
  while (!(await page.evaluate(() => !!document.querySelector('equip-card')))) {
    await page.waitForTimeout(100);
  }
  const { memory } = await meterOf(page);
  figure('as it opens', await memory(), 'MB');
  await atRest(page);
  figure('with all other pages loaded', await memory(), 'MB');
});

bench('opening a large stored home, at full speed', async ({ open, measure }) => {
  for (const devices of [500, 5000]) {
    const { page } = await openLargeHome(open, devices);
    await measure(`${devices} devices: cards painted`, await startUntil(page, 'equip-card'), 3);
    await page.close();
  }
});

/** Gives what starts the app anew, and tells after how many ms such an element was on the screen. */
async function startUntil(page: Page, selector: string): Promise<() => Promise<number>> {
  await page.addInitScript((meant) => {
    const changes = new MutationObserver(() => {
      const element = document.querySelector(meant);
      if (!element || element.closest('.ion-page-invisible')) return;
      changes.disconnect();
      requestAnimationFrame(() => setTimeout(tell));
    });
    const tell = () => {
      // Until then the browser is busy with the page before.
      const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
      console.info(`painted ${performance.now() - start!.responseEnd}`);
    };
    changes.observe(document, { childList: true, subtree: true, attributeFilter: ['class'] });
  }, selector);
  return async () => {
    // Asking the page would run a large script of the test's own in the middle of its start.
    const told = page.waitForEvent('console', (line) => line.text().startsWith('painted '));
    await page.reload();
    return Number((await told).text().split(' ')[1]);
  };
}
