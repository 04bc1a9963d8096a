/*
 * Trips sensors, sets a light scene and enters an SOS contact through the pages of a demo home,
 * then compares what the page shows with what the device or cloud holds. State is forced through
 * `cloud.control`, which can make a sensor trip or a service fail, while the user's part goes
 * through clicks. Plain `expect` on a fetched payload looks once, so such a check follows a wait
 * for the page or is wrapped in `expect.poll`.
 */
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

/**
 * Takes the last match in the document, because several buttons can share a name and a click on
 * more than one match throws. With no match at all, `toBeHidden` passes.
 */
const button = (app: App, name: string) =>
  app.page.getByRole('button', { name, exact: true }).last();
journey('silences a leak, and sees it dry', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  const { path } = await app.device('Sink leak detector');
  await app.openPanel('Kitchen', 'Sink leak detector');
  // Waits for the history to load before the trip. The flood has to be the first item later on, so
  // new entries go on top.
  await expect(page.getByRole('listitem').first()).toContainText('The flooding has been lifted');
  await app.cloud.control('POST', `${path}/operate`, { firstAlarm: 1 });
  // In this home, a leak also sets the siren off.
  await button(app, 'Stop alarm').click();
  await expect(page.getByRole('dialog')).toBeHidden();
  const flood = 'Detected flooding, please check in time!';
  // A locator looks anew at each use, so this one serves for the alert's coming, its staying and
  // its going.
  const alarm = page.getByRole('alert').filter({ hasText: flood });
  await expect(alarm).toBeVisible();
  await expectGoodLook(page, 'a sensor that has tripped');
  await expect(page.getByRole('listitem').first()).toContainText(flood);

  await button(app, 'Clear Alarm').click();
  await expect(page.getByText('the alarm will be activated again')).toBeVisible();
  await button(app, 'Get it').click();
  await expect(button(app, 'Clear Alarm')).toBeHidden();
  // Silencing sets a flag on the device and takes the button away, but the alert stays, since the
  // sensor is still wet. It goes only after `firstAlarm` is back at 0.
  expect((await app.device('Sink leak detector')).payload).toMatchObject({ SilentFlag: 1 });
  await expect(alarm).toBeVisible();

  await app.cloud.control('POST', `${path}/operate`, { firstAlarm: 0 });
  await expect(alarm).toBeHidden();
});

journey('silences smoke without the internet', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { path } = await app.device('Smoke detector');
  await app.openPanel('Kitchen', 'Smoke detector');
  await app.changePhone({ internet: false });
  // The missing button shows that the page has noticed the loss of internet. Tripping the sensor
  // earlier could test the ordinary way through the cloud instead.
  await expect(button(app, 'Favorites')).toBeHidden();
  // What it tells before the local link is open is lost.
  await expect(async () => {
    // The trip is sent again on each round until the button shows up. The short timeout keeps a
    // lost message from holding up the next round for the whole default wait.
    await app.cloud.control('POST', `${path}/operate`, { firstAlarm: 1 });
    await expect(button(app, 'Clear Alarm')).toBeVisible({ timeout: 500 });
  }).toPass();

  await button(app, 'Clear Alarm').click();
  await expect(button(app, 'Clear Alarm')).toBeHidden();
  expect((await app.device('Smoke detector')).payload).toMatchObject({ SilentFlag: 1 });
});

journey('isn’t told that the fall alert is off while it can’t be read', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page, cloud, guest } = app;
  const config = 'room-management/device-config-service';
  const { id: deviceId } = await app.device('Fall detector');
  // The alert is turned on first, so that a checked switch at the end can only come from a real
  // read, not from a default of "off".
  await cloud.call('POST', config, { homeId: guest.homeId, deviceId, fallDetectorNotify: true });
  await app.openPanel('Bathroom', 'Fall detector');
  await button(app, 'More').click();
  await page.getByText('Setting', { exact: true }).click();
  const faults = `accounts/${guest.telephone}/faults`;
  // The fault must stand before the alert's page opens, as it is that page's read which has to
  // fail. It is lifted before "Retry", or what is left of its nine times could fail that read too.
  await cloud.control('POST', faults, { operation: 'device-config-service', times: 9, code: 500 });
  await button(app, 'Fall Detection Alert').click();

  const alert = page.locator('app-fall-detector-alert');
  await expect(alert).toContainText('Unknown');
  // A switch would claim either on or off, so none may show while the setting is unknown.
  await expect(alert.getByRole('switch')).toBeHidden();
  await expectGoodLook(page, 'an alert that wasn’t read');
  await cloud.control('DELETE', faults);
  await button(app, 'Retry').click();
  await expect(alert.getByRole('switch')).toBeChecked();
  await expect(button(app, 'Retry')).toBeHidden();
});

