/*
 * Follows one installation through a gateway's hotspot, from scanning three labels to a finished
 * home. The journey works on two sides: it taps through the page, and through `house` it asks the
 * simulated cloud to put devices nearby and to tell what has arrived. The ids of those devices go
 * into the labels the phone scans, and come back in the closing checks. The page's clock is
 * replaced before the first load so that long waits can be jumped over, and the moment kept in
 * `pushedAt` anchors both jumps during the upload.
 */
import { DEMO_TEMPLATE } from '../simulator/cloud/demo-template.ts';
import { enterEngineeringMode, openPage } from './support/installer.ts';
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

journey.use({ actionTimeout: 20_000 });

/**
 * The id starts right after the first 20 characters and the product number sits just before the
 * last word, so `label(light, '02')` ends in `02CORVANT`.
 */
const label = (id: string, product: string) =>
  `SecurityCode20Chars0${id}83FED3407A939723A5C639B26916D505${product}CORVANT`;

/**
 * Several matches would make a click fail, so the last in the document is taken.
 */
const button = ({ page }: App, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last();
/**
 * Hidden copies are dropped before `first` chooses; the other way round, a hidden first match
 * would mask a visible second.
 */
const shown = ({ page }: App, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).first();

const waitFor = (app: App, text: string) =>
  expect(shown(app, text)).toBeVisible({ timeout: 20_000 });

/**
 * Reads the page's clock and not the test's own, for the two part ways with the first jump.
 */
const now = ({ page }: App) => page.evaluate(() => Date.now());

/** A switch, a scene switch and a curtain of the series whose labels tell a product number. */
function template() {
  const { rooms, devices, scenes, automation, constructedRooms } = DEMO_TEMPLATE.content;
  // The trip through JSON makes a copy, so the shared template keeps its names. An id the template
  // lacks throws here, as there is no text to replace in.
  const classic = (id: string) =>
    JSON.parse(JSON.stringify(devices.find((each) => each.id === id)).replaceAll('Velta', ''));
  const action = JSON.stringify([{ type: 'scene', id: '2' }]);
  const trigger = JSON.stringify([{ type: 'device', id: '3', payload: { status: { 2: 0 } } }]);
  return {
    // The gateway goes by this order: once the others have joined, the curtain has missed its turn.
    rooms: rooms.map((room, at) => ({ ...room, devlists: [['8'], [], ['3', '4']][at] })),
    devices: ['3', '4', '8'].map(classic),
    gateways: [],
    scenes: scenes.map((scene) => ({
      ...scene,
      name: `${scene.name} (flat)`,
      lists: scene.lists.slice(0, 1),
    })),
    automation: [{ ...automation[0], name: 'Last light', trigger, action }],
    constructedRooms,
  };
}

/**
 * Jumps to shortly before a wait that began at `since` ends. After a jump the app takes the broker for dead, so
 * the last seconds pass by themselves, and the command at their end finds a road.
 */
async function skipMostOf(app: App, since: number, wait: number): Promise<void> {
  // With a wait of 40 seconds, begun 3 seconds ago, this jumps 40 - 5 - 3 = 32 seconds. Once the
  // last 5 seconds have begun the sum turns negative, and `max` makes it no jump at all.
  await app.page.clock.fastForward(Math.max(0, since + wait - 5_000 - (await now(app))));
}

journey(
  'scans a flat, adds the device that stayed out, and sets the gateway up',
  async ({ open }) => {
    journey.setTimeout(120_000);
    const app = await open({ phone: 'ios', home: 'demo' });
    const { page, cloud } = app;
    const house = (method: string, path = '', body?: object) =>
      cloud.control(method, `homes/${app.guest.homeId}${path}`, body);
    const near = async (body: object): Promise<string> => (await house('POST', '/nearby', body)).id;
    const scan = async (name: string | RegExp, qrCode: string) => {
      await app.changePhone({ qrCode });
      await button(app, name).click();
    };
    const received = async () => JSON.stringify(await house('GET', '/commands'));
    const light = await near({ type: 'Switch_2gang' });
    const keys = await near({ type: 'SceneSwitch_4gang' });
    // `never` keeps the curtain out of the first round; it is put nearby again under the same id
    // later, so its label still fits.
    const curtain = await near({ type: 'Curtain_1gang', result: 'never' });
    await cloud.call('POST', 'app-management/house-template-service', {
      name: 'Flat',
      content: template(),
    });
    // Gathers the frames of the page's sockets in one text. The listener must stand before the
    // page loads, or the first frames would be missed.
    let heard = '';
    page.on('websocket', (socket) =>
      socket.on('framereceived', ({ payload }) => (heard += String(payload))),
    );
    await page.clock.install();
    await page.goto('/?phone=ios');
    await enterEngineeringMode(app);
    await app.reachesHome();
    await button(app, 'Flat').click();
    await button(app, /install/i).click();
    await expect(page).toHaveURL(/create_home/);
    // No screen leads onto this road, nor back to it from the hotspot.
    await openPage(app, '/engmode/install');
    await expect(shown(app, '0/3')).toBeVisible();
    // It has slid in, and takes taps.
    await expect(page.locator('vob-nav-bar:visible')).toHaveCount(1);

    await scan(/^Curtain Switch/, label(curtain, '13'));
    await expect(shown(app, '1/3')).toBeVisible();
    await button(app, '2F·Bedroom').click();
    await scan(/^Switch 2 Gang/, label(light, '02'));
    await expect(shown(app, '2/3')).toBeVisible();
    await expectGoodLook(page, 'the scanning');
    // The label of a plain switch is refused for a scene switch, and the count stays, since the
    // right label then makes it 3/3.
    await scan(/^Scene Switch/, label(light, '02'));
    await expect(shown(app, 'Invalid device type')).toBeVisible();
    await scan(/^Scene Switch/, label(keys, '05'));
    await expect(shown(app, '3/3')).toBeVisible();
    await button(app, 'Next').click();
    await expect(page.locator('app-gateway-get-wlan')).toBeVisible();
    await openPage(app, '/engmode/install', { from: 'gateway' });

    await waitFor(app, 'Wait for connecting');
    await expect(page.locator('app-wait-complete circle.on')).toHaveCount(2, { timeout: 15_000 });
    await expectGoodLook(page, 'the waiting');
    await page.clock.fastForward(600_000);
    await waitFor(app, 'Query status of gateway');
    await page.clock.fastForward(10_000);
    await waitFor(app, '1 device not installed');
    await expectGoodLook(page, 'the missing device');

    await near({ id: curtain, type: 'Curtain_1gang' });
    await app.hearsBroker();
    await app.changePhone({ qrCode: label(curtain, '13') });
    await button(app, /Curtain1/).click();
    await page.locator('app-scan-code .button').first().click();
    await button(app, 'I have turned on the device').click();
    await waitFor(app, 'All device installed');
    // Taken before the tap, so it lies a little before the true start, and the jumps land rather
    // too early than too late.
    const pushedAt = await now(app);
    await button(app, 'Next').click();
    await waitFor(app, 'Uploading rooms and scenes');
    await expect.poll(() => heard).toContain('Leave (flat)');
    await skipMostOf(app, pushedAt, 40_000);
    await expect.poll(received, { timeout: 15_000 }).toContain('automation/add');
    // Counts from the same moment as the 40 seconds above: at 41 seconds the jump is 14 long.
    await skipMostOf(app, pushedAt, 60_000);
    await waitFor(app, 'Finished to install');
    await expectGoodLook(page, 'the result');

    // The gateway has had rooms of these names, and gets no second ones.
    const { rooms, scenes } = await house('GET');
    // Yields one entry per room of that name, so a result of length one also proves that there is
    // no second such room. Of its devices just the last two are compared.
    const idsIn = (name: string): string[] =>
      rooms.flatMap((room: { roomName: string; deviceIds: string[] }) =>
        room.roomName === name ? [room.deviceIds.slice(-2)] : [],
      );
    expect(idsIn('2-Living room')).toEqual([[expect.any(String), curtain]]);
    expect(idsIn('3-Bedroom')).toEqual([[light, keys]]);
    const { reportId, action } = scenes.at(-1);
    expect(JSON.parse(action)).toMatchObject([{ id: light }]);
    const commands = await received();
    expect(commands).toContain('Reading lamp');
    expect(commands).toContain(`{"type":"scene","id":"${reportId}"}`);
    expect(commands).toContain(`{"2":{"mode":2,"sceneId":${reportId}}}`);

    await button(app, 'Settings of curtain').click();
    await expect(button(app, /Curtain1/)).toBeVisible();
    await button(app, /Curtain1/).click();
    await expect(page).toHaveURL(new RegExp(`equip/detail;id=${curtain}`));
    await app.emit('backButton');
    await expect(page).toHaveURL(/curtain-setting/);
    await app.emit('backButton');
    await button(app, 'Enter trial mode').click();
    await expect(page).toHaveURL(/trial-mode/);
    await expect(
      page
        .locator('app-trial-mode')
        .getByText(/Curtain/)
        .first(),
    ).toBeVisible();
    await button(app, 'Close').click();
    await expect(page).toHaveURL(/complete;.*finished=true/);
    // The gateway has had five scenes before.
    await expect(page.locator('app-home-counts dd')).toHaveText(['3', '3', '7', '1']);
    await button(app, 'Install next home').click();
    await expect(page.getByRole('heading', { name: 'My Templates' })).toBeVisible();
  },
);
