/*
 * Installs homes from templates, once to the end with two phones and two gateways, and once with
 * breaks and faults on the way. The taps go to the app; `houseOf` finds the home that the
 * installation has made and gives access to its simulated site, where devices lose power, are
 * pressed or swapped, and faults are set. What the app has told the cloud is read back through
 * `requests`. The installing phone runs on a clock that `hurryTo` moves on until a text shows.
 * After a gateway has joined, the app has to hear the broker before devices are added.
 */
import { DEMO_TEMPLATE } from '../simulator/cloud/demo-template.ts';
import { Day } from './support/day.ts';
import { enterEngineeringMode } from './support/installer.ts';
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';
import { letIn } from './support/people.ts';

journey.use({ actionTimeout: 20_000 });

const SETUP = 'app-management/template-setup-service';
const PERMISSIONS = ['android.permission.CAMERA', 'android.permission.ACCESS_FINE_LOCATION'];

const button = ({ page }: App, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last();
const row = ({ page }: App, text: string) => page.getByRole('listitem').filter({ hasText: text });
const notice = ({ page }: App, text: string) => page.getByText(text).first();
const count = ({ page }: App) => page.locator('.dock .count:visible').last();

async function tap(app: App, ...names: (string | RegExp)[]): Promise<void> {
  for (const name of names) await button(app, name).click();
}

/**
 * Pages that lie behind the front one can keep their texts in the document; the visible filter
 * stops them from ending the wait too soon. Long waits take a larger `step`, as the distribution
 * does with 5,000.
 */
const hurryTo = (app: App, text: string | RegExp, step = 2_500) =>
  app.hurryTo(app.page.getByText(text, { exact: true }).filter({ visible: true }), step);

/** The house that is being installed. */
async function houseOf({ cloud }: App) {
  // The home is found by its name, so it must have been created before this is called; otherwise
  // reading `homeId` throws.
  const homes = (await cloud.call('GET', 'member-management/get-home-service')).body;
  const { homeId } = homes.find(({ homeName }: { homeName: string }) => homeName === 'Flat 12');
  return (method: string, path = '', body?: object) =>
    cloud.control(method, `homes/${homeId}${path}`, body);
}

async function scanTouchPanel(app: App): Promise<void> {
  // The code carries the guest's telephone, so that different guests scan different panels.
  const qrCode = `https://corvant.example/panel?qrCode=UI:${app.guest.telephone}`;
  await app.changePhone({ qrCode, permissions: PERMISSIONS });
  await expect(button(app, /^1F·Living room·/)).toBeVisible();
  await tap(app, 'Add', 'Use camera', 'OK');
}

async function requests(
  { cloud, guest }: App,
  operation: string,
): Promise<Record<string, unknown>[]> {
  const all = await cloud.control('GET', `accounts/${guest.telephone}/requests`);
  return (all as { operation: string; params: Record<string, unknown> }[])
    .filter((each) => each.operation === operation)
    .map(({ params }) => params);
}

journey('installs three rooms and two gateways to the end', async ({ open }) => {
  journey.setTimeout(180_000);
  const app = await open({ phone: 'ios', home: 'demo', clock: true });
  const { page } = app;
  await app.reachesHome();
  await app.cloud.control('POST', `accounts/${app.guest.telephone}/templates`);
  await enterEngineeringMode(app);
  await tap(app, 'Three rooms', 'Start to install');
  await page.getByRole('textbox', { name: 'Home name' }).fill('Flat 12');
  await tap(app, /^Address/, 'Not Set', 'Zhejiang', 'Hangzhou', 'Xihu', 'Next');
  await hurryTo(app, 'Gateway Settings');
  // The three choices of region arrive as one area code, that of the district.
  expect(await requests(app, `POST ${SETUP}/home`)).toMatchObject([{ homeAreaCode: '330106' }]);
  const house = await houseOf(app);
  let places: { id: string; place: string }[] = await house('GET', '/site');
  // Looks into `places` at the time of the call, so after the swap below it gives the new ids
  // without being changed.
  const at = (wanted: string) => places.find(({ place }) => place === wanted)!.id;

  // The fuse of the leak sensor is still out.
  await house('PUT', '/site/6', { powered: false });
  await scanTouchPanel(app);
  await app.hearsBroker();
  await tap(app, /Living room.* 0\/4/, 'Batch Install');
  await hurryTo(app, '1/4');
  await tap(app, '1F·Kitchen');
  await expect(row(app, 'Leak sensor')).toContainText('Uncompleted');
  // A colleague only looks, and goes back.
  const colleague = await open({ phone: 'android', guest: app.guest });
  await colleague.reachesHome();
  await enterEngineeringMode(colleague);
  await tap(colleague, 'Three rooms - Flat 12', /Living room.* 1\/4/);
  await expect(button(colleague, 'Batch Install')).toBeVisible();
  // Going back and in again must not alter the count: the colleague's visit leaves the joining as
  // it is.
  await tap(colleague, 'Back', /Living room.* 1\/4/);
  await house('PUT', '/site/6', { powered: true });
  await hurryTo(app, '2/4');
  await expectGoodLook(page, 'the joining');

  // Two equal switches: the kitchen's is known by a tap on the wall, and by its lamp.
  await tap(app, 'To bind');
  await expect(page.getByText('1F·KitchenWorktop')).toBeVisible();
  const second = page.locator('app-bind-confirm-deivce li').nth(1);
  // While the page still reads how the keys stand, it can't tell that one was pressed: one presses again.
  let key = 0;
  await tap(colleague, '1F·Living room', 'To bind');
  // Both phones share `key`, which flips before a press, so a press is a change from the state the
  // last one left: 1, 0, 1 and so on. One try waits 3 seconds for the mark and then presses anew,
  // for up to 45 seconds per phone.
  for (const { page } of [app, colleague]) {
    await expect(async () => {
      key = 1 - key;
      await house('POST', `/devices/${at('5')}/operate`, { status: { 2: key } });
      const pressed = page.getByRole('listitem').filter({ hasText: 'last pressed' });
      await expect(pressed).toBeVisible({ timeout: 3_000 });
    }).toPass({ timeout: 45_000 });
    // The press marks a device but chooses none; that is left to the person.
    await expect(page.getByRole('radio', { checked: true })).toHaveCount(0);
  }
  await second.getByRole('switch').click();
  // Searches the things for the one that holds the device, and reads its first key. An unknown
  // device counts as off, since `undefined` lets `some` go on.
  const isOn = async (place: string) =>
    Object.values<{ devices: Record<string, { payload: { status: number[] } }> }>(
      (await house('GET')).things,
    ).some(({ devices }) => devices[at(place)]?.payload.status[1]);
  await expect.poll(() => isOn('5')).toBe(true);
  // The twin must stay dark, or the lamp would not tell the two apart.
  expect(await isOn('3')).toBe(false);
  await expectGoodLook(page, 'the equal devices');
  await second.locator('label').click();
  await tap(app, 'Confirm');
  // The cloud has given the last switch its place, before which the colleague stands.
  const rows = colleague.page.locator('app-bind-confirm-deivce');
  await expect(rows.getByRole('status')).toHaveText('Completed');
  await expect(rows.getByRole('listitem')).toHaveCount(0);
  await colleague.shot('completed');
  await hurryTo(app, '4/4');
  await tap(app, 'Next');

  // The second gateway gets onto the Wi-Fi first.
  await tap(app, 'Select Gateway');
  await page.getByRole('radio', { name: /Bedroom/ }).click();
  await expectGoodLook(page, 'the gateways');
  // The network's name is needed when the phone changes over to it, the serial number in the
  // closing checks.
  const { ssid, serialNo } = await house('POST', '/hotspots', { type: 'SwitchGateway' });
  await tap(app, 'Add', 'I have connected');
  await expect(page.getByRole('textbox', { name: 'SSID' })).toHaveValue('Maple Street');
  await page.locator('app-secret-field input').tap();
  await page.keyboard.type('corvant1');
  await page.keyboard.press('Enter');
  await page.locator('select-wireless > button').click();
  await expect(page.getByRole('heading', { name: /configuration mode/ })).toBeVisible();
  await tap(app, 'Next');
  await expect(page.getByRole('heading', { name: 'Connect to the gateway' })).toBeVisible();
  await app.changePhone({ ssid, internet: false });
  await page.locator('app-gateway').getByRole('button', { name: 'I have connected' }).click();
  await hurryTo(app, '0/2', 1_000);
  await app.hearsBroker();
  await tap(app, /Bedroom.* 0\/2/, 'Batch Install');
  await hurryTo(app, '2/2');
  await tap(app, 'Next');

  // With this scene failing, the distribution halts at 1/6; the fault is lifted before Retry,
  // which then carries the rest through as well.
  await house('PUT', '/faults', { failingScene: 'Leave' });
  await tap(app, 'Batch distribution');
  await hurryTo(app, 'The gateway did not answer in time');
  await expect(count(app)).toHaveText('1/6');
  await expectGoodLook(page, 'the failed scene');
  await house('PUT', '/faults', {});
  await row(app, 'Leave').getByRole('button', { name: 'Retry' }).click();
  await hurryTo(app, '6/6', 5_000);

  // A broken switch and the scene panel are swapped: what names the one is made anew, the other gets its keys.
  await page.locator('distribute-scene vob-nav-bar').getByRole('button').click();
  for (const place of ['4', '5']) await house('PUT', `/site/${place}`, { swapped: true });
  // The swap brings other devices to these places, so the ids have to be read again.
  places = await house('GET', '/site');
  // Two of the four devices here are the swapped ones, so the count has fallen from 4/4 to 2/4.
  await tap(app, 'Three rooms - Flat 12', 'OK', /Living room.* 2\/4/, 'Batch Install');
  await hurryTo(app, '4/4');
  await tap(app, 'Next');
  // Two of the six results still hold after the swap; the other four are distributed again.
  await expect(count(app)).toHaveText('2/6');
  await tap(app, 'Batch distribution');
  await hurryTo(app, '6/6', 5_000);
  await tap(app, 'Done');
  await expect(page.getByRole('alertdialog')).toContainText('hand it over');

  expect((await app.cloud.call('GET', SETUP)).body).toEqual([]);
  const sent = await requests(app, `POST ${SETUP}/automation/scene/create`);
  // A request names either a scene or an automation, and `??` takes whichever id is there.
  expect(sent.map((each) => each['sceneId'] ?? each['automationId'])).toEqual(['1', '2', '2', '3']);
  const { homeId, rooms, things, scenes } = await house('GET');
  const panel = { homeId, macId: at('4') };
  const keys = await app.cloud.call('GET', 'automation-management/scene-button-service', panel);
  expect(Object.keys(keys.body)).toEqual(['1', '2']);
  expect(things[serialNo].gateway.isMaster).toBe(0);
  // Sorting puts the ids in the order of their text and not of their places, which is why 6 stands
  // before 5 here.
  expect(rooms.map(({ deviceIds }: { deviceIds: string[] }) => deviceIds.sort())).toEqual([
    [at('3'), at('4'), expect.stringMatching(/^TP/)],
    [at('6'), at('5')],
    [at('7'), at('8'), serialNo],
  ]);

  // The owner's home works: a leak switches the kitchen's lamp on.
  expect(scenes).toHaveLength(3);
  // The lamp is switched off first, so that finding it on afterwards can only be the work of the
  // alarm.
  await house('POST', `/devices/${at('5')}/operate`, { status: { 1: 0 } });
  await house('POST', `/devices/${at('6')}/operate`, { firstAlarm: 1 });
  await expect.poll(() => isOn('5')).toBe(true);

  // It is a home like any other now, and goes to those who will live in it.
  const heir = await letIn(app, homeId);
  await tap(app, 'Open this home');
  await hurryTo(app, 'All Devices');
  await tap(app, 'My Account', /^Home Settings/, /^Member Manage/);
  await tap(app, `Transfer To ${heir.userName}`, 'OK');
  await hurryTo(app, 'Home Members');
  // Asked with the heir's own account, to see the home from the new owner's side.
  const homes = (await heir.cloud.call('GET', 'member-management/get-home-service')).body;
  expect(homes).toMatchObject([{ homeName: 'Flat 12', isOwner: true, isEngMode: false }]);
});

journey('leaves an installation twice, and takes it up from another home', async ({ open }) => {
  journey.setTimeout(120_000);
  const app = await open({ phone: 'android', home: 'demo', clock: true });
  const { page, cloud } = app;
  // One gateway and two leak sensors, which can't show themselves.
  const { rooms, gateways, devices, constructedRooms } = DEMO_TEMPLATE.content;
  const panel = { ...gateways[0], devices: ['6', '9'] };
  // Sensor 9 will be a copy of this one, so the two differ in nothing but the id.
  const sensor = devices.find(({ id }) => id === '6');
  const content = {
    rooms: [{ ...rooms[0], devlists: ['1', '6', '9'] }],
    gateways: [panel],
    devices: [panel, sensor, { ...sensor, id: '9' }],
    scenes: [],
    automation: [],
    constructedRooms,
  };
  await app.reachesHome();
  // Template and home are made by calls to the cloud, so the app finds an installation it has not
  // begun itself.
  const made = await cloud.call('POST', 'app-management/house-template-service', {
    name: 'Cellar',
    content,
  });
  await cloud.call('POST', `${SETUP}/home`, { templateId: made.body.temId, homeName: 'Flat 12' });
  const house = await houseOf(app);
  const { homeId } = await house('GET');
  const haveJoined = async () => {
    const [{ things }, mounted] = [await house('GET'), await house('GET', '/site')];
    // An id counts as joined once it occurs somewhere in the text of the home's things.
    return mounted.every(({ id }: { id: string }) => JSON.stringify(things).includes(id));
  };
  // A fault strikes one request and is then used up: the journey does not lift it, yet the same
  // step succeeds at the second try.
  const fault = (operation: string, how: object) =>
    cloud.control('POST', `accounts/${app.guest.telephone}/faults`, { operation, ...how });
  await enterEngineeringMode(app);
  const takeUp = () => tap(app, 'Cellar - Flat 12');

  await takeUp();
  await fault(`POST ${SETUP}/gateway`, { code: 1406 });
  await scanTouchPanel(app);
  await expect(notice(app, 'Restore the gateway to factory Settings')).toBeVisible();
  await scanTouchPanel(app);
  await expect(count(app)).toHaveText('1/1');
  await tap(app, 'Back');

  await takeUp();
  await tap(app, /Living room.* 0\/2/);
  for (const joined of ['1/2', '2/2']) {
    await app.hearsBroker();
    await tap(app, /need add separately/, 'I have turned on the device');
    await expect(page.getByRole('timer')).toBeVisible();
    // The second one joins while the phone sleeps in a pocket.
    if (joined === '2/2')
      await new Day(app, homeId).sleep(() => expect.poll(haveJoined).toBe(true));
    else await expectGoodLook(page, 'the single device');
    await expect(notice(app, 'Bind Success')).toBeVisible();
    await hurryTo(app, joined);
  }
  expect(await requests(app, `POST ${SETUP}/device`)).toMatchObject([
    { deviceId: '9' },
    { deviceId: '6' },
  ]);

  // A gateway that has lost its power stops the last step.
  await tap(app, 'Next');
  await expect(button(app, 'Batch distribution')).toBeVisible();
  await house('PUT', '/faults', { silent: true });
  await tap(app, 'Batch distribution');
  await hurryTo(app, /gateway is offline or the network is poor/);
  await tap(app, 'Back');
  await house('PUT', '/faults', {});
  await takeUp();
  // Taking the installation up has led straight back to the page where it broke off, so the
  // distribution can start again at once.
  await tap(app, 'Batch distribution');
  await hurryTo(app, '1/1', 5_000);

  // Only the cloud's own word finishes it.
  await fault('home/finish', { code: 400 });
  await tap(app, 'Done');
  await expect(notice(app, 'Invalid request')).toBeVisible();
  await tap(app, 'Done', 'Install next home');
  await expect(button(app, 'Cellar')).toBeVisible();
  // The installation is gone from the list, while the template stays for the next home.
  await expect(button(app, 'Cellar - Flat 12')).toBeHidden();

  // Another phone has made this home, and this one opens it all the same.
  await tap(app, 'Back');
  await expect(page.locator('header-bar').getByText('Flat 12')).toBeVisible();
});