journey('makes a light scene, uses it and deletes it', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  const inHouse = async () => (await app.device('Ceiling light')).payload;
  await app.openPanel('Living room', 'Ceiling light');
  // The label counts from one and the payload from zero: "Model 4" is saved under key 3 with
  // `modeId` 3.
  const empty = page.getByRole('button', { name: /^Add Light Scene Model 4/ });
  await empty.click();
  const editor = page.locator('app-light-scene-setting');
  // `pressSequentially` adds to what the field holds, so the field is emptied first. Typing key by
  // key lets it judge each character: of "Sunday dinner!" the saved name keeps all but the
  // exclamation mark.
  await editor.getByRole('textbox').fill('');
  await editor.getByRole('textbox').pressSequentially('Sunday dinner!');
  await editor.getByRole('slider', { name: 'Temperature' }).fill('20');
  await editor.getByRole('slider', { name: 'Brightness' }).fill('63');
  await expectGoodLook(page, 'a light scene');
  await button(app, 'Save').click();
  await expect(editor).toBeHidden();
  expect(await inHouse()).toMatchObject({
    lightScene: { 1: { 3: { name: 'Sunday dinner', modeId: 3, level: 63, temp: 20 } } },
  });
  // Saving only stores the scene. The light takes on level 63 when the scene's button is pressed,
  // and without this check a save that also switched the light would pass.
  expect(await inHouse()).not.toMatchObject({ lightLevel: { 1: 63 } });

  await page.getByRole('button', { name: 'Sunday dinner' }).click();
  await expect.poll(inHouse).toMatchObject({ lightLevel: { 1: 63 }, lightTemp: { 1: 20 } });

  await button(app, 'Edit').click();
  await editor.getByRole('button', { name: 'More' }).click();
  await button(app, 'Delete current Light Scene').click();
  await expect(empty).toBeVisible();
  // The path is walked key by key, so this holds whether just slot 3 is gone or the whole
  // `lightScene` with it.
  expect(await inHouse()).not.toHaveProperty('lightScene.1.3');
});

journey('gives the SOS button a contact, and takes it away', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  const { id } = await app.device('Emergency button');
  const inCloud = async () => {
    const query = { homeId: app.guest.homeId, deviceId: id };
    return (await app.cloud.call('GET', 'room-management/sos-button-service', query)).body;
  };
  // Swaps the first three digits of the guest's number for 159 and keeps the rest, so the
  // contact's number follows the guest and guests with different endings don't share one.
  const phone = `159${app.guest.telephone.slice(3)}`;
  await page.getByRole('navigation').getByRole('button', { name: 'Bedroom', exact: true }).click();
  await button(app, 'Emergency button').click();
  await button(app, 'Emergency button alarm').click();
  await page.getByRole('switch', { name: 'Emergency button alarm' }).click();
  await button(app, 'Add Emergency contact').click();

  await page.getByRole('textbox', { name: 'Phone number' }).fill(phone);
  // The wait starts before the click and is awaited after it. Started later, it could miss a quick
  // answer and hang. The code is fetched only once the answer is in.
  const sent = page.waitForResponse(/verification-code-service/);
  await button(app, 'Send code').click();
  await sent;
  const { code } = await app.cloud.control('GET', `sms/${phone}`);
  const digits = page.getByRole('textbox', { name: 'Verification code' });
  // Picks a code that is surely wrong: "0000" for nearly any real code, and "1111" when the real
  // one happens to be "0000".
  await digits.fill(code === '0000' ? '1111' : '0000');
  await expectGoodLook(page, 'the number of a contact');
  await button(app, 'Next').click();
  await expect(page.getByText('Verification code invalidation').first()).toBeVisible();
  await digits.clear();
  await digits.fill(code);
  await button(app, 'Next').click();

  await page.getByRole('textbox', { name: 'My name' }).fill('Anna');
  await page.getByRole('textbox', { name: 'Home name' }).fill('Maple Street');
  // Leaves the field before the message is looked for. The space in "Maple Street" is what gets
  // refused, as "MapleStreet" passes.
  await page.getByRole('textbox', { name: 'Home name' }).blur();
  await expect(page.getByText('Only Chinese, English and numbers are supported')).toBeVisible();
  await page.getByRole('textbox', { name: 'Home name' }).fill('MapleStreet');
  await button(app, 'Done').click();

  const anna = page.getByRole('button', { name: 'Delete Anna' });
  await expect(anna).toContainText(phone, { timeout: 10_000 });
  // `toEqual` allows no further fields or contacts, and it looks once, which is why the contact
  // has to be on the page first.
  expect(await inCloud()).toEqual({
    duressAlarmEnable: true,
    duressAlarmTargets: [{ name: 'Anna', phone, address: 'MapleStreet' }],
  });
  await expectGoodLook(page, 'the contacts of the SOS button');

  await anna.click();
  await button(app, 'OK').click();
  await expect(anna).toBeHidden();
  // An empty array in `toMatchObject` matches only an empty array, so this waits until no contact
  // is left in the cloud.
  await expect.poll(inCloud).toMatchObject({ duressAlarmTargets: [] });
});
