/*
 * Drives the adding of a device, from the picker to the names or the error that ends it, against a
 * cloud that the journeys steer through `control`. Most of them put a label in front of the
 * phone's camera first and then tap a type, because that tap starts the scan. Where a device is to
 * answer, it is announced as nearby beforehand, and the id that comes back goes into the label,
 * which ties the two together. The last journey skips the picker and opens the page of a panel
 * that the home already has.
 */
import { Day } from './support/day.ts';
import { openPage } from './support/installer.ts';
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

/**
 * The label and the checks share this value, so the first journey looks for exactly the code that
 * was scanned: it must turn up in the cloud's commands, but neither in the page's address nor in
 * the console.
 */
const INSTALL_CODE = '83FED3407A939723A5C639B26916D505';
/** "02" is a switch with two keys. */
const label = (id: string, product = '02') =>
  `SecurityCode20Chars0${id}${INSTALL_CODE}${product}CORVANT`;

/**
 * Exact, since Playwright otherwise accepts any name that contains the text, and a click fails
 * when two buttons match.
 */
const button = ({ page }: App, name: string) => page.getByRole('button', { name, exact: true });

/**
 * Ends at the list of types and scans nothing. The caller must have set the phone's `qrCode`
 * before it taps a type.
 */
async function openPicker(app: App): Promise<void> {
  await app.reachesHome();
  await app.page.getByRole('button', { name: 'Add', exact: true }).click();
  await app.page.getByText('Add Device', { exact: true }).last().click();
  await button(app, 'Pravelo').click();
}

journey('adds a switch by its code, and names its keys', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo' });
  const { page } = app;
  const home = `homes/${app.guest.homeId}`;
  const log: string[] = [];
  // Listens before the picker opens, so whatever the scan and the joining print is in the list
  // when it is searched.
  page.on('console', (line) => log.push(line.text()));
  // The cloud picks the id of the nearby switch, and the label has to carry the same one, or the
  // scanned code would belong to no device that can answer.
  const { id } = await app.cloud.control('POST', `${home}/nearby`, { type: 'Switch_2gang' });
  await app.changePhone({ qrCode: label(id) });
  await openPicker(app);
  await expectGoodLook(page, 'the types');
  await button(app, 'Switch 2 Gang').click();

  await button(app, 'I have turned on the device').click();
  // Passes from 2:00 to 2:59, so a few seconds lost between the click and this check do no harm.
  await expect(page.getByRole('timer')).toHaveText(/2:\d\d/);
  expect(page.url()).not.toContain(INSTALL_CODE);
  const first = page.getByRole('textbox', { name: 'Device name 1' });
  // The name field is the sign that the switch has joined, which may take up to 15 seconds. The
  // commands and the log are searched only after it, when there is something to find.
  await expect(first).toHaveValue('Light1', { timeout: 15_000 });
  expect(JSON.stringify(await app.cloud.control('GET', `${home}/commands`))).toContain(
    `"installcode":"${INSTALL_CODE}"`,
  );
  expect(log.join()).not.toContain(INSTALL_CODE);

  await expect(button(app, 'Save')).toBeDisabled();
  // Prepares the clash: with Light2 on the first key and one room for both, the message must
  // appear twice.
  await first.fill('Light2');
  await page.getByRole('button', { name: 'Device Room' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Kitchen' }).click();
  await expect(page.getByText('Duplicate names of devices in the "Kitchen"')).toHaveCount(2);
  await first.fill('Pantry');
  await expectGoodLook(page, 'the names');
  await button(app, 'Save').click();

  // Being in the document is not enough: the card of the new switch has to be on the screen
  // without any scrolling by the journey.
  await expect(page.locator('equip-card').filter({ hasText: 'Pantry' }).first()).toBeInViewport();
  // Neither the page that binds nor that of the details may linger underneath the home page.
  await expect(page.locator('app-bind, app-device-detail-wifi')).toHaveCount(0);
});

journey('adds a device at the second try, after one without an answer', async ({ open }) => {
  // The controlled clock is what lets three minutes pass below without waiting for them.
  const app = await open({ phone: 'ios', home: 'demo', clock: true });
  const { page } = app;
  const nearby = (device: object) =>
    app.cloud.control('POST', `homes/${app.guest.homeId}/nearby`, device);
  const type = 'Switch_2gang';
  // The switch gets an id for the label but never answers, so the countdown has to run out.
  const { id } = await nearby({ type, result: 'never' });
  await app.changePhone({ qrCode: label(id) });
  await openPicker(app);
  await button(app, 'Switch 2 Gang').click();
  await button(app, 'I have turned on the device').click();
  await expect(page.getByRole('timer')).toBeVisible();
  // 180,000 ms are the three minutes of the countdown. `runFor` fires each timer on the way as
  // often as it is due, whereas a jump would fire it once at most.
  await page.clock.runFor(180_000);
  const failure = page.locator('app-bind').getByText('Timeout to add device');
  await expect(failure).toBeVisible();
  await expectGoodLook(page, 'the failure');

  // The same id again, because the label in front of the camera still carries it. Without `result:
  // 'never'` the switch answers this time.
  await nearby({ type, id });
  await app.hearsBroker();
  await button(app, 'I have turned on the device').click();
  // The old failure must be gone, or the page would show it next to the names of a device that did
  // join.
  await expect(failure).toHaveCount(0);
  await expect(page.getByRole('textbox', { name: 'Device name 1' })).toBeVisible();
});

journey('finds a switch that has joined while the phone slept in a pocket', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page, cloud } = app;
  const home = `homes/${app.guest.homeId}`;
  const { id } = await cloud.control('POST', `${home}/nearby`, { type: 'Switch_2gang' });
  // The permission is granted beforehand, so no question about the camera comes between the tap
  // and the scan.
  await app.changePhone({ qrCode: label(id), permissions: ['android.permission.CAMERA'] });
  await openPicker(app);
  await button(app, 'Switch 2 Gang').click();
  await button(app, 'I have turned on the device').click();
  await expect(page.getByRole('timer')).toBeVisible();
  // Sleep ends only when its callback does, and the callback waits until the cloud's record of the
  // home contains the id. So the joining surely happens while the app is asleep, and the app has
  // to find out about it afterwards.
  await new Day(app).sleep(async () => {
    const joined = () => cloud.control('GET', home).then((house) => JSON.stringify(house));
    await expect.poll(joined).toContain(id);
  });
  await expect(page.getByRole('textbox', { name: 'Device name 1' })).toBeVisible();
});

