/*
 * Binds the scene Leave to a free key of the dining room's keypad, runs it from the key's panel,
 * and looks in the cloud whether the ceiling light went out. The page must say Done before the
 * home is read, because that read isn't repeated.
 */
import { expect, journey } from './support/journey.ts';

journey('gives a free key a scene, and runs it from the phone', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  // Exact, since the name is also the beginning of Dining room keys.
  await page.getByRole('button', { name: 'Dining room', exact: true }).click();
  await page.getByRole('button', { name: 'Dining room keys' }).click();

  // The first key is the lower one on the left.
  await page.getByRole('button', { name: 'Not Bind' }).first().click();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(page).toHaveURL(/\/manage\/equip\/detail/);
  const settings = page.locator('app-equip-detail');
  await settings.getByRole('button', { name: 'Not Bind' }).first().click();
  await page.getByRole('dialog').getByRole('button', { name: 'Leave' }).click();
  await expect(settings.getByRole('button', { name: 'Leave' })).toBeVisible();
  await app.shot('scene-keys');

  await settings.getByRole('button', { name: 'Back' }).click();
  await page.locator('app-remote-controller').getByRole('button', { name: 'Leave' }).click();
  await expect(page.getByRole('dialog')).toContainText('Done');

  const home = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  // Devices sit inside things, some of which may have none. The result is one flat list of pairs,
  // id and device.
  const devices = Object.values<{ devices?: object }>(home.things).flatMap(({ devices }) =>
    Object.entries(devices ?? {}),
  );
  // The room's stored name may have something in front, so its end is compared.
  const { deviceNames } = home.rooms.find((room: { roomName: string }) =>
    room.roomName.endsWith('Living room'),
  );
  // Names belong to the room and states to the device; the id joins them, and [1] takes the device
  // from its pair.
  const light = devices.find(([id]) => deviceNames[id] === 'Ceiling light')![1];
  expect(light.payload.status).toEqual({ 1: 0 });
});
