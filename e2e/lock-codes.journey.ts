/*
 * Drives the pages of the locks through the small helpers at the top: temporary codes, the second
 * password and the sleep period. Results are checked in three places: what the page shows, what
 * the cloud keeps, and what the app asked of the phone, read with lastAsked. Held answers, faults
 * and a lost connection are set up before the press they should affect, so their order matters.
 */
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

/**
 * Where several buttons bear the name, last() takes the one latest in the document. With a RegExp
 * as name, exact has no effect, so /^Front door/ also matches a button whose name goes on after
 * that.
 */
const button = (app: App, name: string | RegExp) =>
  app.page.getByRole('button', { name, exact: true }).last();
const press = async (app: App, name: string | RegExp) => {
  // Clearing after the click instead could wipe the very notice that this press brings.
  await app.clearNotice();
  await button(app, name).click();
};
const field = (app: App, name: string) => app.page.getByLabel(name, { exact: true }).last();
const heading = (app: App, name: string) => app.page.getByRole('heading', { name, exact: true });
/**
 * exact matters for the option: without it, '2 day' would also match a name such as '12 day'.
 */
const turn = (app: App, wheel: string, name: string) =>
  app.page.getByRole('listbox', { name: wheel }).getByRole('option', { name, exact: true }).click();

/**
 * Searches from the end, so the latest of several calls counts. It gives undefined while the app
 * hasn't asked yet, which lets expect.poll try again.
 */
async function lastAsked(app: App, what: string): Promise<unknown> {
  return (await app.asked()).findLast(([name]) => name === what)?.[1];
}

/** The lock of this type, as it is in the house. */
async function lockOf(app: App, type: string) {
  // Reads the home anew at each call, so that polling lockOf sees what was saved meanwhile.
  const { things } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  const all = Object.values<{ lock?: { id: string; type: string } }>(things);
  return all.find(({ lock }) => lock?.type === type)!.lock!;
}

async function openPasswords(app: App, room: string, lock: string): Promise<void> {
  await app.openPanel(room, lock);
  await press(app, 'Temporary Password');
  // Needs a lock without codes: the wait is for the empty list, and a lock that already had one
  // would fail here.
  await expect(heading(app, 'No information')).toBeVisible();
}

async function openSetting(app: App, room: string, lock: string, row: string): Promise<void> {
  await app.openPanel(room, lock);
  await app.page.locator('device-dropdown-menu').getByRole('button').click();
  await app.page.getByRole('menuitem', { name: 'Setting' }).click();
  await press(app, row);
  await expect(heading(app, row)).toBeVisible();
}

for (const phone of ['android', 'ios'] as const) {
  journey(
    `shows a code also to who presses Back while it is made, on ${phone}`,
    async ({ open }) => {
      const app = await open({ home: 'demo', phone });
      await openPasswords(app, 'Living room', 'Front door');
      await press(app, 'Add');
      await press(app, 'Random');
      // The hold is in place before Confirm, so both presses of Back fall while the code is still
      // being made.
      const letThrough = await app.hold(/lock-temporarykey-service/);
      await press(app, 'Confirm');
      for (let presses = 0; presses < 2; presses++) {
        // On ios a click at a bare point takes the place of the event. Unlike a locator's click,
        // it doesn't wait for a button to be ready there.
        if (phone === 'android') await app.emit('backButton');
        else await app.page.mouse.click(24, 30);
      }
      letThrough();
      await expect(heading(app, 'Temporary Password1 created')).toBeVisible();
      await expect(app.page.getByRole('alertdialog')).toHaveCount(0);
    },
  );
}

