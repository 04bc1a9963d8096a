/*
 * Drives the app in a browser against a simulated cloud, through hub upgrades, resets, the RS-485
 * bus and the screens of touch panels. A journey opens an app for a guest with a demo home, acts
 * on the page by role and label, and compares what the page tells with what the cloud has stored.
 * State is prepared through the cloud's control calls, which write below the guest's own home, so
 * the firmware or fault has to be set before the step that meets it. The upgrades depend on time:
 * the simulated clock is passed first, and then the app's next question is awaited.
 */
import { type App, type Setting, expect, journey } from './support/journey.ts';
import { enlargeText, expectGoodLook } from './support/look.ts';

/** The app asks for a job every 6 s. */
const JOB = { timeout: 45_000 };
/** A job of the simulated cloud has ended after so many seconds. */
const JOB_TAKES = 20;

/**
 * Takes the last match, so a dialog or page that is added later in the document wins over an equal
 * label behind it. With a string the whole name has to match; with a pattern Playwright ignores
 * `exact`, so patterns bring their own anchors.
 */
const button = (app: App, name: string | RegExp) =>
  app.page.getByRole('button', { name, exact: true }).last();
const heading = (app: App, name: string | RegExp) => app.page.getByRole('heading', { name });
const notice = (app: App, text: string) => app.page.locator('toast-widget').getByText(text).first();
/**
 * Writes below the home of the app's own guest, so journeys that run side by side with other
 * guests don't change each other's firmware or faults.
 */
const control = (app: App, path: string, body: object) =>
  app.cloud.control('PUT', `homes/${app.guest.homeId}/${path}`, body);

/** The list of all devices, as the reminder of a firmware that must be taken opens it. */
async function openDevice(
  open: (setting: Setting) => Promise<App>,
  name: string,
  before?: (app: App) => Promise<unknown>,
): Promise<App> {
  // The order counts. Firmware is set in the cloud first, `before` included, and then the page is
  // loaded anew, so that the app starts with these versions. The forced BlemeshGateway upgrade
  // brings up the reminder whose Update button leads to the list. Without it there is no such
  // button, and the click would time out.
  const app = await open({ phone: 'android', home: 'demo' });
  await before?.(app);
  await control(app, 'firmware/BlemeshGateway', { version: '1.3.0', forceUpgrade: true });
  await app.page.goto('/');
  await button(app, 'Update').click();
  await app.reachesHome();
  // The name is anchored at the start, so 'Gateway' passes over 'Wired gateway'. It goes into the
  // pattern unescaped, so a name with characters such as a bracket or a plus would need escaping.
  await app.page
    .locator('app-equipment')
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .first()
    .click();
  return app;
}

/**
 * Reads the payload from the cloud and not from the page: the device's id is found by its name,
 * then its entry is picked from the things of the home. Each call asks anew, so a result kept from
 * earlier stays as it was and can serve as the state before a change.
 */
async function payloadOf(app: App, name: string): Promise<Record<string, unknown>> {
  const { id } = await app.device(name);
  const { things } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  return things[id].gateway.payload;
}

journey('follows an upgrade of the hub that stops at 45 % and goes on', async ({ open }) => {
  journey.slow();
  const app = await openDevice(open, 'Gateway', (it) =>
    control(it, 'firmware/Gateway_COO', { version: '41108', stallsAt: 45 }),
  );
  // A locator is looked up anew at each expectation, so this one constant follows the row from the
  // offer through waiting and 45% to the latest version.
  const firmware = button(app, /^Firmware version/);
  await expect(firmware).toContainText(/Updateable.*Zigbee:41104/);
  await expectGoodLook(app.page, 'the hub');
  await firmware.click();
  await expect(app.page.getByRole('alertdialog')).toContainText('Latest version 41108');
  await button(app, 'Confirm').click();
  await expect(firmware).toContainText('Waiting');
  // Passing 20 s brings the job to its stop, but the row changes when the app asks next. At one
  // question every 6 s, the 45 s of JOB leave room for about seven.
  await app.passTime(JOB_TAKES);
  await expect(firmware).toContainText('45%', JOB);
  await app.shot('gateway-detail');

  // The job is the cloud's: who comes back finds it where it stands.
  await button(app, 'Gateway manage').click();
  await expect(button(app, /^Connect mode/)).toContainText(/Wire(d|less)/);
  await button(app, 'Back').click();
  await expect(firmware).toContainText('45%');
  // The same version without `stallsAt` lifts the stop. The job that stands at 45% then runs to
  // its end once another 20 s have passed; nobody confirms the upgrade a second time.
  await control(app, 'firmware/Gateway_COO', { version: '41108' });
  await app.passTime(JOB_TAKES);
  await app.hears('Gateway upgrade succeeded', JOB);
  await expect(firmware).toContainText(/Latest.*Zigbee:41108/);
});

