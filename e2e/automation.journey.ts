/*
 * Builds scenes and automations in the app's editor, compares what the cloud has stored and, in
 * several journeys, lets time pass to see the devices obey. `create` leads to the editor by way of
 * the kind, `stored` reads the saved record, and `payloadOf` reads a device. The saved record is
 * polled before time is moved on, because the cloud can only carry out what has reached it.
 */
import type { Page } from '@playwright/test';
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

/** On the page in front, or in its dialog. */
const tap = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).click();
const choose = (page: Page, name: string) => page.getByRole('radio', { name, exact: true }).click();
/**
 * Checks of the text go through this element, since the same device names also stand in the
 * pickers.
 */
const editor = (page: Page) => page.locator('app-detail');

/**
 * The kind need not be the button's whole name, as it is not matched exactly. Afterwards the app
 * asks for the first step of that kind.
 */
async function create({ page }: App, kind: string): Promise<void> {
  await tap(page, 'Add');
  await page.getByText('Add Scene or Automation').click();
  await page.getByRole('button', { name: kind }).click();
}

/** The lists of the record of that name, once the cloud has it. */
async function stored({ cloud, guest }: App, name: string) {
  // Returns undefined until a record of that name exists, so callers poll. The lists are kept as
  // JSON text; a missing trigger is read as an empty list, whereas an action must be there.
  const { scenes } = await cloud.control('GET', `homes/${guest.homeId}`);
  const record = (scenes as Record<string, string>[]).find(({ sceneName }) => sceneName === name);
  return (
    record && {
      trigger: JSON.parse(record['trigger'] ?? '[]'),
      action: JSON.parse(record['action']!),
    }
  );
}

/**
 * Returns a function and not a value, so that `expect.poll` can read the device afresh on each
 * try. For a single reading it has to be called once more.
 */
const payloadOf = (app: App, name: string) => async () => (await app.device(name)).payload;

journey('makes an automation that lights a lamp a while after the door opens', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  await create(app, 'When a sensor reports');

  // A lock at first, then the door after all.
  await tap(page, 'Front door');
  await tap(page, 'Enter');
  await expect(page.getByText('When Front door Enter')).toBeVisible();
  // Goes back from the lock's choice to pick another sensor. The door must replace the lock and
  // not join it, which the stored record shows further down.
  await app.emit('backButton');
  await tap(page, 'Door contact');
  await expectGoodLook(page, 'the states of a door');
  await tap(page, 'When door open');
  await tap(page, 'Set a device');
  await expectGoodLook(page, 'the device picker');
  await tap(page, 'Reading lamp');
  await tap(page, 'is on');

  await tap(page, 'Turn on Reading lamp');
  await page.getByRole('switch', { name: 'Delay' }).check();
  await tap(page, 'Time 00:00');
  await page.getByRole('listbox', { name: 'min' }).getByRole('option', { name: '02' }).click();
  await tap(page, 'Done');
  await expectGoodLook(page, 'an action');
  await tap(page, 'Back');
  // The two minutes picked as "02" are told as minutes here and stored as 120 seconds.
  await expect(editor(page)).toContainText('Delay for 2 min');
  await tap(page, 'Save');

  const [door, lamp] = [await app.device('Door contact'), await app.device('Reading lamp')];
  // `toMatchObject` lets an object have further fields but compares the length of lists, so a
  // trigger left over from the lock would fail here.
  await expect
    .poll(() => stored(app, 'Automation 1'))
    .toMatchObject({
      trigger: [{ type: 'device', id: door.id, payload: { firstAlarm: 1 } }],
      action: [{ id: lamp.id, payload: { status: { 1: 1 } }, delay: 120 }],
    });
  // Opens the door in the way that the trigger describes, which starts the delay of 120 seconds.
  await app.cloud.control('PUT', door.path, { payload: { firstAlarm: 1 } });
  // 100 seconds are short of the delay, so the lamp must still be off. The next 20 make 120, and
  // it goes on. The first reading is not polled, because a poll would only wait for a state that
  // has to hold now.
  await app.passTime(100);
  expect(await payloadOf(app, 'Reading lamp')()).toMatchObject({ status: { 1: 0 } });
  await app.passTime(20);
  await expect.poll(payloadOf(app, 'Reading lamp')).toMatchObject({ status: { 1: 1 } });
});

