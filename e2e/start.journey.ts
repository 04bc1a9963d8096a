/*
 * Checks how the app starts: its language, a remembered sign-in, rooms that come late, and the
 * size of the scripts before login. The last journey works on the bare `page` instead of `open`,
 * as it loads the production build.
 */
import { existsSync } from 'node:fs';
import { expect, journey } from './support/journey.ts';

journey('speaks the phone’s language from the first page on', async ({ open }) => {
  const app = await open({ phone: 'ios', language: 'zh' });
  await expect(app.page.getByRole('heading', { level: 1 })).toContainText('欢迎');
  await app.changePhone({ language: 'en-GB' });
  await app.page.reload();
  await expect(app.page.getByRole('heading', { level: 1 })).toContainText('Welcome');
});

journey('remembers who is signed in', async ({ open }) => {
  const app = await open({ home: 'demo' });
  await expect(app.page).toHaveURL(/\/(welcome|myHome)/);
});

journey('opens a home on a new phone with its rooms, however late they come', async ({ open }) => {
  const { cloud, guest } = await open({ home: 'demo' });
  const fault = { operation: 'room-service', times: 99, delay: 4000 };
  await cloud.control('POST', `accounts/${guest.telephone}/faults`, fault);
  // The same guest on a second phone, opened after the fault is set so that its first load meets
  // the delay.
  const { page } = await open({ guest });
  await expect(page.locator('equip-card').first()).toBeVisible({ timeout: 15_000 });
  // One millisecond leaves no time to wait: the rooms must be there as soon as the first card is.
  await expect(page.getByRole('navigation')).toContainText('Kitchen', { timeout: 1 });
  await expect(page.getByText('Default room')).toBeHidden();
});

journey('shows the published app’s login page after 300 kB of scripts', async ({ page }) => {
  journey.skip(!existsSync('dist/example'), 'npm test makes the production build');
  const faults: Error[] = [];
  page.on('pageerror', (error) => faults.push(error));
  const address = process.env['PUBLISHED_ADDRESS']!;
  // `address` must be a bare origin. With a slash at its end nothing would equal it, and the page
  // itself would be aborted.
  await page.route(
    (url) => url.origin !== address,
    (route) => route.abort(),
  );
  // Runs before the page's own scripts, so the login can't appear unseen. The observer stops after
  // one mark.
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector('app-login')) return;
      performance.mark('login');
      observer.disconnect();
    }).observe(document, { childList: true, subtree: true });
  });
  await page.goto(address);
  await expect(page.locator('app-login').getByRole('heading')).toBeVisible();

  const transferred = await page.evaluate(() => {
    const login = performance.getEntriesByName('login')[0]!.startTime;
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    // Scripts that start after the mark don't count. Sizes are those of the compressed bodies.
    return files
      .filter(({ name, startTime }) => name.endsWith('.js') && startTime <= login)
      .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0);
  });
  // The lower bound catches a measurement that found no scripts, which would pass the upper one.
  expect(transferred).toBeGreaterThan(50_000);
  expect(transferred).toBeLessThanOrEqual(300_000);
  expect(faults).toEqual([]);
});
