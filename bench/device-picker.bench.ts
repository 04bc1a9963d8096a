/*
 * Measures the longest task of the page while it opens a list of more than 500 devices and answers
 * a tap on the first. The way there runs at full speed, and only then do slowDown and the trace
 * begin, so that the earlier pages don't count.
 */
import { expect } from '../e2e/support/journey.ts';
import { bench } from './support/bench.ts';
import { pageWork } from './support/page-work.ts';
import { slowDown } from './support/slow-phone.ts';

bench('the device picker of a home with 500 devices', async ({ open, browser, figure }) => {
  const { page } = await open({ phone: 'android', home: 'large', devices: 500 });
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await page.getByText('Add Scene or Automation').click();
  await page.getByRole('button', { name: 'Run manually' }).click();
  await page.getByRole('button', { name: 'Set a device' }).waitFor();

  // Found without roles and texts: that search would itself be the longest work.
  const cards = page.locator('app-device-picks button');
  await slowDown(page);
  await browser.startTracing(page, { categories: ['toplevel'] });
  await page.locator('app-scene-action-kinds button').first().click();
  await page.waitForFunction(() => {
    return document.querySelectorAll('app-device-picks button').length > 500;
  });
  await cards.first().click();
  await page.locator('.states').waitFor();
  const work = pageWork((await browser.stopTracing()).toString());

  const longest = Math.max(...work);
  figure('slow phone: longest task', longest, 'ms');
  // Shows that the trace has caught the page. From an empty list Math.max gives -Infinity, which
  // would pass the limit below.
  expect(work.length).toBeGreaterThan(20);
  expect(longest, 'a tap is answered at once').toBeLessThan(200);
});