journey(
  'makes and shares a six-digit code, deletes another, and lets the first expire',
  async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'android', clock: true });
    const { page } = app;
    await openPasswords(app, 'Living room', 'Front door');
    await press(app, 'Add');
    await field(app, 'Set temporary password').fill('482916');
    await expect(field(app, 'Name')).toHaveValue('Temporary Password1');
    await expectGoodLook(page, 'a new password');
    await press(app, 'Confirm');
    await expect(heading(app, 'Temporary Password1 created')).toBeVisible();
    await press(app, 'Share');
    await expect
      .poll(() => lastAsked(app, 'share'))
      .toContain('482916. It is valid in 15 minutes.');
    // The digits must not get into the address or history.state, which can outlast the page that
    // shows them.
    expect(await page.evaluate(() => location.href + JSON.stringify(history.state))).not.toContain(
      '482916',
    );
    await press(app, 'Done');

    await press(app, 'Add');
    await expect(field(app, 'Name')).toHaveValue('Temporary Password2');
    // Repeats the first code's digits, which brings the refusal below. The form stays as filled:
    // the random code that follows still gets the name Dog walker and the 2 day.
    await field(app, 'Set temporary password').fill('482916');
    await field(app, 'Name').fill('Dog walker');
    await press(app, /^Term of validity/);
    await turn(app, 'Term of validity', '2 day');
    await press(app, 'OK');
    await press(app, 'Confirm');
    await app.hears('Password already exists');
    await press(app, 'Random');
    await press(app, 'Confirm');
    await expect(heading(app, 'Dog walker created')).toBeVisible();
    await press(app, 'Copy');
    await app.hears('Copy Success');
    expect(await lastAsked(app, 'copy')).toMatch(/: \d{6}\. It is valid in 2 day\./);

    await app.emit('backButton');
    await expect(heading(app, 'Dog walker')).toBeVisible();
    await expect(page.getByText('Activated', { exact: true })).toHaveCount(2);
    await expectGoodLook(page, 'the list of passwords');

    await press(app, 'Delete Dog walker');
    await press(app, 'OK');
    await expect(heading(app, 'Dog walker')).toBeHidden();
    await expect(heading(app, 'Temporary Password1')).toBeVisible();
    await app.cloud.signIn(app.guest.telephone, app.guest.password);
    const { id: serialNo } = await lockOf(app, 'Lock_K241');
    const kept = await app.cloud.call('GET', 'lock-management/lock-temporarykey-service', {
      serialNo,
      homeId: app.guest.homeId,
    });
    // toMatchObject compares the length of arrays too, so this also tells that Dog walker is gone
    // from the cloud and not just from the page.
    expect(kept.body).toMatchObject([{ alias_temp_pwd: 'Temporary Password1' }]);

    // Cloud and page have separate clocks, so both go ahead by 16 × 60,000 = 960,000 ms, a minute
    // more than the 15 for which the code is valid. Moving just one would leave them at odds about
    // whether it has expired.
    await app.cloud.control('PUT', `accounts/${app.guest.telephone}/clock`, {
      ahead: 16 * 60_000,
    });
    await page.clock.setSystemTime(Date.now() + 16 * 60_000);
    await app.emit('backButton');
    await press(app, 'Temporary Password');
    await expect(heading(app, 'No information')).toBeVisible();
  },
);

journey(
  'makes one code, though the cloud’s answer is lost, and none that the lock refuses',
  async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'android' });
    const SERVICE = 'lock-management/lock-temporarykey-service';
    await openPasswords(app, 'Garden', 'Garden gate');
    await press(app, 'Add');
    await field(app, 'Set temporary password').fill('4829160357');
    // The fault loses the answer, not the request: the cloud keeps a code while the app hears
    // nothing of it. The app needs time to find that out, hence the 20 seconds below, and the
    // length of 1 shows that it made no second code.
    await app.cloud.control('POST', `accounts/${app.guest.telephone}/faults`, {
      operation: `POST ${SERVICE}`,
      lost: true,
    });
    await press(app, 'Confirm');
    await expect(heading(app, 'Temporary Password1 created')).toBeVisible({ timeout: 20_000 });
    const { id: serialNo } = await lockOf(app, 'Lock_K481');
    const kept = await app.cloud.call('GET', SERVICE, { serialNo, homeId: app.guest.homeId });
    expect(kept.body).toHaveLength(1);

    // The cloud takes the same digits again, and the lock doesn't.
    await press(app, 'Done');
    await press(app, 'Add');
    await field(app, 'Set temporary password').fill('4829160357');
    await press(app, 'Confirm');
    await app.hears('Password already exists');
    await press(app, 'Random');
    await press(app, 'Confirm');
    await expect(heading(app, 'Temporary Password2 created')).toBeVisible();
  },
);

