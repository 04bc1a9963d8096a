/*
 * Sets up, replaces and moves gateways to another network, and checks both what the screen says
 * and what the simulated home then holds. Most journeys take the same path: pickGateway or
 * openPage leads to the wizard, enterWifi gives the password, openHotspot makes a gateway open its
 * network, and the phone joins it, on iOS through joinByHand. The hotspot has to be open before
 * joinByHand, which needs its ssid. Afterwards house reads the home's things, rooms and commands
 * from the cloud. Journeys that use hurryTo open their app with clock: true.
 */
import { TestClient } from '../simulator/test-client.ts';
import { openPage } from './support/installer.ts';
import { type App, type Guest, type Setting, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

const LOCATION = 'android.permission.ACCESS_FINE_LOCATION';

/**
 * Takes the last match, so a name that also stands earlier in the document doesn't fail as
 * ambiguous. For a RegExp, exact has no effect.
 */
const button = ({ page }: App, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last();
const heading = ({ page }: App, name: string) => page.getByRole('heading', { name, exact: true });
/**
 * Without a path it gives the home itself with its things and rooms; '/commands' gives what was
 * sent to its devices.
 */
const house = (app: App, path = '') => app.cloud.control('GET', `homes/${app.guest.homeId}${path}`);

/**
 * Presses the buttons strictly in turn. Each click waits for its button to appear, so one call can
 * walk through several pages.
 */
async function tap(app: App, ...names: (string | RegExp)[]): Promise<void> {
  for (const name of names) await button(app, name).click();
}

/** A home with one room, whose user has picked the gateway to be added. */
async function pickGateway(
  open: (setting: Setting) => Promise<App>,
  phone: 'android' | 'ios',
  seriesAndKind = ['Pravelo', 'Gateway'],
) {
  const cloud = new TestClient({ address: process.env['APP_ADDRESS']! });
  const guest = (await cloud.moveIn('empty')) as Guest;
  // The room is made before the app opens, so that the app finds it when it first loads the home.
  await cloud.call('POST', 'room-management/room-service', {
    homeId: guest.homeId,
    roomName: '1-Hall',
  });
  const app = await open({ phone, guest, clock: true });
  // Granted beforehand, so the journey doesn't have to answer a question about the permission on
  // its way.
  await app.changePhone({ permissions: [LOCATION] });
  await tap(app, 'Add');
  await app.page.getByText('Add Device', { exact: true }).last().click();
  await tap(app, ...seriesAndKind);
  return app;
}

/** Somebody holds the gateway's button down. */
const openHotspot = (app: App, how: object = {}): Promise<{ serialNo: string; ssid: string }> =>
  app.cloud.control('POST', `homes/${app.guest.homeId}/hotspots`, how);

async function enterWifi(app: App, password: string): Promise<void> {
  // The name of the network is filled in without typing. Waiting for it also makes sure that the
  // form is ready before the password is entered.
  await expect(app.page.getByRole('textbox', { name: 'SSID' })).toHaveValue('Maple Street');
  await app.page.locator('app-secret-field input').tap();
  await app.page.keyboard.type(password);
  await app.page.keyboard.press('Enter');
  await expectGoodLook(app.page, 'the Wi-Fi form');
  await app.page.locator('select-wireless > button').click();
}

/**
 * Does what a user does in the phone's settings: leaves the home Wi-Fi for the gateway's hotspot
 * and then tells the app so. It begins at the page about the configuration mode, so the caller has
 * to have got there.
 */
async function joinByHand(app: App, ssid: string): Promise<void> {
  await expect(heading(app, 'Bring the gateway into configuration mode')).toBeVisible();
  await tap(app, 'Next');
  await expect(heading(app, 'Connect to the gateway')).toBeVisible();
  // The change has to come before the button below, because the app refuses to go on while the
  // phone isn't on the gateway's network. The hotspot has no internet.
  await app.changePhone({ ssid, internet: false });
  await expectGoodLook(app.page, 'the way to the hotspot');
  await app.page.locator('app-gateway').getByRole('button', { name: 'I have connected' }).click();
}

/**
 * A part of the text is enough for a match, so callers may pass just the beginning of a sentence.
 */
const hurryTo = (app: App, text: string, step?: number) =>
  app.hurryTo(app.page.getByText(text), step);

/**
 * Gives the device names room by room without their keys, so homes can be compared after a serial
 * has changed. Names are sorted within a room: 'Lamp' and 'Gateway' become ['Gateway', 'Lamp'].
 */
const namesIn = ({ rooms }: { rooms: { deviceNames: object }[] }) =>
  rooms.map(({ deviceNames }) => Object.values(deviceNames).sort());

/** The home obeys, and the command has gone this way. */
async function switchFirst(app: App, room: string, command: object): Promise<void> {
  const { page } = app;
  await page.getByRole('navigation').getByRole('button', { name: room, exact: true }).click();
  // Clicks again until the cloud has recorded a matching command. A repeated click turns the
  // switch the other way, so callers name the device or the gateway and not the state it should
  // get.
  await expect(async () => {
    await page.locator('equip-card').getByRole('switch').first().click();
    expect(await house(app, '/commands')).toContainEqual(
      expect.objectContaining({ topic: 'device/ctrl', ...command }),
    );
  }).toPass();
}

journey('adds a new gateway over its hotspot, which Android finds', async ({ open }) => {
  const app = await pickGateway(open, 'android');
  const { page } = app;
  const log: string[] = [];
  // Gathers the page's console from here on, before the password is typed, for the check at the
  // end that it never appears there.
  page.on('console', (line) => log.push(line.text()));
  await expect(button(app, 'Wired network')).toBeVisible();
  await expectGoodLook(page, 'the two uplinks');
  await tap(app, 'Wireless network', 'I have connected');
  await enterWifi(app, 'corvant1');
  await expect(button(app, 'Next')).toBeVisible();
  await expectGoodLook(page, 'the button to hold');
  await tap(app, 'Next');

  // Nobody has held it down.
  await hurryTo(app, 'Search again', 15_000);
  // The phone is still on the home's network, so the claim has to be turned down.
  await page.locator('app-gateway').getByRole('button', { name: 'I have connected' }).click();
  await expect(page.getByText('Your phone isn’t on the gateway’s').first()).toBeVisible();
  const { serialNo, ssid } = await openHotspot(app, { lateBy: 1_000 });
  // With a second hotspot open the app can't simply take the only one; the journey has to pick the
  // right ssid from the list.
  await openHotspot(app);
  await page.clock.runFor(5_000);
  await tap(app, 'Search again');

  // The neighbour sets one up, too.
  await hurryTo(app, ssid, 5_000);
  await expectGoodLook(page, 'the hotspots');
  // A pattern, since the button may say more than the ssid.
  await tap(app, new RegExp(ssid));
  await hurryTo(app, 'Connect the route succeeded');
  await expectGoodLook(page, 'the steps');
  await hurryTo(app, 'Bind the gateway succeeded');
  await hurryTo(app, 'All Devices');
  await expect(button(app, 'Gateway')).toBeVisible();

  // The gateway has to be back and alive in the home, not just entered there.
  expect((await house(app)).things[serialNo].gateway).toMatchObject({ alive: 1 });
  const commands: { topic: string }[] = await house(app, '/commands');
  // The lists must agree in length and order: binding first, then the preferred uplink, then the
  // Wi-Fi, and leaving the hotspot last. An additional or swapped command fails.
  expect(commands.filter(({ topic }) => /^gateway\/(bind|cfg|exit)/.test(topic))).toMatchObject([
    { topic: 'gateway/bind' },
    { topic: 'gateway/cfg/sys', data: { networkPrefer: 'wireless' } },
    { topic: 'gateway/cfg/Wi-Fi', data: { encryption: 'psk2', ssid: 'Maple Street' } },
    { topic: 'gateway/exitAP', data: { save: true } },
  ]);
  expect(log.join()).not.toContain('corvant1');
});

journey('adds a wired gateway on iOS, after one that is somebody else’s', async ({ open }) => {
  const app = await pickGateway(open, 'ios');
  // The wired way has no Wi-Fi form between the choice of the network and the button to hold.
  await tap(app, 'Wired network', 'Next', 'I have connected');
  await expect(app.page.getByText('Your phone isn’t on the gateway’s').first()).toBeVisible();
  // Goes back to the page about the configuration mode, where joinByHand expects to begin.
  await app.emit('backButton');
  await joinByHand(app, (await openHotspot(app, { boundElsewhere: true })).ssid);
  await expect(button(app, 'Start connecting')).toBeVisible();
  await expectGoodLook(app.page, 'the cable');
  await tap(app, 'Start connecting');
  await hurryTo(app, 'This gateway belongs to another home already');
  // Closing the refusal leads to the start of the connection again, so the second gateway can be
  // joined by the same steps.
  await tap(app, 'OK');

  const { serialNo, ssid } = await openHotspot(app);
  await joinByHand(app, ssid);
  await tap(app, 'Start connecting');
  await hurryTo(app, 'The gateway is successfully bound');
  await hurryTo(app, 'All Devices');
  // Exactly one serial: the gateway that belongs to somebody else must not have got into this
  // home.
  expect(Object.keys((await house(app)).things)).toEqual([serialNo]);
});

journey(
  'adds a switch, and first the wired gateway that it needs, on Android',
  async ({ open }) => {
    const app = await pickGateway(open, 'android', ['Pravelo', 'Switch 2 Gang']);
    const { page, cloud } = app;
    await app.changePhone({ permissions: [LOCATION, 'android.permission.CAMERA'] });
    // A switch can't be added to a home without a gateway, so the wizard takes the way through the
    // gateway first and comes back to the switch by itself.
    await expect(page.getByText('Please bind Gateway first')).toBeVisible();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Add' }).click();
    const { serialNo } = await openHotspot(app);
    await tap(app, 'Wired network', 'Next');
    await hurryTo(app, 'Start connecting', 5_000);
    await app.emit('backButton');
    // Who goes back has the internet again.
    const network = () => page.evaluate(() => window.phone!.state.ssid);
    // Polled, because the phone needs a moment to return from the hotspot to its own Wi-Fi after
    // the back button.
    await expect.poll(network).toBe('Maple Street');
    // The hotspot opened above is still there, so the same gateway can be found a second time.
    await tap(app, 'Next');
    await hurryTo(app, 'Start connecting', 5_000);
    await tap(app, 'Start connecting');
    await hurryTo(app, 'The gateway is successfully bound');

    await hurryTo(app, 'I have turned on the device');
    // Only the gateway is in the home at this point; the switch comes nearby just below.
    expect(Object.keys((await house(app)).things)).toEqual([serialNo]);
    await cloud.control('POST', `homes/${app.guest.homeId}/nearby`, { type: 'Switch_2gang' });
    // The switch is nearby and the broker is heard before the button is pressed, so that nothing
    // announced during the search can be missed.
    await app.hearsBroker();
    await tap(app, 'I have turned on the device');
    await hurryTo(app, 'Device Room');
    // The room was stored as '1-Hall', but the page shows it as 'Hall'. It is chosen already,
    // without a tap.
    await expect(button(app, 'Device Room Hall')).toBeVisible();
    await tap(app, 'Save');
    await expect(page.locator('equip-card').first()).toBeVisible();
  },
);

journey('is told what may be wrong when the gateway stays off the Wi-Fi', async ({ open }) => {
  const app = await pickGateway(open, 'ios');
  await tap(app, 'Wireless network', 'I have connected');
  // This password is the wrong one; the journeys that succeed type 'corvant1'.
  await enterWifi(app, 'forgotten');
  await joinByHand(app, (await openHotspot(app)).ssid);
  await hurryTo(app, 'Config the WiFi...');
  await hurryTo(app, 'wrong WIFI name or password', 20_000);
  await expectGoodLook(app.page, 'the causes');
  // A gateway that didn't reach the Wi-Fi must leave nothing behind in the home.
  expect((await house(app)).things).toEqual({});

  await tap(app, 'Reconnect');
  await expect(button(app, 'Next')).toBeVisible();
  // Back goes one page at a time, from the button to hold to the Wi-Fi form, and from there it
  // asks before the entries are lost.
  await app.emit('backButton');
  await expect(app.page.getByRole('textbox', { name: 'SSID' })).toBeVisible();
  await app.emit('backButton');
  await expect(app.page.getByText('discard the current modification?')).toBeVisible();
});

journey('makes a home’s first switch gateway its master', async ({ open }) => {
  const app = await pickGateway(open, 'ios', ['VeltaPro', 'Switch Gateway']);
  // For this kind no uplink is chosen: the wizard goes straight to the Wi-Fi.
  await tap(app, 'I have connected');
  await enterWifi(app, 'corvant1');
  const { serialNo, ssid } = await openHotspot(app, { type: 'SwitchGateway' });
  await joinByHand(app, ssid);
  await hurryTo(app, 'Device Room');
  const { things } = await house(app);
  // The home was empty, so the new gateway is its first and only device, which is why it has to
  // become the master.
  expect(Object.keys(things)).toEqual([serialNo]);
  expect(things[serialNo].gateway).toMatchObject({ isMaster: 1 });
});

journey('replaces the gateway on the screen, and no other one', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo', clock: true });
  const { page } = app;
  // Taken before anything is replaced, as the later checks compare the whole home with it.
  const before = await house(app);
  // The demo home has more than one gateway. This one, whose serial begins with SG, is the one to
  // go.
  const old = Object.keys(before.things).find((serial) => serial.startsWith('SG'))!;
  await app.openPanel('Garage', 'Garage light');
  await page.locator('device-dropdown-menu').getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Setting' }).click();
  await tap(app, 'Replace the gateway', 'Continue', 'I have connected');
  await enterWifi(app, 'corvant1');
  const { serialNo, ssid } = await openHotspot(app, { type: 'SwitchGateway' });
  await joinByHand(app, ssid);

  await expect(page.getByText('Set backup data to the gateway')).toBeVisible({ timeout: 30_000 });
  await expect(page.getByText('Successful gateway replacement')).toBeVisible();
  await expectGoodLook(page, 'the replacement');
  const after = await house(app);
  // Expects the same devices with only one serial exchanged: from [old, other] comes [serialNo,
  // other]. Both sides are sorted, since the order of the keys doesn't matter.
  const serials = Object.keys(before.things).map((serial) => (serial === old ? serialNo : serial));
  expect(Object.keys(after.things).sort()).toEqual(serials.sort());
  // The new gateway and the devices have to keep their names and their rooms.
  expect(namesIn(after)).toEqual(namesIn(before));
  // The new gateway must have been told whose place it takes and been given a backup; what the
  // backup holds isn't checked.
  expect(await house(app, '/commands')).toContainEqual(
    expect.objectContaining({
      serial: serialNo,
      data: expect.objectContaining({ oldSerialNo: old, backup: expect.any(Object) }),
    }),
  );

  // The new one switches the garage.
  await hurryTo(app, 'All Devices');
  // This gateway is itself the device being switched, so its serial stands as the id in the data.
  await switchFirst(app, 'Garage', { data: expect.objectContaining({ id: serialNo }) });
});

journey('begins a replacement again whose end nobody has heard', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo', clock: true });
  const { page, cloud } = app;
  await app.reachesHome();
  const faults = `homes/${app.guest.homeId}/faults`;
  const before = await house(app);
  const old = Object.keys(before.things).find((serial) => serial.startsWith('GW'))!;
  const from = 'replace_gateway';
  // Opens the wizard directly with the serial to be replaced, instead of walking through the
  // menus.
  await openPage(app, '/manage/gateway/network-type', { from, replaces: old });
  await tap(app, 'Wired network');
  const { serialNo, ssid } = await openHotspot(app);
  await joinByHand(app, ssid);
  // Set only after the phone has joined, so that the replacement begins normally and just its
  // answer is missing.
  await cloud.control('PUT', faults, { silent: true });
  await tap(app, 'Start connecting');
  await hurryTo(app, 'The backup is from');
  await expectGoodLook(page, 'the backup');
  await hurryTo(app, 'Gateway response timeout', 10_000);
  // The new gateway is in the home although the app reports a timeout. The second attempt
  // therefore starts from a half-finished replacement and has to cope with a serial that is known
  // already.
  expect(Object.keys((await house(app)).things)).toContain(serialNo);

  // An empty object lifts the silence.
  await cloud.control('PUT', faults, {});
  await tap(app, 'OK');
  // The same serial is passed, so it is the same gateway that opens its hotspot again and not a
  // third one.
  await joinByHand(app, (await openHotspot(app, { serialNo })).ssid);
  await tap(app, 'Start connecting');
  await expect(page.getByText('Successful gateway replacement')).toBeVisible({ timeout: 60_000 });
  await hurryTo(app, 'All Devices');
  const { things } = await house(app);
  // A missing key reads as undefined: the old gateway has to be gone and the new one present.
  expect([things[old], things[serialNo]]).toEqual([undefined, expect.any(Object)]);
});

