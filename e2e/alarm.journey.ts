import type { Locator } from '@playwright/test';
import { type App, expect, journey } from './support/journey.ts';

async function deviceAtHome(app: App, type: string): Promise<string> {
  await expect(app.page).toHaveURL(/\/myHome/);
  const home = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  const things = Object.values<{ devices?: Record<string, { type: string }> }>(home.things);
  const devices = things.flatMap(({ devices }) => Object.entries(devices ?? {}));
  return devices.find(([, device]) => device.type === type)![0];
}

async function alarmOf(app: App, happens: () => Promise<unknown>): Promise<Locator> {
  const dialog = app.page.getByRole('dialog');
  await app.reachesHome();
  await happens();
  await expect(dialog).toBeVisible();
  return dialog;
}

journey(
  'ignores the alarm of an armed home, and stops it when it comes again',
  async ({ open }) => {
    const app = await open({ home: 'demo' });
    const id = await deviceAtHome(app, 'SmokeDetector');
    const raise = () => app.cloud.control('POST', `homes/${app.guest.homeId}/alarm`, { id });

    const dialog = await alarmOf(app, raise);
    await expect(dialog).toContainText('Smoke detected');
    await app.shot('alarm');
    await dialog.getByRole('button', { name: 'Ignore' }).click();
    await expect(dialog).toBeHidden();
    await expect(app.page.locator('body')).toHaveClass(/security-alarm/);

    await raise();
    await dialog.getByRole('button', { name: 'Stop alarm' }).click();
    await expect(app.page.locator('body')).not.toHaveClass(/security-alarm/);
    await expect(dialog).toBeHidden();
  },
);

journey(
  'keeps an alarm, and the panel under it, when Android’s back is pressed',
  async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'android' });
    const id = await deviceAtHome(app, 'SmokeDetector');
    await app.page.getByRole('button', { name: 'Ceiling light', exact: true }).click();
    const brightness = app.page.getByRole('slider', { name: 'Brightness' });
    await expect(brightness).toBeVisible();
    const dialog = await alarmOf(app, () =>
      app.cloud.control('POST', `homes/${app.guest.homeId}/alarm`, { id }),
    );

    await app.emit('backButton');
    await dialog.getByRole('button', { name: 'Ignore' }).click();
    await expect(dialog).toBeHidden();
    await brightness.fill('40');
    await expect(app.page).toHaveURL(/\/device\/light/);

    await app.emit('backButton');
    await expect(app.page).toHaveURL(/\/myHome/);
  },
);

journey('silences a siren that an automation has set off', async ({ open }) => {
  const app = await open({ home: 'demo', landscape: true });
  const siren = await deviceAtHome(app, 'AudibleAndVisualAlarm');
  const device = `homes/${app.guest.homeId}/devices/${siren}`;

  const dialog = await alarmOf(app, () =>
    app.cloud.control('POST', `${device}/operate`, { startwarning: 1 }),
  );
  await expect(dialog).toContainText('Hallway Siren');
  await app.shot('siren');
  await dialog.getByRole('button', { name: 'Stop alarm' }).click();
  await expect(app.page.locator('body')).not.toHaveClass(/security-alarm/);
  await expect(dialog).toBeHidden();
});