journey('has the platform make a code, and is told how to clear it', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios', landscape: true });
  await openPasswords(app, 'Garage', 'Garage door');
  await press(app, 'Add');
  await field(app, 'Name').fill('Babysitter');
  await press(app, 'Confirm');
  await expect(heading(app, 'Babysitter created')).toBeVisible();
  await expect(app.page).toHaveURL(/subHome\/add-password-success/);
  const { endTime } = (await lastAsked(app, 'createOfflinePassword')) as { endTime: string };
  // The end must fall on a whole minute and carry the offset +08:00. Date.parse heeds the offset,
  // so the difference holds in whatever zone the test runs: less than 3,600,000 ms, one hour.
  expect(endTime).toMatch(/:00\+08:00$/);
  expect(Date.parse(endTime) - Date.now()).toBeLessThan(3_600_000);
  await press(app, 'Done');
  await press(app, 'Delete Babysitter');
  await press(app, 'OK');
  // Confirming the deletion doesn't take this code off the list: the user is given ten digits to
  // enter on the lock, and Babysitter is still there after 'Get it'.
  await expect(app.page.getByText(/Enter on the lock“\d{10}”/)).toBeVisible();
  await press(app, 'Get it');
  await expect(heading(app, 'Babysitter')).toBeVisible();
});

journey('hands a code to a lock of the platform once that is online', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  await openPasswords(app, 'Garden house', 'Wine cellar');
  await press(app, 'Add');
  await field(app, 'Set temporary password').fill('048291');
  await app.changePhone({ internet: false });
  await press(app, 'Confirm');
  await app.hears('can’t tell yet');
  await app.changePhone({ internet: true });
  // The form has kept its digits through the failed try, so a second Confirm is enough.
  await press(app, 'Confirm');
  await expect(heading(app, 'Temporary Password1 created')).toBeVisible();
  // The six digits go out as text with a 1 in front: 048291 becomes 1048291 and keeps its zero.
  // The minutes are text as well.
  expect(await lastAsked(app, 'createOnlinePassword')).toMatchObject({
    password: '1048291',
    minutes: '15',
  });
  await press(app, 'Done');
  await press(app, 'Delete Temporary Password1');
  await press(app, 'OK');
  await expect(heading(app, 'No information')).toBeVisible();
});

journey('sets the second password, forgets it, and resets it by SMS', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios' });
  // Serves both the first setting and the reset by SMS. It confirms with 0000 first to see the
  // mismatch refused, so the digits passed in must be others.
  const choose = async (digits: string) => {
    await field(app, 'Set password to protect your home').fill(digits);
    await field(app, 'Password confirm').fill('0000');
    await expect(app.page.getByText('Not same!')).toBeVisible();
    await expect(button(app, 'Confirm')).toBeDisabled();
    await field(app, 'Password confirm').fill(digits);
    await press(app, 'Confirm');
    await app.hears('Success to add');
    await expect(heading(app, 'Password on')).toBeHidden();
  };
  await openSetting(app, 'Living room', 'Front door', 'Safety settings');
  await press(app, 'Set new password');
  await choose('2468');
  await expect(button(app, 'Password off')).toBeVisible();
  await expect(app.page.getByRole('switch', { name: 'Face ID' })).not.toBeChecked();
  await expectGoodLook(app.page, 'the safety settings');

  await app.page.goto('/');
  await press(app, /^Front door/);
  await press(app, 'Forgot password?');
  await expect(heading(app, 'Forget password')).toBeVisible();
  const { code } = await app.cloud.control('GET', `sms/${app.guest.telephone}`);
  await field(app, 'Enter verification code').fill(code);
  await choose('1357');
  await press(app, /^Front door/);
  await field(app, 'Lock safe password').fill('1357');
  await press(app, 'Confirm');
  await expect(heading(app, 'Front door')).toBeVisible();
});

