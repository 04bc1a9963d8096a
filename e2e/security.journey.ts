/*
 * Takes the home's security through its life: ranges, arming, alarms, timers, a scene that arms,
 * and a contact to be called. Journeys start from openSecurity, act through tap and read the page
 * through says, while securityOf shows what the cloud has stored. Other phones, sensors and
 * failures are played either by a second app with the same guest or by orders to the cloud.
 * Control orders work without an account, but cloud.call is used only after signIn. Much of what
 * is checked is that a page hears of changes it didn't make.
 */
import { type App, type Setting, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

type Open = (setting: Setting) => Promise<App>;

const button = ({ page }: App, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });
/**
 * The same text may stand in several places, some of them hidden, so the first visible one counts.
 */
const says = ({ page }: App, text: string) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();
/**
 * The path is completed with the guest's home, so callers name just the part within it.
 */
const order = (app: App, method: 'PUT' | 'POST', what: string, body: object) =>
  app.cloud.control(method, `homes/${app.guest.homeId}/${what}`, body);
const securityOf = async (app: App) =>
  (await app.cloud.control('GET', `homes/${app.guest.homeId}`)).security;

async function tap(app: App, ...names: (string | RegExp)[]): Promise<void> {
  // One after the other, since a press often opens the page on which the next button stands. The
  // notice is cleared each time so that an old one doesn't get in the way, and last() picks one
  // where several buttons share the name.
  for (const name of names) {
    await app.clearNotice();
    await button(app, name).last().click();
  }
}

async function trip(app: App, sensor: string): Promise<void> {
  await app.cloud.control('POST', `${(await app.device(sensor)).path}/operate`, { firstAlarm: 1 });
}

async function openSecurity(open: Open, setting: Setting = {}): Promise<App> {
  // The setting comes after the demo home, so a caller can replace that too.
  const app = await open({ home: 'demo', ...setting });
  await app.reachesHome();
  // The header leads nowhere while the road is still being opened.
  await expect(async () => {
    // The whole block is repeated until it passes. The address is looked at first, so that a press
    // that worked late isn't followed by another. The short wait leaves room for a new try.
    if (!app.page.url().endsWith('/security')) await button(app, /^Security:/).click();
    await expect(app.page).toHaveURL(/\/security$/, { timeout: 2000 });
  }).toPass();
  return app;
}

journey('arms the home, stops its alarm and disarms it, on two phones', async ({ open }) => {
  // Two apps run at once, which takes a busy machine the whole of the usual time.
  journey.slow();
  const one = await openSecurity(open);
  // The same guest on a second phone, so both apps look at one home.
  const other = await openSecurity(open, { guest: one.guest, phone: 'ios' });
  await expectGoodLook(one.page, 'the disarmed home');
  await tap(one, 'Arm', /Night/);
  for (const app of [one, other]) await says(app, 'Your home is under armed');
  await expect(other.page.locator('.guard')).toContainText('Night');
  await expectGoodLook(other.page, 'the armed home');

  await trip(one, 'Door contact');
  for (const { page } of [one, other]) {
    await expect(page.getByRole('dialog')).toContainText('From 1F·Hallway Door contact');
  }
  // The flag is 0 while the siren sounds and becomes 1 when it is silenced.
  expect((await one.device('Siren')).payload).toMatchObject({ SilentFlag: 0 });
  // Stopped on the second phone, yet the dialog has to close on both.
  await other.page.getByRole('dialog').getByRole('button', { name: 'Stop alarm' }).click();
  for (const { page } of [one, other]) await expect(page.getByRole('dialog')).toBeHidden();
  await expect.poll(() => one.device('Siren')).toMatchObject({ payload: { SilentFlag: 1 } });

  await tap(other, 'Disarm');
  await says(one, 'Disarmed');
  await tap(one, 'Alarm Log');
  // The log has the latest first: the disarming, and below it the alarm that came before.
  await expect(one.page.getByRole('listitem').nth(0)).toContainText('By user via app');
  await expect(one.page.getByRole('listitem').nth(1)).toContainText('1F·Hallway Door contact');
  await expectGoodLook(one.page, 'the alarm log');
});