journey('moves a sub-gateway, and upgrades it at the second try', async ({ open }) => {
  journey.slow();
  // The version stays 10300 in both offers and just the damage differs, so the second try succeeds
  // because of the new offer and not because of another version.
  const offer = (app: App, damaged: boolean) =>
    control(app, 'firmware/SubGateway_COO', { version: '10300', damaged });
  const app = await openDevice(open, 'Gateway', (it) => offer(it, true));
  await button(app, 'Gateway manage').click();
  await expect(app.page.getByText('ONLINE', { exact: true })).toBeVisible();
  await expectGoodLook(app.page, 'the main gateway');
  await button(app, 'Sub gateway').click();
  // Bound to the sub-gateway element, since the main gateway's page has a firmware row of its own
  // that a search of the whole page could hit.
  const firmware = app.page.locator('sub-gateway').getByRole('button', { name: /^Firmware/ });
  await firmware.click();
  await button(app, 'Confirm').click();

  // The room is changed while the upgrade is under way. The percentage that is expected afterwards
  // shows that the move hasn't lost the running job.
  await button(app, /^Device room/).click();
  await button(app, 'Study').click();
  await expect(button(app, /^Device room/)).toContainText('Study');
  await expect(firmware).toContainText(/\d+%/, JOB);
  await expectGoodLook(app.page, 'the sub-gateways');
  await app.passTime(JOB_TAKES);
  await app.hears('Gateway upgrade failed', JOB);

  // The sound firmware has to be in place before Retry, or the second job would fail like the
  // first.
  await offer(app, false);
  await firmware.click();
  await button(app, 'Retry').click();
  await expect(firmware).toContainText(/\d+%/, JOB);
  await app.passTime(JOB_TAKES);
  await app.hears('Gateway upgrade succeeded', JOB);
  await expect(firmware).toContainText(/10300\s*Latest/);
});

journey('resets the hub, which refuses at first', async ({ open }) => {
  const app = await openDevice(open, 'Gateway');
  await button(app, 'Gateway manage').click();
  await button(app, 'Reboot & Reset').click();
  await expectGoodLook(app.page, 'reboot and reset');
  // Plays one round with the given faults: set them, choose the row, confirm, read the heading,
  // close. The row is matched by the start of its long label, while the confirming button is
  // called just 'Reset'. The first round must leave the page open, because the second starts from
  // the same row; passing an empty object takes the refusal back.
  const reset = async (faults: object, told: string) => {
    await control(app, 'faults', faults);
    await button(app, /^Reset Reset when/).click();
    await button(app, 'Reset').click();
    await expect(heading(app, told)).toBeVisible();
    await button(app, 'Close').click();
  };
  await reset({ refusesReset: true }, 'Gate reset failed');
  await reset({}, 'Gateway reset success');
  await expect(app.page.locator('app-gateway-reset')).toHaveCount(0);
});

journey('adds a device to the bus, and keeps those that hang on it', async ({ open }) => {
  const app = await openDevice(open, 'Wired gateway');
  const { page } = app;
  // Taken before anything is changed. Further down the new device is pushed into this copy, which
  // turns it into the expected result.
  const before = (await payloadOf(app, 'Wired gateway'))['rs485_configs'] as {
    devices: unknown[];
  }[];
  const faults = `accounts/${app.guest.telephone}/faults`;
  // Nine failures are more than the page should use up while it loads, so it surely ends at Retry.
  // Deleting the faults afterwards clears what is left of them. Save has to stay disabled until
  // the configuration is there, since otherwise an empty bus could be stored over the real one.
  await app.cloud.control('POST', faults, {
    operation: 'assembly-thing-service',
    times: 9,
    status: 503,
  });
  await button(app, 'RS-485 Configuration').click();
  await expect(button(app, 'Retry')).toBeVisible();
  await expect(button(app, 'Save')).toBeDisabled();
  await app.cloud.control('DELETE', faults);
  await button(app, 'Retry').click();

  await button(app, /^Add device/i).click();
  await page.getByRole('textbox', { name: 'Search device name' }).fill('_RS');
  await button(app, 'Curtain Motor').click();
  await page.getByRole('textbox', { name: 'Device name', exact: true }).fill('Blind');
  // Saved without a room on purpose: the form has to stay open with the name 'Blind' in it,
  // because the steps that follow complete that same form.
  await button(app, 'Save').click();
  await app.hears('Please select a room');
  await button(app, /^Device Room/).click();
  await button(app, 'Study').click();
  const choose = async (row: RegExp, choice: string) => {
    await button(app, row).click();
    await page.getByRole('dialog').getByText(choice).click();
    await button(app, 'Confirm').click();
  };
  await choose(/^COM/, 'COM1');
  await choose(/^protocol type/, 'OXA Curtain Protocol');
  const address = page.getByRole('textbox', { name: '485 address' });
  // Address 1 belongs to a device that already hangs on the bus, so it is refused; 12 is free. The
  // form keeps its other entries, and just the address is filled again.
  await address.fill('1');
  await expectGoodLook(page, 'a device on the bus');
  await button(app, 'Save').click();
  await app.hears('This address is already in use');
  await address.fill('12');
  await button(app, 'Save').click();

  await expect(button(app, 'Blind')).toBeVisible();
  await expect(page.locator('app-rs485-detail')).toHaveCount(0);
  await expectGoodLook(page, 'the bus');
  // The Save before this one closed the device form and put the device into the list. This one
  // stores the whole bus in the cloud, which is why the payload is compared after it.
  await button(app, 'Save').click();
  await expect(notice(app, 'Successfully saved')).toBeVisible();
  // The new device is compared by three fields, as the cloud may hold more of it. The older ones
  // are compared in full, so one that was lost or altered by the saving would show here. The new
  // one is expected at the end of the first bus.
  before[0].devices.push(
    expect.objectContaining({ name: 'Blind', rs485_addr: '12', type: '_rs_oxacrtn_motor' }),
  );
  expect((await payloadOf(app, 'Wired gateway'))['rs485_configs']).toEqual(before);
  await expect(heading(app, 'All Devices')).toBeVisible();
});

