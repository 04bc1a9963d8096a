/*
 * Adds switches, sockets and locks to a demo home through a socket's find, a hotspot or Bluetooth,
 * and moves a lock that is already there to another Wi-Fi. A device is chosen with `pick`, gets
 * its Wi-Fi through `typePassword` where it needs one, and is saved by `name`, which also looks
 * for it in the cloud. The password "corvant1" lets a device in, while "forgotten" leads to the
 * message in `doubt`. Journeys that call `hurryTo` to get past long waits open the app with
 * `clock: true`.
 */
import { openPage } from './support/installer.ts';
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

const LOCATION = 'android.permission.ACCESS_FINE_LOCATION';

/**
 * Unlike a helper that takes the last match, this one throws on a click when two buttons fit, so
 * callers add `first()` where several may. `exact` counts for strings only; a pattern is matched
 * as it is written.
 */
const button = ({ page }: App, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });
/**
 * What the app asked of the phone under one name, in order and without the name, so that a test
 * can compare both the arguments and the number of calls.
 */
const asked = async (app: App, what: string) =>
  (await app.asked()).filter(([it]) => it === what).map(([, how]) => how);

/**
 * Clicks the choices one after another, each on the page that the one before has led to. They may
 * be products or plain buttons: "Single Product", "Smart Lock", "M133", "Next" makes four clicks.
 * It starts from the home page, so it can be called again after a device was added.
 */
async function pick(app: App, ...choices: string[]): Promise<void> {
  await app.reachesHome();
  await button(app, 'Add').click();
  await app.page.getByText('Add Device', { exact: true }).last().click();
  for (const choice of choices) await button(app, choice).click();
}

/** In the place of what stands there. */
async function typePassword(app: App, password = 'corvant1'): Promise<void> {
  const { keyboard } = app.page;
  const field = app.page.locator('app-secret-field input');
  await field.tap();
  // The length is read once, then one Backspace goes out per character: nine for "forgotten", none
  // for an empty field. This counts on the tap having left the caret at the end.
  for (let left = (await field.inputValue()).length; left; left--)
    await keyboard.press('Backspace');
  await keyboard.type(password);
  await keyboard.press('Enter');
}

/**
 * This comes while the app is still trying, before it gives up with "Could not connect", so a
 * journey can wait for both in turn.
 */
const doubt = ({ page }: App) => page.getByText('Most often, the Wi-Fi password is wrong');