journey("cools the bedroom and lights a panel's lamp before sunset", async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo' });
  const { page } = app;
  await create(app, 'Scheduling');
  await tap(page, 'sunset');
  await tap(page, 'Time At sunset');
  await choose(page, '30 minutes before sunset');
  await page.getByRole('switch', { name: 'Repeat' }).check();
  await expectGoodLook(page, 'a timer');
  await tap(page, 'Next');
  await tap(page, 'Set a device');
  await tap(page, 'Bedroom air');
  await tap(page, 'Power On');
  await tap(page, /^Mode/);
  await choose(page, 'Cooling');
  await tap(page, /^Temperature/);
  await page.getByRole('option', { name: '24.5℃' }).click();
  await tap(page, 'OK');
  await expectGoodLook(page, "a thermostat's values");
  // A hasty double tap must add the thermostat once, which the count of 1 in the editor confirms.
  await page.getByRole('button', { name: 'Done' }).dblclick();
  await expect(editor(page).getByText('Bedroom air')).toHaveCount(1);

  await tap(page, 'Add an action');
  // An ordinary click would wait for the button to be enabled. Sending the event goes past that
  // wait and brings up the reason why a scene cannot be added.
  await page.getByRole('button', { name: 'Run a scene', disabled: true }).dispatchEvent('click');
  await expect(page.getByText('This action conflicts with others')).toBeVisible();
  await tap(page, 'OK');
  await tap(page, 'Set a device');
  await expect(page.getByRole('button', { name: 'Bedroom fresh air' })).toBeVisible();
  // The thermostat already has its action, so the picker must leave it out while the fresh air of
  // the same room is still offered.
  await expect(page.getByRole('button', { name: 'Bedroom air', exact: true })).toBeHidden();
  await tap(page, 'Stair light');
  await tap(page, 'is on');
  await expect(editor(page)).toContainText('Turn on Stair light');
  await tap(page, 'Save');

  // "30 minutes before sunset" is stored as an offset of -30, and Repeat as seven ones, one for
  // each day of the week.
  const payload = { time: 'sunset', offsetMinute: -30, oneTime: 0, repeat: [1, 1, 1, 1, 1, 1, 1] };
  await expect.poll(() => stored(app, 'Automation 1')).toMatchObject({ trigger: [{ payload }] });
  // A whole day, so the hour at which the journey starts does not matter.
  await app.passTime(24 * 3600);
  // Read from another device than the one picked: the order for "Bedroom air" shows up in the
  // `AirCondition` part of "Bedroom climate". The chosen 24.5 comes back as the text "24.50".
  await expect
    .poll(payloadOf(app, 'Bedroom climate'))
    .toMatchObject({ AirCondition: { status: 1, workMode: 3, targetTemperature: '24.50' } });
});

