/*
 * Tries what happens at a set time or in company: a scene with a delay, a timer for the heating,
 * and two switches that are linked. The journeys set things up on the screen or straight in the
 * cloud, let the simulated clock run with `passTime`, and then read the device's payload as the
 * cloud has it. Effects that take a moment are polled. One more journey checks that five states of
 * a timer fit on a small screen.
 */
import type { Page } from '@playwright/test';
import { type App, expect, journey } from './support/journey.ts';
import { enlargeText, expectGoodLook } from './support/look.ts';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });
/**
 * Gives back a function, so that `expect.poll` can ask for the state again and again. For a single
 * look, call the result at once.
 */
const stateOf = (app: App, name: string) => async () => (await app.device(name)).payload;

async function openScenes(app: App, tab = 'Scene'): Promise<void> {
  await button(app.page, 'All').click();
  await button(app.page, tab).click();
}

journey('runs a scene with a delay from the scenes page', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page, cloud, guest } = app;
  // Builds one action of a scene, which sets the device's first gang. Without a delay the field
  // stays undefined and drops out of the JSON.
  const turn = async (name: string, type: string, status: number, delay?: number) => {
    const { id } = await app.device(name);
    return { type: 'device', id, delay, device: { type }, payload: { status: { 1: status } } };
  };
  await cloud.call('POST', 'automation-management/automation-management-service', {
    homeId: guest.homeId,
    sceneName: 'Reading',
    sceneType: 'scene',
    enable: 1,
    icon: 'nighttime',
    action: [
      await turn('Reading lamp', 'Switch_1gang', 1),
      await turn('Ceiling light', 'Light_1gang', 0, 600),
    ],
  });
  // The scene was made behind the app's back, so the page has to load again to learn of it.
  await page.reload();
  await openScenes(app);
  await expect(page.getByRole('heading', { name: 'Film night' })).toBeVisible();
  await expectGoodLook(page, 'the scenes');

  await button(page, 'Run Reading').click();
  const dialog = page.getByRole('dialog');
  // The dialog reports 'Done' although the ceiling light's part is still to come, and it lists
  // both devices.
  await expect(dialog.getByRole('status')).toHaveText('Done');
  await expect(dialog.getByRole('listitem')).toHaveText([/Reading lamp/, /Ceiling light/]);
  await button(page, 'OK').click();
  expect(await stateOf(app, 'Reading lamp')()).toMatchObject({ status: { 1: 1 } });
  // The light is still on here: the scene is to turn it off only after the delay.
  expect(await stateOf(app, 'Ceiling light')()).toMatchObject({ status: { 1: 1 } });
  // A number is a span in seconds. These 600 are the delay of the second action, so the light has
  // to go off now.
  await app.passTime(600);
  await expect.poll(stateOf(app, 'Ceiling light')).toMatchObject({ status: { 1: 0 } });
});