journey('lets a finger stand in for the second password', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  await openSetting(app, 'Living room', 'Front door', 'Safety settings');
  await press(app, 'Set new password');
  await field(app, 'Set password to protect your home').fill('2468');
  await field(app, 'Password confirm').fill('2468');
  await press(app, 'Confirm');
  await app.hears('Success to add');
  await app.page.getByRole('switch', { name: /finger/i }).click();

  await app.page.goto('/');
  await expect(button(app, /^Front door/)).toBeVisible();
  // While the phone doesn't vouch for its owner, the tap ends at home again. With 'yes' the same
  // tap opens the lock, and no digits are filled in either time.
  await app.changePhone({ answers: { owner: 'never' } });
  await press(app, /^Front door/);
  await press(app, 'OK');
  await expect(app.page).toHaveURL(/myHome/);
  await app.changePhone({ answers: { owner: 'yes' } });
  // So soon after the first, a card takes a tap for a slip of the finger.
  await app.page.waitForTimeout(500);
  await press(app, /^Front door/);
  await expect(heading(app, 'Front door')).toBeVisible();
});

/**
 * Returns once the button shows 23:15, which is the page's word only. Whether the cloud or the
 * platform got the time is left to the caller to check.
 */
async function sleepFrom23(app: App, room: string, lock: string): Promise<void> {
  await openSetting(app, room, lock, 'Hibernation settings');
  await app.page.getByRole('switch', { name: 'Sleep switch' }).click();
  await press(app, /^Sleep start time/);
  await turn(app, 'hour', '23');
  await turn(app, 'min', '15');
  await press(app, 'Confirm');
  await expect(button(app, /^Sleep start time/)).toContainText('23:15');
}

journey('lets the video lock sleep through the night', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  await sleepFrom23(app, 'Garden', 'Garden gate');
  // The cloud keeps times eight hours behind those shown: 23:15 becomes 15:15, and by the same
  // step 22:30 is 06:30 in the morning. It is polled because the page may show the new time before
  // the cloud has it.
  await expect
    .poll(() => lockOf(app, 'Lock_K481'))
    .toMatchObject({ Sleep: 1, startTime: '15:15', endTime: '22:30' });
  await app.hears('Success to edit');
  await expectGoodLook(app.page, 'the sleep period');
});

journey('lets a lock of the platform sleep, by the clock of a phone in India', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios', zone: 'Asia/Kolkata' });
  await sleepFrom23(app, 'Garage', 'Garage door');
  // Asked once, without a poll: the call must have been made by the time the page shows 23:15.
  expect(await lastAsked(app, 'setSleepWindow')).toMatchObject({ time: '142d061e00' });
  await app.hears('Success to edit');
  // A change that fails must not stay on the page: the switch has to go back to on after the tap.
  await app.changePhone({ internet: false });
  await app.page.getByRole('switch', { name: 'Sleep switch' }).click();
  await app.hears('Fail to edit');
  await expect(app.page.getByRole('switch', { name: 'Sleep switch' })).toBeChecked();
});

journey('keeps a code in the pane while somebody rings at another door', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android', landscape: true });
  const { page } = app;
  await openPasswords(app, 'Living room', 'Front door');
  await press(app, 'Add');
  await field(app, 'Set temporary password').fill('482916');
  // A card would put its panel there.
  await page.locator('main equip-card .face').first().click();
  // This journey never presses Confirm. The tapped card raises a question over the unfinished
  // code, and OK makes the code instead of dropping it.
  await press(app, 'OK');
  await expect(heading(app, 'Temporary Password1 created')).toBeVisible();

  const { id } = await app.device('Guest room door');
  const ring = { eventType: 'remote_unlock', devId: `iot-${id}` };
  // The ring puts another door's panel in front of the code. Back must take that panel away and
  // uncover the same digits; the link further down is put to the same test.
  await app.emit('TuyaPushMessageDidReceived', ring);
  await expect(page).toHaveURL(/\/device\/lock;/);
  await expect(heading(app, 'Guest room door')).toBeVisible();
  await app.emit('backButton');
  await expect(heading(app, 'Guest room door')).toHaveCount(0);
  await expect(page.locator('.code')).toHaveText('482916');

  const link = `corvantsh://panel?homeId=${app.guest.homeId}&deviceId=${id}`;
  await app.emit('openUrl', link);
  await expect(heading(app, 'Guest room door')).toBeVisible();
  await app.emit('backButton');
  await expect(heading(app, 'Guest room door')).toHaveCount(0);
  await expect(page.locator('.code')).toHaveText('482916');
});