journey('makes a range of its own, and a scene that arms it', async ({ open }) => {
  const app = await openSecurity(open);
  const { page } = app;
  await tap(app, 'Custom Arm Range', 'Add');
  await page.getByRole('textbox', { name: 'Name' }).fill('Cooking');
  await page.getByRole('checkbox', { name: 'Smoke detector' }).check();
  await expectGoodLook(page, 'a range');
  await tap(app, 'Save');
  await expect(button(app, 'Cooking')).toBeVisible();
  const { id } = await app.device('Smoke detector');
  // The new range comes third, after the two that were there. An array must match in full, so no
  // other sensor may be in it.
  expect((await securityOf(app)).range[2]).toMatchObject({ name: 'Cooking', deviceList: [id] });

  await tap(app, 'Back');
  await tap(app, 'Automatic Arm and Disarm', /^Arm when scene/, /Unbind/);
  await page.getByRole('radio', { name: 'Cooking' }).click();
  await says(app, 'Bound with Cooking');
  await expectGoodLook(page, 'the scenes that arm');

  // Another phone deletes the range, and then a key on the wall runs the scene.
  const { cloud, guest } = app;
  // Skips the first two ranges and takes the id of the one just made.
  const [, , { rangeId }] = (await securityOf(app)).range;
  const { homeId } = guest;
  // The calls below go through the cloud's ordinary services as the user, which needs a signed-in
  // account.
  await cloud.signIn(guest.userName, guest.password);
  await cloud.call('DELETE', 'automation-management/security-service/range', { homeId, rangeId });
  await says(app, 'Range deleted');
  const { scenes } = await cloud.control('GET', `homes/${homeId}`);
  // A scene carries its action as JSON within JSON, so quotes, backslashes and a colon can stand
  // between key and value, and \W+ takes them all. The \b at the end keeps an id of 12 from
  // matching 123.
  const arming = RegExp(`rangeID\\W+${rangeId}\\b`);
  const isMeant = (scene: object) => arming.test(JSON.stringify(scene));
  const { id: autoId } = scenes.find(isMeant);
  // The scene still points to the deleted range. Running it must not pass for protection, nor fall
  // back on the whole house.
  await cloud.call('POST', 'automation-management/scene-execute-service', { homeId, autoId });
  await tap(app, 'Back', 'Back');
  await says(app, 'Your home isn’t protected');
  await expect(page.locator('.guard')).not.toContainText('The whole house');
});

journey(
  'edits one range on two phones, and asks before an empty one is armed',
  async ({ open }) => {
    journey.slow();
    const one = await openSecurity(open);
    const other = await openSecurity(open, { guest: one.guest });
    // Both phones open the range before either saves, so both edits start from the same list.
    for (const app of [one, other]) await tap(app, 'Custom Arm Range', 'Night');
    await one.page.getByRole('checkbox', { name: 'Smoke detector' }).check();
    await other.page.getByRole('checkbox', { name: 'Motion sensor' }).check();
    for (const app of [one, other]) {
      // The second save comes from a phone that didn't tick the first one's sensor. Both must be
      // stored, so a save may not simply overwrite the list.
      await tap(app, 'Save');
      await expect(app.page).toHaveURL(/security\/scope$/);
    }
    const [smoke, motion] = [await one.device('Smoke detector'), await one.device('Motion sensor')];
    const { range } = await securityOf(one);
    const night = range.find(({ name }: { name: string }) => name === 'Night');
    expect(night.deviceList).toEqual(expect.arrayContaining([smoke.id, motion.id]));

    await one.cloud.signIn(one.guest.userName, one.guest.password);
    const { homeId } = one.guest;
    // The list has an entry, but no device has that id, so the range is empty in effect though not
    // in length.
    const empty = { homeId, rangeId: night.rangeId, name: 'Night', deviceList: ['gone'] };
    await one.cloud.call('PUT', 'automation-management/security-service/range', empty);
    await one.page.locator('app-scope').getByRole('button', { name: 'Back' }).click();
    await tap(one, 'Arm');
    await expect(one.page.getByRole('dialog')).toContainText('No sensor left');
    await expectGoodLook(one.page, 'the ranges to arm');
    await tap(one, /Night/);
    await expect(one.page.getByRole('alertdialog')).toContainText('No sensors in this range');
    // The question alone has armed nothing; that takes the Arm button in the dialog.
    expect((await securityOf(one)).enable).toBe(0);
    await one.page.getByRole('alertdialog').getByRole('button', { name: 'Arm' }).click();
    await says(one, 'Your home isn’t protected');
    await expectGoodLook(one.page, 'a home that nobody watches');
    await one.shot('security-nothing-watched');
  },
);