journey('makes a timer for the heating, sees it work, and switches it off', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo' });
  const { page } = app;
  const heating = stateOf(app, 'Guest heating');

  // The heating is turned on by its own control, past the app, before its panel is opened.
  const { path } = await app.device('Guest heating');
  await app.cloud.control('POST', `${path}/operate`, { status: 1 });
  await button(page, 'Guest room').click();
  await page.getByRole('button', { name: 'Guest heating' }).click();
  await button(page, 'Timer').click();
  await page.locator('app-panel-timer').getByRole('button', { name: 'Add' }).click();
  const editor = page.locator('app-panel-timer-detail');
  await editor.getByRole('button', { name: 'Add' }).click();
  // After 'Add' the editor has two states, both 'Power On'. Counting starts at 0, so this is the
  // second, and the timer turns the heating on first and off later.
  await editor.getByRole('button', { name: 'Power On' }).nth(1).click();
  await page.locator('app-device-panel').getByText('Power Off').click();
  await button(page, 'Done').click();
  await expect(editor.getByRole('button', { name: 'Power Off' })).toBeVisible();
  await expectGoodLook(page, 'a timer');
  const [hours, minutes] = (await editor.locator('time').first().innerText()).split(':');
  // The editor shows local time, while the clock wants hours and minutes in UTC. `setHours` reads
  // them in the time zone of the test process, and the slice cuts them from the ISO text: at
  // UTC+8, 08:30 becomes '00:30'. The page must therefore show the times of that same zone.
  const start = new Date(new Date().setHours(+hours!, +minutes!)).toISOString().slice(11, 16);
  await button(page, 'Save').click();
  const enabled = page.getByRole('switch', { name: 'Every day' });
  await expect(enabled).toBeChecked();

  // A text is a time of day, not a span: the clock runs until the timer is due.
  await app.passTime(start);
  await expect.poll(heating).toMatchObject({ status: 1, targetTemperature: '30.00' });
  // The second state follows the first by an hour, hence 3600 seconds.
  await app.passTime(3600);
  await expect.poll(heating).toMatchObject({ status: 0 });

  await enabled.click();
  // The gateway has to hear that the timer is off before the clock moves on. Otherwise it might
  // still run it, and the journey would fail by chance.
  await expect
    .poll(() => app.cloud.control('GET', `homes/${app.guest.homeId}/commands`))
    .toContainEqual(expect.objectContaining({ topic: 'automation/cfg' }));
  await app.passTime(start);
  // The heating has been off since the second state. A timer that ran in spite of the switch would
  // have turned it on again.
  expect(await heating()).toMatchObject({ status: 0 });
  await expect(enabled).not.toBeChecked();
});

journey('fits five states with half degrees on a small phone with large text', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  await page.setViewportSize({ width: 320, height: 640 });
  await enlargeText(page);
  await app.openPanel('Living room', 'Air conditioner');
  await button(page, 'Timer').click();
  await page.locator('app-panel-timer').getByRole('button', { name: 'Add' }).click();
  const editor = page.locator('app-panel-timer-detail');
  // A new timer has one state, and four more make the five.
  for (let more = 0; more < 4; more++) await editor.getByRole('button', { name: 'Add' }).click();
  await editor.getByRole('button', { name: 'Power On' }).first().click();
  // The button's name also holds the present value, so the pattern fits its beginning.
  await button(page, /^Temperature/).click();
  await page.getByRole('option', { name: '24.5℃' }).click();
  await button(page, 'OK').click();
  await expectGoodLook(page, 'half a degree');
  await button(page, 'Done').click();
  await expect(editor).toContainText('24.5℃');
  await expectGoodLook(page, 'five states');
});

journey('links two switches, and lets them go their own ways again', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  const lamp = await app.device('Reading lamp');
  // Presses the lamp's own key, so to speak: the state changes at the device and not in the app,
  // and the linkage has to pass it on.
  const press = (status: number) =>
    app.cloud.control('POST', `${lamp.path}/operate`, { status: { 1: status } });

  await openScenes(app, 'Link');
  await page.locator('app-scene').getByRole('button', { name: 'Add' }).click();
  await page
    .locator('app-add')
    .getByRole('button', { name: /Create/ })
    .click();
  for (const name of ['Reading lamp', 'Worktop light']) {
    await button(page, 'Select Device').click();
    await page.getByRole('dialog').getByRole('button', { name }).click();
  }
  await page.getByRole('textbox', { name: 'Name' }).fill('Late snack');
  await expectGoodLook(page, 'a linkage');
  await button(page, 'Save').click();
  const enabled = page.getByRole('switch', { name: 'Late snack' });
  await expect(enabled).toBeChecked();

  // The order matters: the loop ends with both on. The last press turns the lamp off, and the
  // kitchen switch must stay at 1. Had the loop ended at 0, a linkage that still worked would go
  // unnoticed. 'Worktop light' is the second gang of the kitchen switch, hence the key 2.
  for (const status of [0, 1]) {
    await press(status);
    expect(await stateOf(app, 'Kitchen switch')()).toMatchObject({ status: { 2: status } });
  }
  await enabled.click();
  // Waits until the switch can be used again before its new position counts.
  await expect(enabled).toBeEnabled();
  await expect(enabled).not.toBeChecked();
  await press(0);
  expect(await stateOf(app, 'Kitchen switch')()).toMatchObject({ status: { 2: 1 } });
});
