/*
 * Takes a fingerprint through its life in the app: it is added at a lock, given to a user and,
 * depending on the journey, made a duress key or left while its owner is renamed and deleted. The
 * first journey also reads the cloud's records, so that a page that only looks right isn't enough.
 * The second plays the phone's part itself by emitting the event of a learned key. The helpers
 * depend on the page in front: addUser starts at the lock's panel, giveKey at the page of one key,
 * and goBack is told where it must land. A user has to be added before a key can be given to them.
 */
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

/**
 * When several buttons share a name the last in the document is taken, as a click on more than one
 * match would fail. The exact flag counts for strings only; a regular expression matches wherever
 * its pattern does.
 */
const button = (app: App, name: string | RegExp) =>
  app.page.getByRole('button', { name, exact: true }).last();

/** From the page that is shown, to the one of this title. */
async function goBack(app: App, title: string): Promise<void> {
  await app.emit('backButton');
  // Without this wait the next step could look for its button while the page being left is still
  // in front.
  await expect(app.page.getByRole('heading', { name: title, exact: true })).toBeVisible();
}

/**
 * Ends with the click on Save and doesn't wait for its outcome, so the caller has to expect the
 * key's new line itself.
 */
async function giveKey(app: App, user: string): Promise<void> {
  await button(app, /^Assign user/).click();
  await app.page.getByRole('checkbox', { name: user }).check();
  await expectGoodLook(app.page, 'the choice of a user');
  await button(app, 'OK').click();
  await button(app, 'Save').click();
}

/**
 * Leaves the list of users in front, with the new name in it; the caller goes back to the panel
 * from there.
 */
async function addUser(app: App, name: string): Promise<void> {
  await button(app, 'Lock User').click();
  await button(app, 'Add').click();
  await app.page.getByRole('textbox', { name: 'User name' }).fill(name);
  await button(app, 'Save').click();
  await expect(button(app, name)).toBeVisible();
}

