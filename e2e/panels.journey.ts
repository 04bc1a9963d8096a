/*
 * Drives three kinds of device panel in the demo home and checks each in two places: what the page
 * shows, and what the cloud's control interface says of the house. Journeys find a device by the
 * name people gave it, since ids aren't known beforehand. Reads of the house are often wrapped in
 * expect.poll, because a press on the page takes time to arrive there. Orders sent through
 * app.cloud.control bypass the page, which must then follow by itself. Steps within a journey
 * build on the state that the steps before them left.
 */
import { type App, expect, journey } from './support/journey.ts';

interface House {
  /**
   * Rooms map a device's id to its name, while things hold the state under that same id. A thing
   * may have no devices at all.
   */
  rooms: { deviceNames: Record<string, string> }[];
  things: Record<string, { devices?: Record<string, { payload: object }> }>;
}

const house = (app: App): Promise<House> => app.cloud.control('GET', `homes/${app.guest.homeId}`);

/** What stands in the house, as it is there. */
async function stateOf(app: App, name: string): Promise<{ id: string; payload?: object }> {
  const { rooms, things } = await house(app);
  // The first device with this name wins. A name that no room knows makes this throw, so a
  // misspelt name fails loudly.
  const id = rooms
    .flatMap(({ deviceNames }) => Object.entries(deviceNames))
    .find(([, each]) => each === name)![0];
  // Devices are nested in things, so the thing that holds the id has to be found first.
  const { payload } = Object.values(things).find(({ devices }) => devices?.[id])!.devices![id];
  return { id, payload };
}

journey('dims a light, lets it sleep, and sees it go out', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  await app.openPanel('Living room', 'Ceiling light');
  const inHouse = () => stateOf(app, 'Ceiling light').then(({ payload }) => payload);
  const brightness = app.page.getByRole('slider', { name: 'Brightness' });
  // Playwright refuses to click a locator that matches several elements, and last() settles on
  // one.
  const power = app.page.getByRole('switch', { name: 'Ceiling light' }).last();

  await brightness.fill('40');
  await expect.poll(inHouse).toMatchObject({ status: { 1: 1 }, lightLevel: { 1: 40 } });

  await power.click();
  await expect.poll(inHouse).toMatchObject({ status: { 1: 0 } });
  await expect(brightness).toBeDisabled();

  // Sleep is pressed while the light is off with level 40 behind it, so it has to do two things:
  // switch on and go to 10.
  await app.page.getByRole('button', { name: 'Sleep' }).click();
  await expect.poll(inHouse).toMatchObject({ status: { 1: 1 }, lightLevel: { 1: 10 } });
  await expect(power).toBeChecked();
  await expect(brightness).toHaveValue('10');
  await app.shot('light');

  const { id } = await stateOf(app, 'Ceiling light');
  const wall = `homes/${app.guest.homeId}/devices/${id}/operate`;
  // This order doesn't come from the page, so the switch can go out only if the app hears of
  // changes made elsewhere.
  await app.cloud.control('POST', wall, { status: { 1: 0 } });
  await expect(power).not.toBeChecked();
});

journey('sees a light spring back that never heard of the finger', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  await app.openPanel('Living room', 'Ceiling light');
  const brightness = app.page.getByRole('slider', { name: 'Brightness' });
  const power = app.page.getByRole('switch', { name: 'Ceiling light' }).last();
  await brightness.fill('40');
  // The 40 must have arrived before the house goes silent, or there would be no known value to
  // spring back to.
  await expect
    .poll(() => stateOf(app, 'Ceiling light').then(({ payload }) => payload))
    .toMatchObject({ lightLevel: { 1: 40 } });

  await app.cloud.control('PUT', `homes/${app.guest.homeId}/faults`, { silent: true });
  await brightness.fill('90');
  await expect(app.page.getByText('Operation failed').first()).toBeVisible({ timeout: 10_000 });
  await expect(brightness).toHaveValue('40');
  await power.click();
  // The switch first follows the finger and then returns. Without this line the next one could
  // pass before the switch had moved at all.
  await expect(power).not.toBeChecked();
  await expect(power).toBeChecked({ timeout: 10_000 });
});

journey('switches a dimmer’s second channel, and makes it a favourite', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios' });
  await app.openPanel('Study', 'Shelf light');
  const power = app.page.getByRole('switch', { name: 'Shelf light' }).last();
  await power.click();
  // The panel is opened by its channel's name, but the house keeps both channels under one device,
  // Study lights. Channel 1 staying at 0 shows that the press reached the second alone.
  await expect
    .poll(() => stateOf(app, 'Study lights').then(({ payload }) => payload))
    .toMatchObject({ status: { 1: 0, 2: 1 } });

  const star = app.page.getByRole('button', { name: 'Favorites' });
  await star.click();
  await expect(star).toHaveAttribute('aria-pressed', 'true');
  await app.shot('dimmer');

  await app.page.getByRole('button', { name: 'Back' }).click();
  await expect(app.page.getByRole('switch', { name: 'Shelf light' }).first()).toBeChecked();
});

journey(
  'gives a free key a scene, and runs it from the phone and at the wall',
  async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'android' });
    const { page } = app;
    await app.openPanel('Dining room', 'Dining room keys');
    // Panel and settings have buttons of the same names, so each search is kept within its own
    // element.
    const panel = page.locator('app-remote-controller');
    const settings = page.locator('app-equip-detail');

    await panel.getByRole('button', { name: 'Not Bind' }).first().click();
    await page.getByRole('button', { name: 'OK' }).click();
    await settings.getByRole('button', { name: 'Not Bind' }).first().click();
    await page.getByRole('dialog').getByRole('button', { name: 'Leave' }).click();
    await expect(settings.getByRole('button', { name: 'Leave' })).toBeVisible();
    await settings.getByRole('button', { name: 'Back' }).click();

    await panel.getByRole('button', { name: 'Leave' }).click();
    await expect(page.getByRole('dialog')).toContainText('Done');
    await app.shot('scene-keys');
    const lamp = await app.device('Ceiling light');
    expect(lamp.payload).toMatchObject({ status: { 1: 0 } });

    // The scene has already put the lamp out. It is lit again so that the last check can't pass
    // unless the key at the wall really ran the scene.
    await app.cloud.control('POST', `${lamp.path}/operate`, { status: { 1: 1 } });
    const keys = await app.device('Dining room keys');
    await app.cloud.control('POST', `${keys.path}/operate`, { press: 1 });
    expect((await app.device('Ceiling light')).payload).toMatchObject({ status: { 1: 0 } });
  },
);
