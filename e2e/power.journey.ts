/*
 * Follows electricity through two devices of the demo home: a breaker that is switched from the
 * phone and at the cabinet, and a socket whose consumption is shown as table and chart. The
 * breaker's orders at the cabinet go straight to the cloud's control interface, so the page has to
 * learn of them by itself.
 */
import { type App, expect, journey } from './support/journey.ts';

interface Room {
  deviceNames: Record<string, string>;
}

/** The id of the device that its people call so. */
async function idOf(app: App, name: string): Promise<string> {
  const { rooms } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  const names = (rooms as Room[]).flatMap(({ deviceNames }) => Object.entries(deviceNames));
  return names.find(([, each]) => each === name)![0];
}

journey('trips a breaker, and can’t close one that was tripped by hand', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  const breaker = `homes/${app.guest.homeId}/devices/${await idOf(app, 'Lighting breaker')}`;
  // Going by the checks below, 2 trips the breaker and 1 closes it again.
  const atTheCabinet = (value: 1 | 2) =>
    app.cloud.control('POST', `${breaker}/operate`, { reg: 8, value, byHand: true });
  await app.reachesHome();
  await page.getByRole('button', { name: 'Utility room' }).click();
  await page.getByRole('button', { name: 'Lighting breaker' }).click();

  const lever = page.getByRole('switch', { name: 'Lighting breaker' });
  // Found by its place, the third definition on the page, so a new entry above it would break
  // this.
  const power = page.getByRole('definition').nth(2);
  await expect(power).toHaveText('342.5 W');
  await lever.click();
  await expect(lever).not.toBeChecked();
  await expect(power).toHaveText('0.0 W');

  await atTheCabinet(2);
  await expect(page.getByRole('main').getByRole('alert')).toHaveText(
    'Manual trip, remote control prohibited.',
  );
  await app.shot('breaker');
  // With force, Playwright clicks without waiting for the lever to be ready for it. The lever must
  // stay open all the same.
  await lever.click({ force: true });
  await expect(lever).not.toBeChecked();

  await atTheCabinet(1);
  await expect(lever).toBeChecked();
  await expect(power).toHaveText('342.5 W');
});

journey('looks at a year of energy', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  await page.getByRole('button', { name: 'Children' }).click();
  await page.getByRole('button', { name: 'Night light socket' }).click();
  await app.shot('smart-socket');
  await page.getByRole('button', { name: 'Electricity consumption today' }).click();
  await expect(page.getByRole('row')).toHaveCount(7);
  await page.getByRole('button', { name: 'Year' }).click();
  await expect(page.getByRole('row')).toHaveCount(12);

  // The table holds twelve months but the chart labels seven at a time, so the oldest is out of
  // sight until the chart is dragged to the right.
  const oldest = await page.getByRole('rowheader').first().textContent();
  const picture = page.locator('app-energy-chart');
  await expect(picture.getByText(/^20\d\d\.\d\d$/)).toHaveCount(7);
  await app.shot('energy');
  // This position counts from the chart's corner, while mouse.move below counts from the window's.
  await picture.hover({ position: { x: 60, y: 150 } });
  await page.mouse.down();
  await page.mouse.move(380, 400, { steps: 10 });
  await page.mouse.up();
  await expect(picture.getByText(oldest!)).toBeVisible();
});