/** Names what was added, finds its card in the home, and tells its id. */
async function name(app: App, name: string): Promise<string> {
  const { page } = app;
  // The field appears only when the device has been bound, hence the long timeout. This makes
  // `name` the wait for the whole connection as well.
  await page.getByRole('textbox', { name: 'Device name' }).first().fill(name, { timeout: 30_000 });
  // The id stands in the address of the naming page, as in `;id=LK12`, and has to be read before
  // "Save" leads away. Without one, the destructuring throws and the journey fails here.
  const [, id] = /;id=(\w+)/.exec(page.url())!;
  await page.getByRole('button', { name: 'Device Room' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Kitchen' }).click();
  await button(app, 'Save').click();
  await expect(page.locator('equip-card').filter({ hasText: name }).first()).toBeVisible();
  const house = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  // Searches the text of all things, so the id is found at whatever depth it stands.
  expect(JSON.stringify(house.things)).toContain(id);
  return id;
}

journey('adds a switch that a smart socket has found, and switches it', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo' });
  await pick(app, 'Non-neutral Switch 1 Gang');
  await expect(button(app, 'I have turned on the device')).toBeVisible();
  await expectGoodLook(app.page, 'the tip');
  await button(app, 'I have turned on the device').click();
  // The name ends in four characters that can't be known beforehand. A count of one also makes
  // sure that the find isn't listed twice.
  const found = button(app, /^Device name Non-neutral Switch 1 Gang\w{4}$/);
  await expect(found).toHaveCount(1);
  await expectGoodLook(app.page, 'the finds');
  await found.click();
  const id = await name(app, 'Pantry');
  expect(id).toMatch(/^a4c1/);

  await app.clearNotice();
  const light = app.page.getByRole('switch', { name: 'Pantry' }).first();
  await light.tap();
  await expect(light).toBeChecked();
  // `[^{}]*` can't cross a brace, so the id and the payload must belong to the same thing:
  // `"id":"x","name":"Pantry","payload":{"status":{"1":1}}` fits, while another thing's lit status
  // doesn't. The id has to come before the payload, with no nested object between them.
  const isLit = new RegExp(`"id":"${id}"[^{}]*"payload":{"status":{"1":1}}`);
  const house = () => app.cloud.control('GET', `homes/${app.guest.homeId}`);
  await expect.poll(async () => JSON.stringify(await house())).toMatch(isLit);
});

journey('adds a lock over its hotspot on Android, once location is on', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo', clock: true });
  const { page } = app;
  const log: string[] = [];
  // Listens from before the first step, so that the last check covers everything the page logs on
  // the way, the password's use included.
  page.on('console', (line) => log.push(line.text()));
  // The permission is granted but location itself is off, so the first "Next" brings up the
  // question about it. It takes a second "Next" once location is on.
  await app.changePhone({ location: false, permissions: [LOCATION] });
  await pick(app, 'Single Product', 'Smart Lock', 'M133', 'Next');
  const answer = async (question: string, text: string) => {
    const alert = page.getByRole('alertdialog').filter({ hasText: question });
    await alert.getByRole('button', { name: text }).click();
    // Waits until the question is gone, so that the next click doesn't meet a dialog that is still
    // closing.
    await expect(alert).toHaveCount(0);
  };
  await answer('Location Info', 'OK');
  await app.changePhone({ location: true });
  await button(app, 'Next').click();
  await answer('Device hotspot', 'Cancel');

  await expect(page.getByText('Connecting to device').first()).toBeVisible();
  await app.hurryTo(button(app, 'Maple Street'), 5_000);
  await button(app, 'Maple Street').click();
  await typePassword(app);
  await expectGoodLook(page, 'the Wi-Fi form');
  const late = { operation: 'home-gateway-service', code: 801 };
  // The fault is in place before the connecting starts. The app is expected to get past it and
  // still reach the naming page.
  await app.cloud.control('POST', `accounts/${app.guest.telephone}/faults`, late);
  await button(app, 'Start connecting').click();
  await expect(page.getByText('Binding to your home...')).toBeVisible();
  await name(app, 'Back door');
  // An array in `toMatchObject` must have the same length, so the lock was configured exactly
  // once, though the call may carry more fields than these.
  expect(await asked(app, 'lockModule.configure')).toMatchObject([
    { ssid: 'Maple Street', password: 'corvant1', security: 3, bind: 0 },
  ]);
  expect(log.join()).not.toContain('corvant1');
});

journey('adds a lock on iOS, whose user joins its hotspot by hand', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo', clock: true });
  const { page } = app;
  await pick(app, 'Single Product', 'Smart Lock', 'K251/K251F', 'Next');
  await expect(page.getByText('Connecting to device').first()).toBeVisible();
  // The wait lies over the page, but not over the way out.
  const back = page.locator('app-device-scan-ap vob-nav-bar').getByRole('button', { name: 'Back' });
  // Clicks a point instead of the button: the mouse hits whatever lies on top there, as a finger
  // would. Unlike a locator's click it doesn't wait, so the page must already stand.
  const { x, y } = (await back.boundingBox())!;
  await page.mouse.click(x + 20, y + 20);
  await button(app, 'Next').click();
  await expect(page.getByText('Connecting to device').first()).toBeVisible();
  await app.hurryTo(page.getByText('Please go to “Settings“ - “wlan“'), 5_000);
  await expectGoodLook(page, 'the way to the hotspot');
  await app.changePhone({ ssid: 'Corvant_Lock', internet: false });
  await button(app, 'I have connected').click();
  await button(app, 'Other Wi-Fi networks').click();
  await page.getByRole('textbox', { name: 'SSID' }).fill('Garden House');
  await typePassword(app);
  await button(app, 'Start connecting').click();
  expect(await name(app, 'Shed door')).toMatch(/^LK/);
});

journey('adds a track socket over Bluetooth, with the load that it may carry', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  // Location is granted and Bluetooth refused, so the message about permissions can be traced to
  // the refusal. Emptying `answers` later lifts it, and the same "Next" goes on to the search.
  await app.changePhone({
    permissions: [LOCATION],
    answers: { 'android.permission.BLUETOOTH_CONNECT': 'no' },
  });
  await pick(app, 'Single Product', 'Track Socket', 'I have connected');
  // The thick wire alone brings up the 4KW limit. With "more than 32A" chosen as well, the socket
  // is told 8KW at the end.
  await page.getByText('4mm² and above').click();
  await expect(page.getByText('only supports 4KW')).toBeVisible();
  await expectGoodLook(page, 'the load');
  await page.getByText('more than 32A').click();
  await button(app, 'Confirm').click();

  await button(app, 'Next').click();
  await expect(
    page.getByText('Open bluetooth and nearby-device permissions').first(),
  ).toBeVisible();
  await app.changePhone({ answers: {} });
  await button(app, 'Next').click();
  await button(app, /CORVANT-TRACK/).click();
  await expect(page.getByRole('textbox', { name: 'SSID' })).toHaveValue('Maple Street');
  await typePassword(app);
  await button(app, 'Confirm').click();
  await name(app, 'Worktop');
  // `toEqual` fixes the order and the number: the load goes out first, then "B", and nothing else.
  // The link is then closed once, neither left open nor closed twice.
  expect(await asked(app, 'provisioning.send')).toEqual(['Power Set 8KW', 'B']);
  expect(await asked(app, 'provisioning.disconnect')).toHaveLength(1);
});