journey('takes a second hub for the first one’s place only', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo', clock: true });
  const { page } = app;
  const before = await house(app);
  const old = Object.keys(before.things).find((serial) => serial.startsWith('GW'))!;
  await tap(app, 'Add');
  await page.getByText('Add Device', { exact: true }).last().click();
  await tap(app, 'Pravelo', 'Gateway');
  // A home with a hub isn't given a second one; the wizard offers to replace the first instead.
  await expect(page.getByText('This home already has a gateway')).toBeVisible();
  await expectGoodLook(page, 'the offer');
  await app.shot('second-hub');
  await tap(app, 'Replace the gateway', 'Wired network');
  const { serialNo, ssid } = await openHotspot(app);
  await joinByHand(app, ssid);
  await tap(app, 'Start connecting');
  await expect(page.getByText('Successful gateway replacement')).toBeVisible({ timeout: 60_000 });
  const after = await house(app);
  expect([after.things[old], after.things[serialNo]]).toEqual([undefined, expect.any(Object)]);
  // Besides the exchanged serial nothing may differ: names and rooms are as before.
  expect(namesIn(after)).toEqual(namesIn(before));

  await hurryTo(app, 'All Devices');
  // Commands for the kitchen have to go through the new hub, or the devices behind it could no
  // longer be switched.
  await switchFirst(app, 'Kitchen', { serial: serialNo });
});