// Kolkata is five and a half hours ahead of UTC, so a timer just after midnight falls on the day
// before in the cloud, and shifting by whole hours would give wrong minutes.
journey('guards Monday night by a timer, in a half-hour zone', async ({ open }) => {
  const app = await openSecurity(open, { zone: 'Asia/Kolkata' });
  const { page } = app;
  const timer = { homeId: app.guest.homeId, oneTime: 0, rangeId: 999, enable: 1 };
  await app.cloud.signIn(app.guest.userName, app.guest.password);
  // Monday 00:15 on the phone is Sunday evening in UTC.
  const times = { enableTime: '18:45', disableTime: '', repeat: [0, 0, 0, 0, 0, 0, 1] };
  // Stored in UTC as 18:45 with the last day set, Sunday, as the week begins with Monday. The
  // phone adds 5:30 and must show Monday 00:15.
  await app.cloud.call('POST', 'automation-management/security-service/timer', {
    ...timer,
    ...times,
  });

  // The time offered for disarming is accepted as it stands, and the list later shows it as 12:00.
  await tap(app, 'Automatic Arm and Disarm', 'Timer', /Every Mon.*00:15/, /^Disarm No timer/, 'OK');
  await tap(app, /^Repeat/);
  await page.getByRole('radio', { name: 'Working Day', exact: true }).check();
  await tap(app, 'OK');
  await expect(button(app, /^Repeat/)).toContainText('Working days');
  await expectGoodLook(page, 'a timer');
  await tap(app, 'Save');
  await expect(button(app, /Working days.*00:15.*12:00/)).toBeVisible();
  // Monday to Friday at 00:15 becomes Sunday to Thursday at 18:45 in UTC: the first four days and
  // the last. Disarming at 12:00 becomes 06:30.
  expect((await securityOf(app)).timer).toMatchObject([
    { enableTime: '18:45', disableTime: '06:30', repeat: [1, 1, 1, 1, 0, 0, 1] },
  ]);
  await expectGoodLook(page, 'the timers');

  await order(app, 'PUT', 'faults', { refusesSecurity: true });
  // A plain click, because uncheck() would itself fail when the switch doesn't stay off, and
  // staying on is what's wanted here.
  await page.getByRole('switch').click();
  await says(app, 'The gateway is offline');
  await expect(page.getByRole('switch')).toBeChecked();

  await tap(app, 'Back');
  await expect(page).toHaveURL(/auto-security$/);
  await page.locator('app-auto-security').getByRole('button', { name: 'Back' }).click();
  // The clock is set to a Sunday in UTC, 45 minutes before the timer is due. Time then passes to
  // 18:45, when it arms, and on to 06:30, when it disarms.
  await order(app, 'POST', 'clock', { set: '2026-03-01T18:00Z' });
  await app.passTime('18:45');
  await says(app, 'Your home is under armed');
  await app.passTime('06:30');
  await says(app, 'Disarmed');
});

journey('is told when the siren can not be reached, or the gateway refuses', async ({ open }) => {
  const app = await openSecurity(open);
  const dialog = app.page.getByRole('dialog');
  const stop = dialog.getByRole('button', { name: 'Stop alarm' });
  const notice = dialog.getByText('Fail to communicate to gateway');
  await tap(app, 'Arm', 'The whole house');
  await says(app, 'Your home is under armed');
  await trip(app, 'Smoke detector');

  // Two failures in turn: first the gateway refuses, then the broker can't be reached. The user
  // gets the same notice, and the siren's flag must still be 0 after both.
  await order(app, 'PUT', 'faults', { refusesSecurity: true });
  await stop.click();
  await expect(notice).toBeVisible();
  await order(app, 'PUT', 'broker', { reachable: false });
  await stop.click();
  await expect(notice).toBeVisible();
  expect((await app.device('Siren')).payload).toMatchObject({ SilentFlag: 0 });

  // The page goes through the cloud, which needs no broker.
  await order(app, 'PUT', 'faults', {});
  // Ignore closes the dialog but not the alarm, so the page behind it still offers to stop it.
  await dialog.getByRole('button', { name: 'Ignore' }).click();
  await expect(dialog).toBeHidden();
  await expectGoodLook(app.page, 'the home in alarm');
  await tap(app, 'Stop alarm');
  await says(app, 'Your home is under armed');
});

