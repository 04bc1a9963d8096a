/*
 * Works the infrared hub of the demo home from end to end: finding a remote for an appliance,
 * timing it, learning single keys, renaming, moving, replacing and deleting. The steps are taps on
 * the page, while much of the proof comes from elsewhere: `expectInRoom` asks the simulated cloud
 * what the appliances in the room have done. Remotes and timers hang on the hub's id, so the
 * journeys look the hub up by name through `app.device`. Each journey opens its own app; within
 * one, the order of steps matters, since later checks build on the state reached before.
 */
import { type App, expect, journey } from './support/journey.ts';
import { enlargeText, expectGoodLook } from './support/look.ts';

const ROOM = 'Home cinema';

/**
 * No match is chosen here: two buttons of the same name make a click fail, so a caller adds `last`
 * where a name occurs more than once.
 */
const button = ({ page }: App, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });
const heading = ({ page }: App, name: string) => page.getByRole('heading', { name, exact: true });
const notice = ({ page }: App, text: string) =>
  page.locator('toast-widget').getByText(text).first();
const add = ({ page }: App, on: string) =>
  page.locator(on).getByRole('button', { name: 'Add' }).click();
const home = ({ guest }: App) => `homes/${guest.homeId}`;

/**
 * Taps one name after the other, and clears a notice before each tap, so none left by the step
 * before stands in the way.
 */
async function tap(app: App, ...names: (string | RegExp)[]): Promise<void> {
  for (const name of names) {
    await app.clearNotice();
    await button(app, name).click();
  }
}

/** Of the page in front, once the one before it has gone. */
async function menu({ page }: App, entry: string): Promise<void> {
  const bar = page.locator('vob-nav-bar').getByRole('button', { name: 'More' });
  await expect(bar).toHaveCount(1);
  await bar.click();
  await page.getByRole('menuitem', { name: entry }).click();
}

/** What the appliances in the hub's room do. */
async function expectInRoom(app: App, state: Record<string, unknown>): Promise<void> {
  // Takes the first entry of the answer. As long as there is none the value is undefined, which
  // fails the match and lets the poll go on. Fields that `state` leaves out are not compared.
  const seen = async () =>
    Object.values(await app.cloud.control('GET', `${home(app)}/infrared`))[0];
  await expect.poll(seen).toMatchObject(state);
}

/** Its codes come after the panel. */
async function openRemote(app: App, name: string): Promise<void> {
  // The wait begins before the panel opens, or a quick answer would slip by; `finished` then holds
  // until the body is in too.
  const codes = app.page.waitForResponse('**/chip/m2.php');
  await app.openPanel(ROOM, name);
  await (await codes).finished();
}

journey('finds an air conditioner by its brand, tries it out, and uses it', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  // A hub out of its box, of which the library has never heard.
  const payload = { RegistrationCode: `NEW${app.guest.homeId}`, Key: '' };
  await app.cloud.control('PUT', (await app.device('Media remote')).path, { payload });
  await page.reload();
  await app.openPanel(ROOM, 'Media remote');
  await expectGoodLook(page, 'the hub');
  await add(app, 'app-ir-controller');
  await expect(button(app, 'Custom')).toBeVisible();
  await expectGoodLook(page, 'the types of remotes');
  await tap(app, 'AC', 'N');
  await expect(heading(app, 'N')).toBeInViewport();
  await button(app, 'Nordal').last().click();

  await expect(page.getByText('(1/3)')).toBeVisible();
  await expectGoodLook(page, 'a candidate');
  await tap(app, 'Power', 'Power', 'Next remote');
  await expectInRoom(app, { second_a_c: { isOn: true } });
  // The next candidate takes over an appliance that is on, so a single tap on Power must send
  // `off`.
  await tap(app, 'Power');
  await expectInRoom(app, { second_a_c: { isOn: false, key: 'off' } });
  await tap(app, 'Yes');
  await page.getByRole('textbox').fill('Sofa cooling');
  await tap(app, 'Save');

  await page.locator('app-ir-controller').getByText('Sofa cooling').click();
  await expect(heading(app, 'NordalSofa cooling')).toBeVisible();
  await expectGoodLook(page, 'an air conditioner');
  await tap(app, /^Mode/, 'Cooler', 'Cooler');
  // Two air conditioners stand in this room; `a_c` must stay off to show that the codes reach just
  // the one.
  await expectInRoom(app, {
    second_a_c: { isOn: true, key: 'h_s0_26___p0' },
    a_c: { isOn: false },
  });
  await tap(app, /^Vertical/);
  await expectInRoom(app, { second_a_c: { key: '*_*_*_u1_*_*' } });
});

