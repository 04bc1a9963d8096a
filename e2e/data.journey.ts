/*
 * Starts and runs the app on data that is odd, refused, late or impossible to store, and expects
 * the home to stay usable. Faults come in two ways: `distort` rewrites the cloud's answers inside
 * the browser, and `account` calls on a `Day` make the cloud itself refuse an operation. Where a
 * fault must be there from the first load, the journey opens a plain JSON file of the app first,
 * sets the fault and only then goes to the start page. Going there a second time stands for a
 * restart, with whatever the first start has left in the phone's store.
 */
import { Day } from './support/day.ts';
import { App, expect, journey } from './support/journey.ts';

const THINGS = 'assembly-thing-service';

const lamp = ({ page }: App) =>
  page.locator('app-dashboard').getByRole('switch', { name: 'Ceiling light' });

/** The cloud's answers to this call come with a change. */
async function distort<Body>({ page }: App, call: string, change: (body: Body) => unknown) {
  await page.route(`**/${call}*`, async (route) => {
    // Only reading is distorted; everything else goes on as if this route weren't there.
    if (route.request().method() !== 'GET') return route.fallback();
    const json = await (await route.fetch()).json();
    // The change works on the body in place and its return value is ignored, so callers may pass a
    // bare `push`.
    change(json.body);
    await route.fulfill({ json });
  });
}

journey('shows the home in spite of odd records, also after a restart', async ({ open }) => {
  const app = await open({ home: 'demo', path: '/assets/i18n/en.json' });
  const { page, guest } = app;
  const faults: string[] = [];
  // Listens from before the first start to the end; the collected lines are compared once, after
  // the last scroll.
  page.on('console', (line) => /TypeError/.test(line.text()) && faults.push(line.text()));
  const oddities = [
    { type: undefined },
    { modelId: 16, version: null, alive: 'yes', name: {}, icon: 7 },
    { payload: null },
    { payload: { status: null, lightLevel: null, Mode: null, AirCondition: null, 1: null } },
    { payload: { status: { 1: null }, lightLevel: 'high', Mode: { 1: null }, support: 7 } },
  ];
  await distort<Record<string, { devices?: Record<string, object | null> }>>(
    app,
    THINGS,
    (things) => {
      for (const { devices } of Object.values(things)) {
        for (const [id, device] of Object.entries(devices ?? {})) {
          // Takes only ids that begin with a hexadecimal number other than zero; one that begins
          // with “GW” gives NaN and is passed over.
          if (!Number.parseInt(id, 16)) continue;
          // The real device stays, and five copies join it: id “a1” also gets “a10” to “a14”. The
          // odd fields come last and so win over the copied ones, and an undefined type drops out
          // of the JSON altogether. `Object.entries` has made its list beforehand, so the copies
          // aren't copied again.
          oddities.forEach((odd, n) => (devices![id + n] = { ...device, id: id + n, ...odd }));
          devices![`${id}-`] = null;
        }
      }
    },
  );
  await distort<unknown[]>(app, 'get-home-service', (homes) => homes.push(null, {}));
  await distort<unknown[]>(app, 'room-service', (rooms) => rooms.push(null, { deviceIds: [null] }));
  await distort<{ info: Record<string, Record<string, unknown[]>> }>(
    app,
    'raw-data-service',
    ({ info }) => {
      for (const list of ['commonDevice', 'roomOrder', 'sceneOrder', 'hiddenRoom']) {
        // A list that the home doesn't have yet is created first, so that each of the four holds
        // odd entries.
        (info[guest.homeId]![list] ??= []).push(null, 7);
      }
    },
  );

  for (const start of ['/', '/']) {
    await page.goto(start);
    await page
      .locator('app-dashboard')
      .getByRole('button', { name: 'Living room', exact: true })
      .click();
    await expect(lamp(app)).toBeChecked();
  }
  await page.getByRole('button', { name: 'All Devices' }).click();
  await page.mouse.move(195, 600);
  // Cards far down are drawn only when they come near, so the list is rolled by up to 15 × 2000 =
  // 30,000 pixels to bring the odd copies into view.
  for (let turn = 0; turn < 15; turn++) await page.mouse.wheel(0, 2000);
  expect(faults).toEqual([]);
});

