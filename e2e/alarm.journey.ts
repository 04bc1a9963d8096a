import { type App, expect, journey } from './support/journey.ts';

/** A home whose app has asked all that it asks after a start, and one device in it. */
async function deviceAtHome(app: App, type: string): Promise<string> {
  await app.page.getByRole('button', { name: 'Agree', exact: true }).click();
  await expect(app.page).toHaveURL(/\/myHome/);
  const home = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  const things = Object.values<{ devices?: Record<string, { type: string }> }>(home.things);
  const devices = things.flatMap(({ devices }) => Object.entries(devices ?? {}));
  return devices.find(([, device]) => device.type === type)![0];
}

journey(
  'ignores the alarm of an armed home, and stops it when it comes again',
  async ({ open }) => {
    const app = await open({ home: 'demo' });
    const sensor = await deviceAtHome(app, 'SmokeDetector');
    const raise = () =>
      app.cloud.control('POST', `homes/${app.guest.homeId}/alarm`, { id: sensor });
    await raise();

    const dialog = app.page.getByRole('dialog');
    await expect(dialog).toContainText('Smoke detected');
    await app.shot('alarm');
    await dialog.getByRole('button', { name: 'Ignore' }).click();
    await expect(dialog).toBeHidden();
    await expect(app.page.locator('body')).toHaveClass(/security-alarm/);
    await app.shot('alarm-ignored');

    await raise();
    await dialog.getByRole('button', { name: 'Stop alarm' }).click();
    await expect(app.page.locator('body')).not.toHaveClass(/security-alarm/);
    await expect(dialog).toBeHidden();
  },
);

journey('silences a siren that an automation has set off', async ({ open }) => {
  const app = await open({ home: 'demo', landscape: true });
  const siren = await deviceAtHome(app, 'AudibleAndVisualAlarm');
  const device = `homes/${app.guest.homeId}/devices/${siren}`;
  await app.cloud.control('POST', `${device}/operate`, { startwarning: 1 });

  const dialog = app.page.getByRole('dialog');
  await expect(dialog).toContainText('Hallway Siren');
  await app.shot('siren');
  await dialog.getByRole('button', { name: 'Stop alarm' }).click();
  await expect(app.page.locator('body')).not.toHaveClass(/security-alarm/);
  await expect(dialog).toBeHidden();
});