journey('has a timer start the air conditioner', async ({ open }) => {
  const app = await open({ home: 'demo' });
  const { page } = app;
  await app.openPanel(ROOM, 'Cinema cooling');
  await tap(app, 'Timer');
  await add(app, 'app-panel-timer');
  const time = await page.locator('app-panel-timer-detail time').first().innerText();
  const [hours, minutes] = time.split(':').map(Number);
  await tap(app, 'Save');
  await expect(page.getByRole('switch', { name: 'Every day' })).toBeChecked();

  // The page shows local time, while `passTime` is given UTC: two hours east of it, a timer at
  // 07:30 becomes `05:30`. Characters 11 to 15 of the ISO text are the hours and minutes.
  await app.passTime(new Date(new Date().setHours(hours!, minutes)).toISOString().slice(11, 16));
  await expectInRoom(app, { a_c: { isOn: true, key: 'r_s0_26_u0_l0_p0' } });

  // It goes on with the codes of another remote, and ends with it.
  const timers = async () => {
    const { id } = await app.device('Media remote');
    const { things } = await app.cloud.control('GET', home(app));
    const all = Object.values<{ automation?: Record<string, { action?: string }> }>(things).flatMap(
      ({ automation = {} }) => Object.values(automation),
    );
    // A timer belongs to the hub if the hub's id occurs in its action text.
    return all.filter(({ action }) => action?.includes(id)).length;
  };
  expect(await timers()).toBe(1);
  await app.emit('backButton');
  await menu(app, 'Replace the control');
  await expect(page.getByText('(1/3)')).toBeVisible();
  await tap(app, 'Next remote', 'Yes');
  await expect(page.locator('infrared-scheme-card')).toHaveCount(0);
  await tap(app, 'Timer');
  await expect(page.getByRole('switch', { name: 'Every day' })).toBeChecked();
  await app.emit('backButton');
  await menu(app, 'Setting');
  await page.locator('app-equip-detail').getByRole('button', { name: 'More' }).click();
  await tap(app, /^Delete “/, 'OK');
  await expect(page.locator('app-equip-detail')).toHaveCount(0);
  // Reads just once, so the settings page has to be gone first, which marks the end of the
  // deletion.
  expect(await timers()).toBe(0);
});

journey(
  'makes a remote key by key: one is learned, one fails at first, and goes',
  async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'ios' });
    const { page, cloud } = app;
    await app.openPanel(ROOM, 'Media remote');
    await add(app, 'app-ir-controller');
    // Saved with the name already filled in, which is the `Custom Control` sought next.
    await tap(app, 'Custom', 'Save');
    await page.locator('app-ir-controller').getByText('Custom Control').click();
    // This button and the `Start learning` of the next page differ in nothing but their first
    // letter; the exact match keeps them apart.
    await tap(app, 'start learning');
    await page.getByRole('textbox').fill('Stars');
    // The key `Stars` appears when its code has been learned, so the second tap waits for that and
    // then sends it.
    await tap(app, 'Start learning', 'Stars');
    await expectInRoom(app, { selfcode: '101' });

    // From here nobody presses a key to be learned, so the learning must run into its timeout.
    await cloud.control('PUT', `${home(app)}/faults`, { nobodyPresses: true });
    await expect(page.locator('app-infrared-learn')).toHaveCount(0);
    await add(app, 'app-infrared-customize');
    await page.getByRole('textbox').fill('Moon');
    // It has slid in, and takes taps.
    await expect(page.locator('app-infrared-customize')).toBeHidden();
    await tap(app, 'Start learning');
    await expect(page.getByText('Please aim at the infrared transponder')).toBeVisible();
    await expectGoodLook(page, 'learning');
    await app.passTime(60);
    await expect(notice(app, 'Learning timeout')).toBeVisible();
    // The name survives the timeout, so the second try needs no typing.
    await expect(page.getByRole('textbox')).toHaveValue('Moon');
    await cloud.control('PUT', `${home(app)}/faults`, {});
    await tap(app, 'Start learning');
    await expect(button(app, 'Moon')).toBeVisible();

    await menu(app, 'Edit button');
    await tap(app, 'Moon', 'Edit name');
    // Characters with a meaning in HTML must come out as they were typed, on the key as well as in
    // the question before the deletion.
    await page.getByRole('textbox').fill('a<b & c');
    await page.locator('app-infrared-learn').getByRole('button', { name: 'Save' }).click();
    await menu(app, 'Edit button');
    await tap(app, 'a<b & c');
    await expectGoodLook(page, 'what is to become of a key');
    await tap(app, 'Delete');
    const question = page.getByRole('alertdialog');
    await expect(question).toContainText('delete the "a<b & c" button?');
    await question.getByRole('button', { name: 'Delete' }).click();
    await tap(app, 'Save');
    await expect(button(app, 'a<b & c')).toBeHidden();
    await expect(button(app, 'Stars')).toBeVisible();
  },
);