journey('lives with two hubs that another phone has brought together', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page, cloud } = app;
  const homes = `homes/${app.guest.homeId}`;
  const { things } = await house(app);
  const first = Object.keys(things).find((serial) => serial.startsWith('GW'))!;
  // The list tells them apart by their last four figures.
  const second = `GW${app.guest.telephone}9`;
  // The second hub is entered through the cloud's own service, because the app itself only offers
  // a replacement.
  await cloud.call('POST', 'member-management/home-gateway-service', {
    homeId: app.guest.homeId,
    serialNo: second,
    randomNo: '4711',
  });
  // With the second hub offline, a command sent through it would reach nothing, so both phones
  // have to choose the first.
  await cloud.control('PUT', `${homes}/devices/${second}`, { alive: 0 });
  // The same guest uses an Android and an iOS phone, and both must send their commands through the
  // same hub.
  for (const phone of [app, await open({ phone: 'ios', guest: app.guest })]) {
    await phone.page.goto('/');
    await phone.reachesHome();
    await switchFirst(phone, 'Kitchen', { serial: first });
  }

  // Each has its row and its pages.
  await cloud.control('PUT', `${homes}/firmware/BlemeshGateway`, {
    version: '1.3.0',
    forceUpgrade: true,
  });
  await page.goto('/');
  await tap(app, 'Update');
  for (const [hub, state] of [
    [first, 'ONLINE'],
    [second, 'OFFLINE'],
  ]) {
    await expectGoodLook(page, 'the list of devices');
    // The row is found by the last four characters of the serial, which the list shows after the
    // word Gateway.
    await tap(app, new RegExp(`^Gateway ${hub.slice(-4)}`));
    await expect(page.getByText(hub)).toBeVisible();
    await tap(app, 'Gateway manage');
    await expect(page.getByText(state, { exact: true })).toBeVisible();
    await app.shot(`hub-${state}`);
    // Two steps back, from the managing page over the hub's own page to the list, where the next
    // round begins.
    await tap(app, 'Back', 'Back');
  }
  await app.shot('two-hubs');
});