journey('arranges the screen of a touch panel by finger', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo' });
  const { page } = app;
  await app.reachesHome();
  await page.getByRole('navigation').getByRole('button', { name: 'Hallway', exact: true }).click();
  await button(app, 'Hall panel').click();
  const box = (name: string | RegExp) => page.getByRole('checkbox', { name }).first();
  // Waits for the notice and for the sorting page to be gone before it reads, so that the stored
  // value is the new one. The field holds its list as JSON text within the payload, hence the
  // parsing.
  const save = async (field: string) => {
    await button(app, 'Done').click();
    await app.hears('Successfully saved');
    await expect(page.locator('app-first-page-sort')).toHaveCount(0);
    return JSON.parse(String((await payloadOf(app, 'Hall panel'))[field])) as Record<
      string,
      unknown
    >[];
  };

  await button(app, 'Home screen parameter').click();
  await box(/PM2.5/).check();
  await expectGoodLook(page, 'the readings to choose from');
  // Three readings are chosen at the start and PM2.5 is the fourth, so this fifth one is refused.
  // It has to be `click`, because Playwright's `check` throws when the box isn't checked
  // afterwards.
  await box(/Current Power/).click();
  await app.hears('A maximum of four params');
  await expect(box(/Current Power/)).not.toBeChecked();
  await button(app, 'Next').click();
  await button(app, /PM2.5/).click();
  await expectGoodLook(page, 'the order of the readings');
  // Both places are measured before the finger moves, as their difference is the way it has to go.
  // The start lies 40 px inside the corner of the PM2.5 row, so it ends 40 px inside the
  // Temperature row.
  const [from, to] = [
    (await button(app, /PM2.5/).boundingBox())!,
    (await button(app, /Temperature/).boundingBox())!,
  ];
  await app.swipe(from.x + 40, from.y + 40, { x: to.x - from.x, y: to.y - from.y }, 250);
  // The preview stays while the dropped row slides into place. Pressing Done before that could
  // save the old order.
  await expect(page.locator('.cdk-drag-preview')).toHaveCount(0);
  expect((await save('mainParams')).map((item) => item['payloadKey'])).toEqual([
    'PM25MeasuredValue',
    'Temperature',
    'Humidity',
    'CO2MeasuredValue',
  ]);
  await expect(page.locator('app-screen-readings dt').first()).toHaveText('PM2.5');

  await button(app, 'Favorites').click();
  await box('Hall light').check();
  await box('Stair light').check();
  await button(app, 'Next').click();
  await button(app, 'Move down').click();
  const { id } = await app.device('Hall panel');
  // The light at key 1 was checked first and the one at key 2 second. Moving the first down gives
  // 2 before 1. Both keys belong to the panel itself, so it stands as device and as gateway.
  expect(await save('sortDevice')).toEqual(
    [2, 1].map((keyPosition) => ({ deviceId: id, gatewayId: id, keyPosition })),
  );

  // What was saved is where the next change begins.
  await button(app, 'Favorites').click();
  await expect(page.locator('app-panel-screen')).toHaveText(/Stair light\s*Hall light/);
});

journey('keeps a panel’s readings in their tiles when the text is large', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  await page.getByRole('navigation').getByRole('button', { name: 'Hallway', exact: true }).click();
  await button(app, 'Hall panel').click();
  await button(app, 'Home screen parameter').click();
  await page
    .getByRole('checkbox', { name: /Current Power/ })
    .first()
    .check();
  await button(app, 'Next').click();
  await expect(button(app, 'Done')).toBeVisible();
  // The window is made narrow and the text large after the page is open, so the readings have to
  // fit anew in tiles that are already laid out.
  await page.setViewportSize({ width: 320, height: 640 });
  await enlargeText(page);
  await expectGoodLook(page, 'the order of the readings');
});

journey('tells in Chinese, too, which devices on the bus have no room', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo', language: 'zh' });
  // Repeats the way of `openDevice` by hand, because that one presses a button by its English
  // label and this app speaks Chinese.
  await control(app, 'firmware/BlemeshGateway', { version: '1.3.0', forceUpgrade: true });
  await app.page.goto('/');
  await button(app, /更新|升级/).click();
  await app.page
    .locator('app-equipment')
    .getByRole('button', { name: /^有线网关/ })
    .first()
    .click();
  await button(app, /485/).click();
  await expect(heading(app, '未分配')).toBeVisible();
});
