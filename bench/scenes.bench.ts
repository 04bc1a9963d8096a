/*
 * Measures the longest task of the page on a slowed processor, while it shows all scenes and then
 * changes to the automations. Each list has to reach its full 100 entries before the next step, so
 * the trace covers all of the drawing.
 */
import { expect } from '../e2e/support/journey.ts';
import { bench } from './support/bench.ts';
import { pageWork } from './support/page-work.ts';
import { slowDown } from './support/slow-phone.ts';

bench('the scenes page with 100 scenes and 100 automations', async ({ open, browser, figure }) => {
  const { page } = await open({ phone: 'android', home: 'large', scenes: 100 });
  await page.getByRole('button', { name: 'Scene 1', exact: true }).waitFor();
  // Looked up before the trace starts, so that the click later needs no search by role.
  const all = (await page.getByRole('button', { name: 'All', exact: true }).elementHandle())!;
  await page.waitForLoadState('networkidle');

  // Plain selectors: looking for roles in a long list is itself long work for the page.
  await slowDown(page);
  await browser.startTracing(page, { categories: ['toplevel'] });
  await all.click();
  await expect(page.locator('app-scene li .button')).toHaveCount(100);
  await page.locator('app-scene .tabs button').nth(1).click();
  await expect(page.locator('app-scene li .switch')).toHaveCount(100);
  const longest = Math.max(...pageWork((await browser.stopTracing()).toString()));

  figure('slow phone: longest task', longest, 'ms');
  expect(longest, 'a tap is answered at once').toBeLessThan(200);
});
