/*
 * Follows firmware upgrades from the offer in the simulated cloud to the version shown in the
 * device's row, both through the cloud and over Bluetooth, and binds a switch key to a lamp at the
 * end. Offers are put into the cloud with offer, openList then leads the app to the list of
 * devices, and the row helpers find what to press and read. An offer has to be made before the
 * page that shows it is loaded. Time in the cloud is moved on with passTime, after which the
 * journeys wait for the app to ask again.
 */
import type { Page } from '@playwright/test';
import { openPage } from './support/installer.ts';
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

/** The app asks for a job every 6 s. */
const JOB = { timeout: 45_000 };
/** A job of the simulated cloud has ended after so many seconds. */
const JOB_TAKES = 20;

/**
 * Only the beginning of the name is matched, because the same button also carries the version and
 * the state, which change during an upgrade.
 */
const firmwareRow = (page: Page) => page.getByRole('button', { name: /^Firmware Version/ });
const listRow = (page: Page, name: string) =>
  page.locator('app-equipment').getByRole('button', { name: new RegExp(`^${name}`) });

const offer = (app: App, type: string, firmware: object) =>
  app.cloud.control('PUT', `homes/${app.guest.homeId}/firmware/${type}`, firmware);

/** The cloud insists on a firmware, and the app's reminder leads to the list. */
async function openList(app: App): Promise<void> {
  // This offer goes to the gateway, so a journey that uses openList has the gateway to upgrade
  // besides the devices it made offers for itself.
  await offer(app, 'BlemeshGateway', { version: '1.3.0', forceUpgrade: true });
  await app.page.goto('/');
  await app.page.getByRole('button', { name: 'Update', exact: true }).click();
  await expect(app.page.getByRole('heading', { name: 'All Devices' })).toBeVisible();
}

journey('follows an upgrade to its end, and one that fails', async ({ open }) => {
  journey.slow();
  // One run, with a firmware that installs or a damaged one. Both runs go side by side, each in
  // its own app, so that their waiting overlaps.
  const follow = async (damaged: boolean) => {
    const app = await open({ phone: 'android', home: 'demo' });
    const { page } = app;
    await offer(app, 'AuxiliarySwitch_1gang', { version: '10300', damaged });
    await openList(app);
    await listRow(page, 'Stair switch').click();
    const row = firmwareRow(page);
    await expect(row).toContainText(/V 10203\s*Click to update/);
    await row.click();
    await expect(row).toContainText('Pending');
    // The percentage has to be seen before time is passed: the job ends after 20 s, and then the
    // row shows its result instead.
    await expect(row).toContainText(/Updating\s*\d+%/, JOB);
    await app.shot('firmware-cloud');
    // Moves on by the whole length of a job, so what remains is the wait for the app's next
    // question, for which JOB leaves room.
    await app.passTime(JOB_TAKES);
    const notice = damaged ? 'Devices upgrade failed' : 'Firmware upgrade succeeded';
    await expect(page.getByText(notice).first()).toBeVisible(JOB);
    // A failed upgrade leaves the old version in the row, 10203, while a good one shows 10300.
    await expect(row).toContainText(damaged ? /V 10203\s*Failed/ : /V 10300\s*Latest/);
  };
  await Promise.all([follow(false), follow(true)]);
});

journey('upgrades all devices at once', async ({ open }) => {
  journey.slow();
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  // The damaged firmware makes the switch fail while the gateway succeeds, so one run ends with
  // both results.
  await offer(app, 'AuxiliarySwitch_1gang', { version: '10300', damaged: true });
  await openList(app);
  const [gateway, stairs] = [listRow(page, 'Gateway'), listRow(page, 'Stair switch')];
  await expect(gateway).toContainText('Updateable');
  await expectGoodLook(page, 'the list of devices');
  await app.shot('devices');

  // Looks inside the alert dialog only, since the page behind it has an Update button of the same
  // name.
  const confirm = (name: string) =>
    page.getByRole('alertdialog').getByRole('button', { name }).click();
  const update = async () => {
    await page.getByRole('button', { name: 'Update', exact: true }).click();
    await confirm('Update');
    await expect(page.getByRole('heading', { name: 'Updating' })).toBeVisible();
    // The question has to be gone before the caller goes on: the Cancel that follows is looked for
    // on the whole page and must be the one of the running upgrade.
    await expect(page.getByRole('alertdialog')).toBeHidden();
  };
  await update();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await confirm('OK');
  // After the cancelling the gateway is on offer as before, which lets the second update start
  // from the same state.
  await expect(gateway).toContainText('Updateable');
  await expect(page.getByRole('alertdialog')).toBeHidden();

  await update();
  await expect(gateway).toContainText(/\d%/);
  await app.shot('devices-updating');
  await app.passTime(JOB_TAKES);
  await expect(gateway).toContainText('Latest', JOB);
  await expect(stairs).toContainText('Failed');
  await expect(page.getByText('1 device(s)')).toBeVisible();
});