journey('takes another password when a socket doesn’t get into the Wi-Fi', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo', clock: true });
  const { page } = app;
  // With Bluetooth off the search has to end with a message. It must be on again before "Search
  // again", or that search would end the same way.
  await app.changePhone({ bluetooth: false });
  await pick(app, 'Smart Socket', 'I have connected', 'Next');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click();
  await expect(page.getByText('The search has ended.')).toBeVisible();
  await app.changePhone({ bluetooth: true });
  await app.clearNotice();
  await button(app, 'Search again').click();
  await button(app, /CORVANT/)
    .first()
    .click();
  await typePassword(app, 'forgotten');
  await button(app, 'Confirm').click();
  await expect(page.getByRole('timer')).toHaveText(/2:\d\d/);
  await app.hurryTo(doubt(app), 5_000);
  await expectGoodLook(page, 'the doubt');
  await app.hearsBroker();
  await button(app, 'Cancel').click();
  // "Cancel" leads back to the form, where `typePassword` first clears whatever the field still
  // holds.
  await typePassword(app);
  await button(app, 'Confirm').click();
  await name(app, 'Reading corner');

  // What let it in is remembered.
  await pick(app, 'Smart Socket', 'I have connected', 'Next');
  await button(app, /CORVANT/)
    .first()
    .click();
  // Two passwords were tried, so this tells the one that worked from the one that was merely
  // typed.
  await expect(page.locator('app-secret-field input')).toHaveValue('corvant1');
});

journey('adds a lock of the other platform with the second password', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo', clock: true });
  const { page } = app;
  await pick(app, 'Single Product', 'Smart Lock', 'M137', 'Next');
  await button(app, /CORVANT/)
    .first()
    .click();
  await typePassword(app, 'forgotten');
  await button(app, 'Confirm').click();
  await expect(page.getByRole('timer')).toBeVisible();
  await app.hurryTo(doubt(app), 5_000);
  // Here the journey waits past the doubt for the final failure. "Reconnect" then goes further
  // back than "Cancel" does: the device has to be searched for and picked again before the
  // password.
  await app.hurryTo(page.getByText('Could not connect to Maple Street'), 5_000);
  await expectGoodLook(page, 'the causes');
  await app.hearsBroker();
  await button(app, 'Reconnect').click();

  await button(app, 'Next').click();
  await button(app, /CORVANT/)
    .first()
    .click();
  await typePassword(app);
  await button(app, 'Confirm').click();
  expect(await name(app, 'Cellar door')).toMatch(/^tuya/);
});

journey('says that a lock has changed its Wi-Fi only when it answers', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo', clock: true });
  const { page } = app;
  const { id } = await app.device('Front door');
  await app.reachesHome();
  await openPage(app, '/manage/lock-network', { id });
  // The lock that answers the phone carries the id of "Front door", the same one the page was
  // opened with.
  await app.changePhone({ permissions: [LOCATION], lockSerial: id });
  // Runs from the hotspot to the start of the connection. It needs the page with "Next", which
  // both "Change WiFi" and the later "Cancel" lead to.
  const change = async (password: string) => {
    await button(app, 'Next').click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click();
    await expect(page.getByText('Connecting to device').first()).toBeVisible();
    await app.hurryTo(button(app, 'Maple Street'), 5_000);
    await button(app, 'Maple Street').click();
    await typePassword(app, password);
    await button(app, 'Start connecting').click();
  };
  await button(app, 'Change WiFi').click();
  await change('forgotten');
  await expect(page.getByRole('timer')).toBeVisible();
  await app.hurryTo(doubt(app), 5_000);
  // A count of zero passes at once, so it says something only after the doubt has shown that the
  // attempt was under way.
  await expect(page.getByText('Change Success')).toHaveCount(0);
  await button(app, 'Cancel').click();

  await change('corvant1');
  await expect(page.getByText('Change Success').first()).toBeVisible({ timeout: 30_000 });
});
