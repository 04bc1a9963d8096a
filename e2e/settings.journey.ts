/*
 * Changes two settings of devices in a demo home: what a light does after a power cut, and which
 * light a wall key switches. `openDetails` leads from the home page to a device's details, and
 * `press` goes on from there. The results are read from the device itself, not just from the page.
 */
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

const press = (app: App, name: string) =>
  app.page.getByRole('button', { name, exact: true }).last().click();

/** From a card to the details of its device. */
async function openDetails(app: App, room: string, card: string): Promise<void> {
  // Each step needs the page that the one before has opened. The closing wait for the heading lets
  // callers press a setting right away.
  await app.reachesHome();
  await app.page.getByRole('navigation').getByRole('button', { name: room, exact: true }).click();
  await press(app, card);
  await app.page.locator('device-dropdown-menu').getByRole('button').click();
  await app.page.getByRole('menuitem', { name: 'Setting' }).click();
  await expect(app.page.getByRole('heading', { name: 'Device details' })).toBeVisible();
}

journey(
  'lets a light stay off after a power cut, and leaves a change that gets no answer',
  async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'android' });
    await openDetails(app, 'Living room', 'Ceiling light');
    await press(app, 'Power Recovery setting');
    const mode = app.page.getByRole('switch', { name: 'Power Recovery setting' });
    await expectGoodLook(app.page, 'the power recovery page');

    await mode.click();
    await expect(app.page.getByText('Set Success').first()).toBeVisible();
    expect((await app.device('Ceiling light')).payload).toMatchObject({ noDisturbMode: { 1: 1 } });

    await app.cloud.control('PUT', `homes/${app.guest.homeId}/faults`, { silent: true });
    await mode.click();
    // The switch shows the new state before any answer has come. Leaving and coming back must show
    // "on" again, the last state that the home confirmed.
    await expect(mode).not.toBeChecked();
    await app.emit('backButton');
    // No waiting notice is left to take this tap.
    await press(app, 'Power Recovery setting');
    await expect(mode).toBeChecked();
  },
);

journey('binds a key to a smart light, and switches that on the wall', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios', landscape: true });
  await openDetails(app, 'Dining room', 'Table light');
  await press(app, 'Smart lighting bind');
  await press(app, 'Bind a light or a light group');
  await app.page.getByRole('radio', { name: 'Ceiling light' }).check();
  await press(app, 'Save');
  await expect(app.page.getByRole('button', { name: 'Unbind Ceiling light' })).toBeVisible();

  const { path } = await app.device('Table light');
  // Goes through both states, since the light may already be in one of them and would then pass
  // without following the key. The check doesn't poll, so the light must have followed once
  // `operate` has answered.
  for (const status of [0, 1]) {
    await app.cloud.control('POST', `${path}/operate`, { status: { 1: status } });
    expect((await app.device('Ceiling light')).payload).toMatchObject({ status: { 1: status } });
  }
});