journey(
  'enrols a fingerprint, names it, gives it away and makes it a duress key',
  async ({ open }) => {
    // Triples the time limit, because single waits below may already take 20 and 10 seconds.
    journey.slow();
    const app = await open({ home: 'demo', phone: 'android' });
    const { page } = app;
    const lock = await app.device('Garden gate');
    const where = { serialNo: lock.id, homeId: app.guest.homeId };
    // Each call reads the state of that moment, so it can be compared before and after a step. The
    // body is returned as it comes: the list of keys is JSON text that still has to be parsed, the
    // duress alarm is an object already.
    const inCloud = async (what: string) =>
      (await app.cloud.call('GET', `lock-management/${what}-service`, where)).body;
    await app.openPanel('Garden', 'Garden gate');
    await addUser(app, 'Nanny');
    await goBack(app, 'Garden gate');

    await button(app, 'Keys').click();
    await button(app, /^Fingerprint/).click();
    await button(app, 'Add').click();
    await expect(page.getByText(/It has been registered \d times/)).toBeVisible();
    // A key without an owner has a line that ends in Unassigned. It may take up to 20 seconds to
    // appear, as the lock first has to finish registering the finger.
    await button(app, /Unassigned$/).click({ timeout: 20_000 });
    await page.getByRole('textbox', { name: 'Fingerprint alias' }).fill('Little finger');
    await page.keyboard.press('Enter');
    await expect(page.getByText('Success to edit').first()).toBeVisible();
    await giveKey(app, 'Nanny');
    await expect(button(app, /^Little finger.*Nanny$/)).toBeVisible();
    // The new key is expected at the end of the list. Its id is kept, since the duress alarm
    // further down must point to this very key.
    const key = JSON.parse(await inCloud('lock-user-key')).at(-1);
    expect(key).toMatchObject({ source: '8', alias: 'Little finger', lockUserName: 'Nanny' });
    await goBack(app, 'Keys');
    await expectGoodLook(app.page, 'the kinds of keys');
    await goBack(app, 'Garden gate');

    await button(app, 'More').click();
    await page.getByRole('menuitem', { name: 'Setting' }).click();
    await button(app, 'Alert settings').click();
    await page.getByRole('switch', { name: 'Alert settings' }).click();
    await button(app, /^Add duress Fingerprint/i).click();
    await page.getByRole('radio', { name: 'Little finger' }).check();
    await expectGoodLook(app.page, 'the choice of a duress key');
    await button(app, 'Next').click();
    // Keeps the guest's number from its fourth character on and puts 159 before it, so the number
    // depends on the guest of this run.
    const phone = `159${app.guest.telephone.slice(3)}`;
    await page.getByRole('textbox', { name: 'Phone number' }).fill(phone);
    // The wait begins before the click, or a quick answer could pass unseen. Only after that
    // answer is the code fetched from the simulated cloud.
    const sent = page.waitForResponse(/verification-code-service/);
    await button(app, 'Send code').click();
    await sent;
    const { code } = await app.cloud.control('GET', `sms/${phone}`);
    await page.getByRole('textbox', { name: 'Verification code' }).fill(code);
    await button(app, 'Next').click();
    await page.getByRole('textbox', { name: 'Home name' }).fill('MapleStreet');
    await button(app, 'Done').click();
    await expect(button(app, /Nanny's duress fingerprint/)).toContainText(phone, {
      timeout: 10_000,
    });
    await expectGoodLook(app.page, 'the duress alarm');
    // Arrays are compared by length as well, so this also proves that there is exactly one target.
    expect(await inCloud('duress-alarm')).toMatchObject({
      duressAlarmEnable: true,
      duressAlarmTargets: [{ keyId: key.id, name: 'Nanny', phone }],
    });

    await button(app, /Nanny's duress fingerprint/).click();
    await button(app, 'OK').click();
    await expect(button(app, /Nanny's duress fingerprint/)).toBeHidden();
    expect((await inCloud('duress-alarm')).duressAlarmTargets).toEqual([]);
  },
);

journey(
  'adds a fingerprint at a lock of the platform, and gives it to a new user',
  async ({ open }) => {
    journey.slow();
    const app = await open({ home: 'demo', phone: 'ios' });
    const { page } = app;
    await app.openPanel('Garage', 'Garage door');
    await addUser(app, 'Nanny');
    await expectGoodLook(app.page, 'the users of a lock');
    // The app's own request tells which iotId it uses for this lock. The last such request is
    // taken, and the event below carries the same id.
    const { iotId } = (await app.asked()).findLast(
      ([what]) => what === 'addLockNormalUser',
    )![1] as { iotId: string };
    await goBack(app, 'Garage door');

    await button(app, 'Keys').click();
    await button(app, /^Fingerprint/).click();
    await button(app, 'Add').click();
    await expect(page.getByText('only supports adding Fingerprint on the door lock')).toBeVisible();
    // No finger touches a lock here; the event stands in for it, sent once the page shows its
    // hint.
    await app.emit('tuyaKeyLearned', { iotId, opmode: '63' });
    await goBack(app, 'Fingerprint');
    await button(app, /^Fingerprint 3.*Unassigned$/).click();
    // At this lock the alias can't be typed, whereas the first journey fills it in.
    await expect(page.getByRole('textbox', { name: 'Fingerprint alias' })).not.toBeEditable();
    await giveKey(app, 'Nanny');
    await expect(button(app, /^Fingerprint 3.*Nanny$/)).toBeVisible();
    await goBack(app, 'Keys');
    await goBack(app, 'Garage door');

    await button(app, 'Lock User').click();
    await button(app, /^Nanny/).click();
    await page.getByRole('textbox', { name: 'User name' }).fill('Mary');
    await page.keyboard.press('Enter');
    await expect(page.getByText('Success to edit').first()).toBeVisible();
    await expect(page.getByText('UnLock Fingerprint')).toBeVisible();
    await button(app, 'More').click();
    await button(app, 'Delete user “Mary”').click();
    await button(app, 'OK').click();
    // Seeing Liam first proves that the list is drawn. A check for absence alone would also pass
    // on a page that is still empty.
    await expect(button(app, /^Liam/)).toBeVisible();
    await expect(button(app, /^(Mary|Nanny)/)).toBeHidden();
  },
);