journey('moves no row under the finger when a new firmware is told late', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  const faults = `accounts/${app.guest.telephone}/faults`;
  await offer(app, 'AuxiliarySwitch_1gang', { version: '10300' });
  await app.reachesHome();
  // The failing requests keep the news of the firmware from the app, so that the list is first
  // laid out without it.
  await app.cloud.control('POST', faults, { operation: 'bulk-job', times: 99, status: 503 });
  await openPage(app, '/manage/equip');
  const row = page.locator('app-equipment .row').last();
  await row.scrollIntoViewIfNeeded();
  // Measured while the news is still held back. The last row is taken because whatever is inserted
  // above it would push it down.
  const place = await row.boundingBox();
  await app.cloud.control('DELETE', faults);
  const update = page.locator('app-equipment').getByRole('button', { name: 'Update', exact: true });
  // The button is the sign that the news has arrived. Comparing earlier would prove nothing, as
  // the list would not have changed yet.
  await expect(update).toBeAttached(JOB);
  expect(await row.boundingBox()).toEqual(place);
});

journey('brings a firmware into a switch over Bluetooth', async ({ open }) => {
  journey.slow();
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  await app.changePhone({ mesh: { doubledAfter: 1 } });
  await openList(app);
  await listRow(page, 'Guest light').click();
  const row = firmwareRow(page);
  await expect(row).toContainText(/V 1.2.0\s*Click to update/);
  await row.click();
  await expect(page.getByText('Press a key of the switch')).toBeVisible();
  await expectGoodLook(page, 'the tip');
  await app.shot('firmware-wake');
  await page.getByRole('button', { name: 'I have turned on the device' }).click();
  // Android lets only an app that may know where it is look for devices.
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  await expect(page.getByText('Upgrade Tip')).toBeVisible();
  await app.shot('firmware-bluetooth-tip');
  await page.getByRole('button', { name: 'Confirm' }).click();
  // Asks for two digits, so 9% doesn't pass yet but 10% does. The transfer is then well under way
  // when Back is pressed below.
  await expect(row).toContainText(/Updating\s*[1-9]\d%/, JOB);
  await app.shot('firmware-bluetooth');

  await page.locator('app-equip-detail').getByRole('button', { name: 'Back' }).click();
  await expect(page.getByText('Are you sure to cancel the upgrade?')).toBeVisible();
  // Cancel answers the question, not the upgrade: the transfer goes on and ends with the new
  // version.
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect(row).toContainText(/V 1.3.0\s*Latest/, { timeout: 120_000 });
  const inHouse = () => app.cloud.control('GET', `homes/${app.guest.homeId}/mesh`);
  // Asks the cloud repeatedly, as it may hear of the new version later than the page shows it.
  await expect.poll(inHouse).toContainEqual({ id: expect.any(String), version: '1.3.0' });
});

journey('binds a key to a lamp, and presses it on the wall', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  await app.reachesHome();
  await page.getByRole('button', { name: 'Garden house', exact: true }).click();
  await page.getByRole('button', { name: 'Light keys' }).first().click();
  // The index counts from zero, so this is the second unbound key, which the page calls Key 2.
  await page.getByRole('button', { name: 'Not Bind' }).nth(1).click();
  await expect(page.getByText('Key 2')).toBeVisible();
  // Nothing can be saved until a lamp has been chosen.
  await expect(page.getByRole('button', { name: 'Save' })).toBeDisabled();
  await page.getByRole('radio', { name: 'Reading lamp' }).check();
  await expectGoodLook(page, 'the binding of a key');
  await app.shot('bind-key');
  await page.getByRole('button', { name: 'Save' }).click();

  const key = page.locator('app-switch-key').nth(1).getByRole('button');
  await expect(key).toContainText('Reading lamp');
  // The key has to be seen released first, or the pressed state below could have been there before
  // the press.
  await expect(key).toHaveAttribute('aria-pressed', 'false');
  const { path } = await app.device('Light keys');
  // Here the keys count from one: press 2 is the key found with nth(1) above.
  await app.cloud.control('POST', `${path}/operate`, { press: 2 });
  await expect(key).toHaveAttribute('aria-pressed', 'true');
});