journey('changes no neighbour’s gateway that answers in place of the home’s', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo', clock: true });
  await app.changePhone({ permissions: [LOCATION] });
  await app.reachesHome();
  const serialNo = Object.keys((await house(app)).things).find((id) => id.startsWith('GW'))!;
  // Opened first and alone, so the neighbour's hotspot is the one that the phone finds.
  const neighbour = await openHotspot(app, { boundElsewhere: true });
  await openPage(app, '/manage/gateway/network-type', { from: 'change_con_type', serialNo });
  await tap(app, 'Wireless network', 'I have connected');
  await enterWifi(app, 'corvant1');
  await tap(app, 'Next');
  await hurryTo(app, 'This is another gateway');
  await expectGoodLook(app.page, 'the refusal');
  // Picks the commands that configure a gateway or end its hotspot, whichever gateway they went
  // to.
  const told = async () =>
    (await house(app, '/commands')).filter((it: { topic: string }) => /cfg|exit/.test(it.topic));
  // The app has to notice the foreign serial before it sends any settings.
  expect(await told()).toEqual([]);

  // Its hotspot stays open.
  await openHotspot(app, { serialNo });
  await tap(app, 'OK', 'Next');
  await hurryTo(app, 'Change Success');
  // Several commands have gone out by now; the set reduces them to their serials, and only the
  // home's gateway may be among them.
  expect(new Set((await told()).map((it: { serial: string }) => it.serial))).toEqual(
    new Set([serialNo]),
  );
  // The neighbour's hotspot still heads the list, so nothing has made that gateway leave its
  // configuration mode.
  expect((await app.cloud.control('GET', `homes/${app.guest.homeId}/hotspots`))[0].ssid).toBe(
    neighbour.ssid,
  );

  // The next one needs no password.
  await openPage(app, '/manage/gateway/network-type', { from: 'change_con_type', serialNo });
  // Confirm takes the place of enterWifi here: the form can be sent without typing the password
  // again.
  await tap(app, 'Wireless network', 'I have connected', 'Confirm');
  await expect(heading(app, 'Bring the gateway into configuration mode')).toBeVisible();
});