journey('scans a wrong code, and then that of another type', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo' });
  // A locator is looked up anew at each use, so this one serves both alerts.
  const alert = app.page.getByRole('alertdialog');
  await app.changePhone({ qrCode: 'https://shop.example/a-page-about-switches' });
  await openPicker(app);
  await button(app, 'Switch 1 Gang').click();
  await expect(alert).toContainText('Not a valid QR code');
  await alert.getByRole('button', { name: 'OK' }).click();
  // The first alert has to be gone before the next scan, or the checks that follow could meet the
  // old one.
  await expect(alert).toHaveCount(0);

  // A mesh switch: it takes its own road, not that of the picked type.
  await app.changePhone({ qrCode: 'SecurityCode20Chars0A4C138AABBCC7644871CORVANT' });
  await button(app, 'Switch 1 Gang').click();
  await expect(alert).toContainText('inconsistent with the selected device type');
  await alert.getByRole('button', { name: 'Confirm' }).click();
  // The address names the type that the label stands for, although "Switch 1 Gang" was tapped:
  // after Confirm the label wins over the choice.
  await expect(app.page).toHaveURL(/device-bind-tip;type=nonSwitch_1gang/);
});

journey('refuses the camera, allows it in the settings, and goes on', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  await app.changePhone({
    qrCode: label('00124B00A1B2C3D4'),
    answers: { 'android.permission.CAMERA': 'no', labelScanner: 'never' },
  });
  // With the answers set above, the first tap on a type leads to a question and then to the
  // refusal, not to a scan.
  await openPicker(app);
  await button(app, 'Switch 2 Gang').click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  const refusal = page.getByRole('alertdialog').filter({ hasText: 'Unable to open camera' });
  await refusal.getByRole('button', { name: 'Settings' }).click();
  // `asked()` is polled because the click returns before the app's call to the phone need have
  // been made.
  await expect.poll(() => app.asked()).toContainEqual(['openSettings', 'application_details']);
  await expect(refusal).toHaveCount(0);

  // Stands for what the user does in the settings. The type is tapped again afterwards, and the id
  // in the address shows that the label was read.
  await app.changePhone({ permissions: ['android.permission.CAMERA'] });
  await button(app, 'Switch 2 Gang').click();
  await button(app, 'Open camera').click();
  await expect(page).toHaveURL(/bind;deviceId=00124B00A1B2C3D4/);

  await button(app, 'Select Gateway').click();
  await page.getByRole('button', { name: /^Sub gateway/ }).click();
  await expect(page.getByText(/Current select gateway.*Sub gateway/)).toBeVisible();
  // On a small screen the button must be visible as a whole, which is what a ratio of 1 demands,
  // even with the chosen gateway shown above it.
  await page.setViewportSize({ width: 320, height: 568 });
  await expect(button(app, 'I have turned on the device')).toBeInViewport({ ratio: 1 });
  await button(app, 'I have turned on the device').click();
  const commands = () => app.cloud.control('GET', `homes/${app.guest.homeId}/commands`);
  // The click does not wait for the command to reach the cloud, hence the poll. The list is
  // searched as text, so its structure does not matter here.
  await expect.poll(async () => JSON.stringify(await commands())).toContain('"gateway":0');
});

journey('reads on the home page that a new touch panel lacks its readings', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo' });
  await app.reachesHome();
  const { id } = await app.device('Hall panel');
  // The page takes its main readings as JSON text inside its parameters, so they are turned into a
  // string before they are passed on.
  const mainParams = JSON.stringify([{ id, payloadKey: 'Humidity' }]);
  const panel = { id, type: 'TouchPanelGateway', name: 'Hall panel', mainParams };
  await openPage(app, '/device/device-detail-wifi', panel);
  // Set before Save is tapped. Nine failures in a row leave no room for a few quick retries to
  // succeed.
  await app.cloud.control('POST', `accounts/${app.guest.telephone}/faults`, {
    operation: 'gateway-ui-management/config-service',
    times: 9,
    code: 500,
  });
  await button(app, 'Save').click();
  // The failure must not hold the user on the panel's page: the app goes home first, and the alert
  // is read there.
  await expect(app.page).toHaveURL(/myHome/);
  const alert = app.page.getByRole('alertdialog');
  await expect(alert).toContainText('its home screen isn’t set up yet');
  await expectGoodLook(app.page, 'a panel without readings');
});
