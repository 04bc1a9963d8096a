/*
 * Builds and changes automations in the editor, then compares three views of them: the editor's
 * text, what the cloud has stored, and in the first journey what the devices do once time passes.
 * Both journeys work on the demo home. The first also loses the answer to a save, to see that
 * saving again doesn't make a second automation. The second looks at an effective period after
 * saving, after visiting another automation, and finally deletes it.
 */
import type { Page } from '@playwright/test';
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

interface Stored {
  sceneName: string;
  /**
   * These three are JSON in a string and have to be parsed before they can be compared.
   */
  trigger: string;
  action: string;
  validTime: string;
}

/**
 * Exact concerns plain strings; Playwright ignores it for a regular expression.
 */
const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).click();
const leaveEditor = (page: Page) =>
  page.locator('app-detail').getByRole('button', { name: 'Back' }).click();
/**
 * Returns a function that asks anew at each call, hence the second pair of brackets where it is
 * used.
 */
const stateOf = (app: App, name: string) => async () => (await app.device(name)).payload;

async function stored(app: App, name: string): Promise<Stored | undefined> {
  const { scenes } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  // Undefined when no scene has the name, which is how the last journey sees that one is gone.
  return (scenes as Stored[]).find(({ sceneName }) => sceneName === name);
}

async function pickTime(page: Page, ...parts: [string, string]): Promise<void> {
  for (const [place, name] of parts.entries()) {
    // The first part is picked in the first list, the second in the second: '22' and '00' make
    // 22:00.
    await page.getByRole('listbox').nth(place).getByRole('option', { name }).click();
  }
  await press(page, 'Done');
  // Lists that are still closing would be counted by nth() the next time.
  await expect(page.getByRole('listbox')).toHaveCount(0);
}

journey('lets a lamp come on ten minutes after the door has opened', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page, cloud, guest } = app;
  const [door, lamp] = [await app.device('Door contact'), await app.device('Reading lamp')];
  // Door and lamp get a known start, so that opening the door is a real change and a lit lamp can
  // only come later.
  await cloud.control('PUT', door.path, { payload: { firstAlarm: 0 } });
  await cloud.control('PUT', lamp.path, { payload: { status: { 1: 0 } } });

  await page.getByRole('button', { name: 'Add', exact: true }).first().click();
  await page.getByText('Add Scene or Automation').click();
  await expect(page.getByRole('heading', { name: 'Create smart scene' })).toBeVisible();
  await expectGoodLook(page, 'the choice of what to make');
  await press(page, /When a sensor reports/);
  await press(page, 'Door contact');
  await press(page, /When door open/);
  await press(page, 'Set a device');
  await press(page, 'Reading lamp');
  await press(page, 'is on');

  const name = page.getByRole('textbox', { name: 'Name' });
  await expect(name).toHaveValue('Automation 1');
  // The demo home already has a scene called Leave. The complaint comes once the field loses
  // focus.
  await name.fill('Leave');
  await name.blur();
  await expect(page.getByText('Name already exists')).toBeVisible();
  await name.fill('Welcome');
  await press(page, 'Turn on Reading lamp');
  await page.getByRole('switch', { name: 'Delay' }).check();
  await press(page, /^Time/);
  await pickTime(page, '10', '00');
  await app.emit('backButton');
  // Exactly two steps in this order, the trigger first. The delay is part of the action's step.
  await expect(page.locator('app-scene-step')).toHaveText([
    'Door contact On',
    /Delay for 10 min\s*Turn on Reading lamp/,
  ]);
  await expectGoodLook(page, 'the editor');

  // It is stored, but neither the answer nor the list comes back.
  const faults = `accounts/${guest.telephone}/faults`;
  const scenes = 'automation-management/automation-management-service';
  await cloud.control('POST', faults, { operation: `POST ${scenes}`, lost: true });
  // The list fails as well, and often enough to outlast repeated tries, so the app has no means of
  // finding out whether its save arrived.
  await cloud.control('POST', faults, { operation: `GET ${scenes}`, status: 503, times: 99 });
  await press(page, 'Save');
  await expect(page.getByText('We can’t tell').first()).toBeVisible({ timeout: 20_000 });
  await cloud.control('DELETE', faults);
  // Saved a second time with the faults gone. The count of 1 below shows that the first save was
  // recognised and not doubled.
  await press(page, 'Save');
  await expect(page.getByText('Success to add').first()).toBeVisible();
  await expect(page).toHaveURL(/\/scene$/);
  await expect(page.getByRole('switch', { name: 'Welcome' })).toHaveCount(1);

  const { trigger, action } = (await stored(app, 'Welcome'))!;
  expect(JSON.parse(trigger)).toEqual([
    {
      type: 'device',
      id: door.id,
      payload: { firstAlarm: 1 },
      device: { name: 'Door contact', type: 'DoorSensor' },
    },
  ]);
  // Ten minutes are stored in seconds: 10 × 60 = 600.
  expect(JSON.parse(action)).toMatchObject([{ id: lamp.id, classify: 'device', delay: 600 }]);

  await cloud.control('PUT', door.path, { payload: { firstAlarm: 1 } });
  // Nine minutes, 540 seconds, aren't enough. The 60 after them complete the 600, and the lamp
  // comes on.
  await app.passTime(540);
  expect(await stateOf(app, 'Reading lamp')()).toMatchObject({ status: { 1: 0 } });
  await app.passTime(60);
  expect(await stateOf(app, 'Reading lamp')()).toMatchObject({ status: { 1: 1 } });
});

journey('keeps an automation to Friday nights, and then deletes it', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo' });
  const { page } = app;
  await press(page, 'All');
  await press(page, 'Auto');
  await press(page, 'Nobody in bed');
  await press(page, /Effective time period/);
  await page.getByRole('switch', { name: 'Whole day' }).uncheck();
  await press(page, /Start Time/);
  await pickTime(page, '22', '00');
  await press(page, /End Time/);
  // The end lies before the start in the day, so the period runs past midnight and the editor
  // calls it the 2nd day.
  await pickTime(page, '06', '30');
  await page.getByText('Customize').click();
  // A custom repetition needs at least one day before it can be confirmed.
  await expect(page.getByRole('button', { name: 'Confirm' })).toBeDisabled();
  await page.getByRole('checkbox', { name: 'Fri' }).check();
  await press(page, 'Confirm');
  await expect(page.getByRole('radio', { name: 'Customize Fri' })).toBeChecked();
  await expectGoodLook(page, 'the effective time');
  await press(page, 'OK');

  // A locator searches again at each use, so this one also serves after the editor has been
  // reopened.
  const period = page.getByRole('button', { name: 'Fri 22:00-2nd day 06:30' });
  await expect(period).toBeVisible();
  await leaveEditor(page);
  // Leaving with unsaved changes asks first, and OK saves them.
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  await expect(page.getByText('Success to edit').first()).toBeVisible();
  expect(JSON.parse((await stored(app, 'Nobody in bed'))!.validTime)).toMatchObject({
    wholeDay: 0,
  });

  // Read back from the cloud, and right after another one.
  await leaveEditor(page);
  // An automation with no period of its own comes in between. It must not show the times of the
  // one before, nor lose them for it.
  await press(page, 'Garden at dusk');
  await expect(page.getByRole('button', { name: 'Whole day' })).toBeVisible();
  await leaveEditor(page);
  await press(page, 'Nobody in bed');
  await expect(period).toBeVisible();

  await press(page, 'More');
  await page.getByText('Delete', { exact: true }).click();
  await expect(page).toHaveURL(/\/scene$/);
  expect(await stored(app, 'Nobody in bed')).toBeUndefined();
});