journey(
  'closes the curtains at sunset, though a link has led elsewhere in between',
  async ({ open }) => {
    const app = await open({ phone: 'android', home: 'demo', zone: 'Asia/Tokyo' });
    const { page, guest } = app;
    const [curtains, remote] = [await app.device('Curtains'), await app.device('Scene remote')];
    // The level is text, not a number, and lies two levels deep in the payload. Up to 20 seconds
    // are allowed for the curtains to get there.
    const isAt = (Level: string) =>
      expect
        .poll(payloadOf(app, 'Curtains'), { timeout: 20_000 })
        .toMatchObject({ Mode: { 1: { Level } } });
    await create(app, 'Scheduling');
    await tap(page, 'sunset');
    await page.getByRole('switch', { name: 'Repeat' }).check();
    await tap(page, 'Next');
    await tap(page, 'Set a device');
    await tap(page, 'Curtains');
    await expectGoodLook(page, 'how far a curtain opens');
    await tap(page, 'Fully closed');
    await expect(editor(page)).toContainText('Curtains: open to 0%');

    const panel = `homeId=${guest.homeId}&route=SceneSwitch_4gang&deviceId=${remote.id}`;
    // The link arrives while the action is still unsaved, so the panel opens over an editor that
    // has something to lose.
    await app.emit('openUrl', `corvantsh://panel?${panel}`);
    await page.locator('app-scene-key-face').getByRole('button', { name: 'Back' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
    // The curtains are still fully open here, so the 0 at the end can only come from what happens
    // afterwards.
    await isAt('100');
    // Leaves the panel, and the editor underneath must still hold the unsaved action.
    await app.emit('backButton');
    await expect(editor(page)).toContainText('Curtains: open to 0%');
    await tap(page, 'Save');

    await expect
      .poll(() => stored(app, 'Automation 1'))
      .toMatchObject({ action: [{ id: curtains.id }] });
    // Moves on to the event itself and not by a number of seconds, so the journey need not know
    // when the sun sets in its time zone.
    await app.passTime('sunset');
    await isAt('0');
  },
);

journey('changes an action, takes that back, and changes it for good', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  const save = page.getByRole('button', { name: 'Save' });
  await tap(page, 'All');
  await page.getByText('Auto', { exact: true }).click();
  await page.getByRole('button', { name: 'Nobody in bed' }).click();

  await tap(page, 'Turn off Bedside lamp');
  // The button shows the present choice and a tap turns it over, so after "Turn off" the action
  // reads "Turn on Bedside lamp".
  await tap(page, 'Turn off');
  await tap(page, 'Back');
  await expect(save).toBeVisible();

  // From the choice of another kind, back leads to the action with its change.
  await tap(page, 'Turn on Bedside lamp');
  await tap(page, 'Bedside lamp');
  await expect(page.getByRole('button', { name: 'Set a device' })).toBeVisible();
  await app.emit('backButton');
  await tap(page, 'Turn on');
  await tap(page, 'Back');
  await expect(editor(page).getByText('Turn off Bedside lamp')).toBeVisible();
  // Save disappears because the action is again what was stored. It depends on a real difference,
  // not on whether something was touched.
  await expect(save).toBeHidden();

  await tap(page, 'Turn off Bedside lamp');
  await tap(page, 'Bedside lamp');
  // Replaces the lamp by the curtains within the same action, so the stored list must have one
  // entry and no trace of the lamp.
  await tap(page, 'Set a device');
  await tap(page, 'Curtains');
  await page.getByRole('slider').fill('35');
  await tap(page, /^Bedroom presence/);
  await tap(page, 'detect no one for 10 minute');
  // Two minutes are stored as a delay of 120 seconds, next to the state that the trigger waits
  // for.
  await choose(page, 'No one for 2 minute');
  await expectGoodLook(page, 'a trigger');
  await tap(page, 'Back');
  await save.click();
  await expect
    .poll(() => stored(app, 'Nobody in bed'))
    .toMatchObject({
      trigger: [{ payload: { firstAlarm: 0 }, delay: 120 }],
      action: [{ payload: { Level: '35' } }],
    });
});

journey('makes a scene that arms a range, and is told why a lamp cannot join', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  // The lamp goes offline before the picker is opened, so the tap on it meets a device that cannot
  // be set.
  await app.cloud.control('PUT', (await app.device('Bedside lamp')).path, { alive: 0 });
  await create(app, 'Run manually');
  await tap(page, 'Set a device');
  await tap(page, 'Bedside lamp');
  await expect(page.getByRole('alert')).toHaveText('Device Offline');
  // The refusal is a passing message: no dialog opens, and the rest of the picker stays in use.
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(page.getByRole('button', { name: 'Projector' }).first()).toBeVisible();
  await expect(page.getByRole('button', { name: 'Siren' })).toBeHidden();
  await app.emit('backButton');

  await tap(page, 'Arm / Disarm');
  await tap(page, 'Arm');
  await tap(page, 'Customize Night');
  await expect(editor(page)).toContainText('Arm: Night');
  await tap(page, 'Save');
  // The range goes into the record by its number, 2 for "Night", together with `enable: 1` for
  // arming.
  await expect
    .poll(() => stored(app, 'Scene 1'))
    .toMatchObject({ action: [{ classify: 'security', payload: { enable: 1, rangeID: 2 } }] });
});

journey('keeps its place in the page when another tab is chosen', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'large', scenes: 14 });
  const { page } = app;
  await tap(page, 'All');
  const rows = page.locator('app-scene li');
  await expect(rows).toHaveCount(14);
  // Waits for the first card as well as for the rows, so that the layout is there before anything
  // is measured.
  await expect(page.locator('app-scene image-card').first()).toBeVisible();
  const tab = page.getByRole('button', { name: 'Auto', exact: true });
  // Measured from the top of the visible area, so the value changes when the page scrolls and
  // stays equal only if it does not.
  const place = async () => (await tab.boundingBox())!.y;
  await app.swipe(200, 600, { y: -140 }, 100);
  await expect.poll(place).toBeLessThan(200);
  const before = await place();
  await tab.click();
  // The switches tell that the list of the other tab has been drawn. Comparing earlier would miss
  // a jump that comes with the new list.
  await expect(rows.getByRole('switch')).toHaveCount(14);
  expect(await place()).toBe(before);
});