journey('renames a remote, moves it with its hub, and deletes it', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  // The hub's remotes are a JSON text under its id in the `icons` of one room. The other rooms
  // yield `undefined`, which `join` turns into nothing, so `[undefined, '{…}']` becomes `'{…}'`,
  // whichever room the hub is in. If no room has such a text, `JSON.parse` throws.
  const names = async () => {
    const { id } = await app.device('Media remote');
    const { rooms } = await app.cloud.control('GET', home(app));
    const list = rooms.map(({ icons }: { icons: Record<string, string> }) => icons[id]).join('');
    return JSON.parse(list).rooms[0].irDevices.map(({ name }: { name: string }) => name);
  };
  await app.openPanel(ROOM, 'Fan');
  await menu(app, 'Setting');
  await page.getByRole('textbox').fill('Breeze');
  await page.getByRole('textbox').press('Enter');
  await expect.poll(names).toContain('Breeze');

  await page.goto('/');
  await app.openPanel(ROOM, 'Media remote');
  await menu(app, 'Setting');
  await tap(app, /^Device Room/, 'Study');
  await expect(button(app, /^Device Room/)).toContainText('Study');
  // Its remotes are still following it, and hold the page.
  await expect(page.locator('toast-widget .wait')).toHaveCount(0);
  await app.emit('backButton');
  await page.locator('app-ir-controller').getByText('Breeze').click();
  await expect(page.locator('app-midea-fan vob-nav-bar')).toContainText('Study');
  await expect(button(app, 'Swing')).toBeVisible();
  await tap(app, 'Power', 'Swing');
  await expectInRoom(app, { fan: { isOn: true, key: 'swing' } });

  await menu(app, 'Setting');
  await page.locator('app-equip-detail').getByRole('button', { name: 'More' }).click();
  await tap(app, /^Delete “/, 'OK');
  // Deleting closes two pages, the settings and the remote beneath them.
  await expect(page.locator('app-equip-detail, app-midea-fan')).toHaveCount(0);
  await expect(page.locator('app-ir-controller equip-card')).toHaveCount(5);
  expect(await names()).not.toContain('Breeze');
});

journey('works the television from a phone on its side, and mends its remote', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android', landscape: true });
  const { page } = app;
  // Two television pages can be in the document for a while; the last one is in front.
  const key = (name: string) =>
    page.locator('app-television').getByRole('button', { name, exact: true }).last();
  const press = async (...names: string[]) => {
    for (const name of names) await key(name).click();
  };
  await openRemote(app, 'Television');
  // A hundredth may be cut off, which leaves room for fractions of a pixel.
  for (const name of ['Power', 'OK', 'Quieter'])
    await expect(key(name)).toBeInViewport({ ratio: 0.99 });
  await press('Power', 'Louder', 'Number button', '7');
  expect(await app.asked()).toContainEqual(['vibrate', expect.anything()]);
  const television = await page.context().newPage();
  await television.goto(`/television.html?home=${app.guest.homeId}`);
  await expect(television.getByRole('main')).toContainText(/Channel 7\s+Volume 13/);
  await television.close();

  await menu(app, 'Replace the control');
  await expect(heading(app, 'LumeraTV')).toBeVisible();
  await expect(page.getByText('(1/3)')).toBeVisible();
  // The second of three candidates is accepted, which opens a further round of two rather than
  // ending the search.
  await press('Next remote', 'Yes');
  await expect(page.getByText('(1/2)')).toBeVisible();
  await app.emit('backButton');
  // Back leads to the candidate that was accepted, not to the first.
  await expect(page.getByText('(2/3)')).toBeVisible();
  await press('Yes');
  await expect(page.getByText('(1/2)')).toBeVisible();
  await press('Left');
  await expectInRoom(app, { tv: { key: 'left' } });
  await press('Next remote', 'Yes');
  await expect(page.locator('infrared-scheme-card')).toHaveCount(0);
  await expect(heading(app, 'LumeraTelevision')).toBeVisible();

  await menu(app, 'Bad key repair');
  await expect(page.locator('app-television')).toHaveCount(1);
  await expect(heading(app, 'Select the button to fix')).toBeVisible();
  await press('OK');
  await expect(notice(app, 'Learning, please align')).toBeVisible();
  // Not before the notice has gone.
  await press('Back');
  await expect(heading(app, 'Select the button to fix')).toHaveCount(0);
  // The repair is over, so this tap sends what the key has learned.
  await press('OK');
  await expectInRoom(app, { selfcode: '101' });
});

journey('fits every remote on a small phone with large text', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  await app.page.setViewportSize({ width: 320, height: 640 });
  await enlargeText(app.page);
  for (const name of ['Television', 'Streaming box', 'Cinema cooling', 'Fan']) {
    await openRemote(app, name);
    await expectGoodLook(app.page, name);
    await app.emit('backButton');
  }
  await app.openPanel(ROOM, 'Media remote');
  await add(app, 'app-ir-controller');
  await expect(button(app, 'Custom')).toBeVisible();
  await expectGoodLook(app.page, 'the types of remotes');
});