journey('gets its rooms at the second try, and opens while the cloud refuses', async ({ open }) => {
  const app = await open({ home: 'demo', path: '/assets/i18n/en.json' });
  const day = new Day(app);
  // The first two requests for the rooms fail, so the kitchen can only appear if the app asks
  // again.
  await day.account('POST', 'faults', { operation: 'room-service', times: 2, status: 503 });
  await app.page.goto('/');
  await day.enterKitchen();

  for (const operation of ['get-home-service', THINGS, 'room-service']) {
    // Here the refusal is a code within the answer, not an HTTP status as above. 99 times is
    // enough to last through both starts.
    await day.account('POST', 'faults', { operation, times: 99, code: 500 });
  }
  for (const start of ['/', '/']) {
    await app.page.goto(start);
    await day.enterKitchen();
  }
  await day.switchLight();
});

journey('keeps the state that it knows when a reload fails', async ({ open }) => {
  const day = await Day.begin(open);
  const { page } = day.app;
  // Switched before the reload, so that the state to be kept is newer than the one loaded at the
  // start.
  await day.switchLight();
  await day.account('POST', 'faults', { operation: THINGS, times: 99, status: 503 });
  await day.press('Refresh');
  // The alert proves that the reload has failed; only after it does the check of the lights mean
  // anything.
  await expect(page.getByRole('alert')).toContainText('Unable to get device data');
  await day.showsTheTruth();
});

journey('keeps the row of scenes when one load of them is refused', async ({ open }) => {
  const day = await Day.begin(open);
  const { page } = day.app;
  const scenes = 'automation-management-service';
  await page.locator('app-dashboard').getByRole('button', { name: 'Kitchen light' }).click();
  await expect(page).toHaveURL(/\/device\//);
  await day.account('POST', 'faults', { operation: scenes, code: 500 });
  // Waiting begins before going back, since the answer could otherwise arrive unnoticed.
  const refused = page.waitForResponse(`**/${scenes}?*`);
  await page.goBack();
  // Makes sure that it was this load that met the refusal, and not some other request.
  expect(Number((await (await refused).json()).code)).toBe(500);
  await day.switchLight();
  await expect(page.getByRole('button', { name: 'Leave', exact: true })).toBeVisible();
});

journey('has its scenes at a start, however slow the cloud is', async ({ open }) => {
  const day = await Day.begin(open);
  const { page } = day.app;
  const scenes = page.locator('.scenes').getByRole('button');
  const own = ['All', 'Back', 'Leave', 'Good night', 'Dinner', 'Film', 'Sort'];
  await expect(scenes).toHaveText(own);
  await day.switchLight();
  // Held back only after the row was seen once, so that after the reload it has to come from what
  // the phone has kept.
  await day.app.hold(/automation-management-service/);
  await page.reload();
  await expect(scenes).toHaveText(own);
});

journey('opens the home on a phone whose store is full', async ({ open }) => {
  const app = await open({ home: 'demo', path: '/assets/i18n/en.json' });
  await app.page.evaluate(() => {
    // Fills the store from large pieces to small. With room for 5,000,000 characters, 8,388,608
    // fails, 4,194,304 fits, the next two fail and 524,288 fits, and so on down to 64. Each size
    // has its own key, so no piece replaces another.
    for (let size = 2 ** 23; size >= 64; size /= 2) {
      try {
        // In the encrypted form, which the app leaves as it is.
        localStorage.setItem(`filling${size}`, 'U2FsdGVkX1'.padEnd(size, 'A'));
      } catch {
        // The next, smaller piece may fit.
      }
    }
  });
  await app.page.goto('/');
  await expect(lamp(app)).toBeChecked();
});

journey('follows a link into another home', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo', path: '/assets/i18n/en.json' });
  const { page, cloud, guest } = app;
  const host = await cloud.moveIn('demo');
  const { homeId } = host;
  const invitation = await cloud.call('GET', 'member-management/get-home-qrcode-service', {
    homeId,
  });
  // The invitation was made in the host's name; joining has to happen in the guest's.
  await cloud.signIn(guest.userName, guest.password);
  await cloud.call('POST', 'member-management/join-home-service', invitation.body);
  // The guest's own home stays the default, so the app starts there and the link really has to
  // lead into another one.
  await cloud.call('POST', 'member-management/set-default-home-service', { homeId: guest.homeId });
  await page.goto('/?phone=android');
  await expect(lamp(app)).toBeVisible();

  // This second `App` shares the page and serves only to look up the lamp in the other home. Both
  // homes have a “Ceiling light”, so the id is what tells them apart.
  const { id } = await new App(page, app.address, cloud, { ...guest, homeId }).device(
    'Ceiling light',
  );
  await app.emit('openUrl', `corvantsh://panel?homeId=${homeId}&route=Light_1gang&deviceId=${id}`);
  await expect(page).toHaveURL(new RegExp(`/device/.*${id}`));
});