journey('opens the home only when a hub is back on its new Wi-Fi', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo', clock: true });
  const { page } = app;
  await app.reachesHome();
  const { things } = await house(app);
  // Chosen by its type and not by its serial, as the demo home also holds gateways of another
  // kind. Only the serial is kept from the entry found.
  const [serialNo] = Object.entries(things as Record<string, { gateway?: { type?: string } }>).find(
    ([, { gateway }]) => gateway?.type === 'Gateway',
  )!;
  const from = 'change_con_type';
  await openPage(app, '/manage/gateway/network-type', { from, serialNo });
  await tap(app, 'Wireless network', 'I have connected');
  // The wrong password, so the gateway doesn't come back and the app has to voice its doubt
  // instead of opening the home.
  await enterWifi(app, 'forgotten');
  const { ssid } = await openHotspot(app, { serialNo });
  await joinByHand(app, ssid);
  await hurryTo(app, 'Most often, the Wi-Fi password is wrong', 5_000);
  await expectGoodLook(page, 'the doubt');
  await tap(app, 'Cancel');

  // The phone is still on the hotspot after joinByHand, so it is put back on the home's Wi-Fi
  // before the second attempt.
  await app.changePhone({ ssid: 'Maple Street', internet: true });
  await page.locator('app-secret-field input').tap();
  // Cancel has led back to the form with the old password in it. Nine presses, one for each letter
  // of 'forgotten', empty the field before the right one is typed.
  for (let left = 'forgotten'.length; left; left--) await page.keyboard.press('Backspace');
  await page.keyboard.type('corvant1');
  await page.keyboard.press('Enter');
  await page.locator('select-wireless > button').click();
  // The same gateway opens its hotspot again, as its settings are to be corrected and no other one
  // is to be added.
  await joinByHand(app, (await openHotspot(app, { serialNo })).ssid);
  await hurryTo(app, 'Change Success');
  // The home opens only now, after the success, and not after the first attempt.
  await hurryTo(app, 'All Devices');
});