journey(
  'tells only what it can know: by another road, or as the last that was told',
  async ({ open }) => {
    const app = await openSecurity(open, { phone: 'android' });
    const { page } = app;
    await tap(app, 'Arm', 'The whole house');
    await says(app, 'Your home is under armed');
    // The usual road is cut before somebody else disarms the home, so the app has to learn of it
    // in another way.
    await order(app, 'PUT', 'broker', { reachable: false });
    await app.cloud.signIn(app.guest.userName, app.guest.password);
    const disarm = { homeId: app.guest.homeId, enable: 0, rangeId: 999 };
    await app.cloud.call('POST', 'automation-management/security-service/enable', disarm);
    await says(app, 'Disarmed');

    await app.changePhone({ connection: 'none' });
    // The alarm begins while the phone has no network. The page can't know, and so has to call its
    // state the last known and give its time.
    await order(app, 'POST', 'alarm', { id: (await app.device('Smoke detector')).id });
    await says(app, 'Last known: disarmed');
    await says(app, 'Your phone has no network');
    await expect(page.locator('.guard')).toContainText(/\d:\d\d/);
    await expectGoodLook(page, 'a home that can not be asked');
    await app.shot('security-last-known');

    // Nobody touches the page: with the network back, the app must find the alarm by itself.
    await app.changePhone({ connection: 'wifi' });
    await expect(page.getByRole('dialog')).toContainText('Smoke detected');
  },
);

journey('comes back to an alarm that began in the background', async ({ open }) => {
  const app = await openSecurity(open, { phone: 'ios' });
  await tap(app, 'Arm', 'The whole house');
  await says(app, 'Your home is under armed');
  await app.emit('pause');
  // The broker is away while the sensor trips and back before the app wakes. The message is
  // missed, so the app has to ask for the state when it resumes.
  await order(app, 'PUT', 'broker', { reachable: false });
  await trip(app, 'Smoke detector');
  await order(app, 'PUT', 'broker', { reachable: true });
  await app.emit('resume');
  await expect(app.page.getByRole('dialog')).toContainText('Smoke detected');
});

journey('has an alarm call a contact', async ({ open }) => {
  const app = await openSecurity(open, { phone: 'android' });
  const { page } = app;
  // Derived from the guest's own number by changing the first three digits, so it differs from
  // that number and from those of guests with other endings.
  const phone = `150${app.guest.telephone.slice(3)}`;
  await tap(app, 'Alarm Settings', 'Telephone alarm');
  await page.getByRole('switch').check();
  await tap(app, /Emergency contact/);
  await page.getByRole('textbox', { name: 'Phone number' }).fill(phone);
  await tap(app, 'Send code');
  const sms = async () => (await app.cloud.control('GET', `sms/${phone}`)).code;
  // The code exists only once the app's request has arrived, so it is awaited here and then read
  // again for the field.
  await expect.poll(sms).toBeTruthy();
  await page.getByRole('textbox', { name: 'Verification code' }).fill(await sms());
  await tap(app, 'Next');
  await page.getByRole('textbox', { name: 'My name' }).fill('Anna');
  await page.getByRole('textbox', { name: 'Home name' }).fill('Maple');
  await tap(app, 'Done');
  await expect(button(app, /Anna/)).toContainText(phone, { timeout: 10_000 });
  await expectGoodLook(page, 'the telephone alarm');

  await app.emit('backButton');
  await expect(page).toHaveURL(/security\/alarm$/);
  // The entry must be equal as a whole, not just contain these fields.
  expect((await securityOf(app)).action).toContainEqual({ type: 2, enable: 1 });
});
