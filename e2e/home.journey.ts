/*
 * Plays everyday use of the home page: signing in, running a scene, changing between homes,
 * turning and enlarging the screen, and sorting scenes. Most journeys open an app with a prepared
 * home, act on the page and then check either the page or the state that `inHome` reads from the
 * cloud. Where a second home is needed, the cloud client signs in as its host, fetches an
 * invitation and lets the guest join. The later journeys measure positions on the page, so they
 * wait for the layout to settle before a value is read.
 */
import { openPage } from './support/installer.ts';
import { type App, expect, journey } from './support/journey.ts';

/** A card of the room that is shown; the favourites beside it have cards of their own. */
const card = (app: App, name: string) =>
  app.page.locator('app-dashboard equip-card').filter({ hasText: name });

/** The first light of a home as the home itself knows it, and how many devices there are. */
async function inHome(app: App, { homeId } = app.guest) {
  // The home defaults to the guest's own; passing another object with a `homeId` reads that home
  // instead. Devices hang below things, and a thing may have none, hence the fallback to an empty
  // object.
  const { things } = await app.cloud.control('GET', `homes/${homeId}`);
  type Devices = Record<string, { type: string; payload: { status: Record<string, number> } }>;
  const devices = Object.values<{ devices?: Devices }>(things).flatMap((thing) =>
    Object.entries(thing.devices ?? {}),
  );
  // Fails at once if the home has no Light_1gang, as the journeys make no sense without it. The
  // light counts as on when key 1 of its status is 1.
  const [id, light] = devices.find(([, { type }]) => type === 'Light_1gang')!;
  return { id, isOn: light.payload.status[1] === 1, count: devices.length };
}

journey('signs in, and is at home', async ({ open }) => {
  const { page, cloud } = await open();
  // The app was opened without a home, so the account is made here, and the sign-in is done by
  // hand on the page.
  const { userName, password } = await cloud.control('POST', 'accounts', { home: 'demo' });
  await page.getByRole('button', { name: 'Agree', exact: true }).click();
  await page.getByRole('button', { name: 'Username password login' }).click();
  await page.getByLabel('Username').fill(userName);
  await page.getByLabel('Password', { exact: true }).click();
  await expect(page.getByRole('button', { name: 'return' })).toBeVisible();
  // The keys go to whatever has the focus, so the click on the password field has to come first.
  // The wait for the 'return' key makes sure that the keyboard on the page is open before the
  // typing starts.
  await page.keyboard.type(password);
  await page.getByRole('checkbox').check();
  await page.getByRole('button', { name: 'Login', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Home' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Ceiling light' })).toBeVisible();
});

journey('runs a scene, and sees what it has done', async ({ open }) => {
  const app = await open({ home: 'demo' });
  await app.page.getByRole('button', { name: 'Leave', exact: true }).click();
  const dialog = app.page.getByRole('dialog', { name: 'Leave' });
  await expect(dialog).toContainText('Done');
  await expect(dialog.getByText('Off Ceiling light')).toBeVisible();
  // The dialog can be done before the cloud has taken the state over, so the cloud is polled
  // instead of asked once.
  await expect.poll(async () => (await inHome(app)).isOn).toBe(false);
  await dialog.getByRole('button', { name: 'OK' }).click();
  await expect(card(app, 'Ceiling light').getByRole('switch')).not.toBeChecked();

  // The fault is laid on the guest's telephone number, and set after the first scene, so that one
  // succeeds and the next one fails. 'Back' is the button of a scene here: pressing it opens the
  // dialog that tells of the failure.
  const fault = { operation: 'scene-execute-service', code: 500 };
  await app.cloud.control('POST', `accounts/${app.guest.telephone}/faults`, fault);
  await app.page.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(app.page.getByRole('dialog')).toContainText('Failed');
});

journey('goes to another home while the old one still talks', async ({ open }) => {
  const app = await open({ home: 'demo' });
  const { page, cloud, guest } = app;
  await expect(page.getByRole('heading', { name: 'Home' })).toBeVisible();
  // The client acts for one account at a time. As the host it renames the home and fetches the
  // code, then it signs in as the guest again to join with it. Joining before that second sign-in
  // would be done in the host's name.
  const host = await cloud.control('POST', 'accounts', { home: 'demo' });
  await cloud.signIn(host.userName, host.password);
  const { homeId } = host;
  await cloud.call('POST', 'member-management/rename-home-service', {
    homeId,
    newName: 'Beach house',
    newAddress: '',
  });
  const { qrCode } = (
    await cloud.call('GET', 'member-management/get-home-qrcode-service', { homeId })
  ).body;
  await cloud.signIn(guest.userName, guest.password);
  await cloud.call('POST', 'member-management/join-home-service', { qrCode });
  // The home was joined behind the app's back, so the app has to start anew to offer it in its
  // menu.
  await page.reload();

  const old = await inHome(app);
  // Every 50 ms the light of the old home is set to 0 or 1, depending on whether the millisecond
  // is even or odd. Nobody waits for the replies. Both homes have a 'Ceiling light', so a message
  // that was taken for the wrong home would make the card flicker.
  const talk = setInterval(() => {
    const status = { 1: Number(Date.now() % 2) };
    void cloud.control('POST', `homes/${guest.homeId}/devices/${old.id}/operate`, { status });
  }, 50);
  await page.getByRole('button', { name: 'Home', exact: true }).click();
  await page.getByRole('menuitemradio', { name: 'Beach house' }).click();
  await expect(page).toHaveURL(/\/welcome/);
  await expect(page.getByRole('heading', { name: 'Beach house' })).toBeVisible();
  const light = card(app, 'Ceiling light').getByRole('switch');
  await expect(light).toBeChecked();

  const { id } = await inHome(app, host);
  // Shows the other side: the app does listen to the new home. A state set there reaches the card
  // while the old home is still talking.
  const status = { 1: 0 };
  await cloud.control('POST', `homes/${homeId}/devices/${id}/operate`, { status });
  await expect(light).not.toBeChecked();
  // The talk ends before the app itself operates the light. What the cloud then holds for the new
  // home can be put down to that one click, and the old home must still have as many devices as
  // before.
  clearInterval(talk);
  await light.click();
  await expect.poll(async () => (await inHome(app, host)).isOn).toBe(true);
  expect((await inHome(app)).count).toBe(old.count);
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Beach house' })).toBeVisible();
});

journey('finds the way into a home: nothing in it, none at all, another one', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'empty' });
  const { page, cloud, guest } = app;
  await page.getByRole('button', { name: 'Connect Smart Device' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('You still have no room');
  await page.getByRole('button', { name: 'Cancel' }).click();

  const { homeId } = guest;
  // The home is deleted in the cloud and not in the app, which learns of it from the reload.
  await cloud.call('POST', 'member-management/delete-home-service', { homeId });
  await page.reload();
  await expect(page.getByRole('button', { name: 'Create Your Home' })).toBeVisible();

  const host = await cloud.moveIn('demo');
  const invitation = { homeId: host.homeId };
  const reply = await cloud.call('GET', 'member-management/get-home-qrcode-service', invitation);
  // Sets what the phone's camera will read. This has to be done before 'Use camera' is pressed, as
  // nothing is shown to a real lens.
  await app.changePhone({ qrCode: reply.body.qrCode });
  await page.getByRole('button', { name: 'Join Home' }).click();
  await page.getByRole('button', { name: 'Use camera' }).click();
  // The two questions come one after the other, so the loop answers them in this order; each alert
  // is found by its name, which keeps the second OK from hitting the first alert.
  for (const question of ['Camera', 'Are you sure you want to join this family?']) {
    const alert = page.getByRole('alertdialog', { name: question });
    await alert.getByRole('button', { name: 'OK' }).click();
  }
  await expect(page.getByRole('button', { name: 'Ceiling light' })).toBeVisible();
});

journey(
  'opens a device beside the home, and goes on when the phone is turned',
  async ({ open }) => {
    const { page } = await open({ home: 'demo', landscape: true });
    await expect(page.getByRole('heading', { name: 'Favorites' })).toBeVisible();
    await page.locator('app-dashboard equip-card').filter({ hasText: 'Curtains' }).click();
    await expect(page).toHaveURL(/\/myHome\/curtain;/);
    await expect(page.getByRole('heading', { name: 'Home' })).toBeVisible();
    // The home page stays visible beside the device and has a scene called 'Back', so the last
    // match is taken, which belongs to the device.
    await page.getByRole('button', { name: 'Back', exact: true }).last().click();
    await expect(page.getByRole('heading', { name: 'Favorites' })).toBeVisible();

    // With the narrow screen the favourites give way, and a device opens at an address of its own
    // under /device instead of one within /myHome.
    await page.setViewportSize({ width: 390, height: 844 });
    await expect(page.getByRole('heading', { name: 'Favorites' })).toBeHidden();
    await page.locator('app-dashboard equip-card').filter({ hasText: 'Motion sensor' }).click();
    await expect(page).toHaveURL(/\/device\/pir-sensor;/);
  },
);

journey('moves about in a home that two fingers have enlarged', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  const room = page.locator('nav [aria-current]');
  await expect(room).toHaveText('Living room');
  // Playwright has no pinch of its own, so the gesture is sent through the DevTools protocol,
  // which ties this journey to Chromium.
  const screen = await page.context().newCDPSession(page);
  await screen.send('Input.synthesizePinchGesture', { x: 195, y: 400, scaleFactor: 2 });
  const left = () => page.evaluate(() => visualViewport!.offsetLeft);
  const before = await left();
  // While the page is enlarged, a swipe has to move the visible part: its left offset grows and
  // the room stays the same.
  await app.swipe(150, 200, { x: -80 });
  await expect.poll(left).toBeGreaterThan(before);
  await expect(room).toHaveText('Living room');

  // 2 × 0.3 is 0.6, less than the natural size of 1, so nothing of the enlargement should be left.
  // A swipe to the left then changes the room again.
  await screen.send('Input.synthesizePinchGesture', { x: 100, y: 200, scaleFactor: 0.3 });
  await app.swipe(340, 500, { x: -280 });
  await expect(room).toHaveText('Kitchen');
});

journey('keeps clear of the camera of an iPhone that is turned', async ({ open }) => {
  const { page } = await open({ home: 'demo', phone: 'ios' });
  const account = page.getByRole('button', { name: 'My Account' });
  const place = async () => (await account.boundingBox())!;
  // Polled, because the space for the status bar may be added after the button is first drawn.
  await expect.poll(async () => (await place()).y).toBeGreaterThan(35);
  // A menu that opens upwards asks for it.
  const bar = (app: Element) => getComputedStyle(app).getPropertyValue('--statusbar');
  expect(await page.locator('ion-app').evaluate(bar)).toBe('39px');
  await page.setViewportSize({ width: 844, height: 390 });
  // On the turned phone the space moves from the top to the left side. The wait is for x; once
  // that has changed, the new layout stands and y can be read a single time.
  await expect.poll(async () => (await place()).x).toBeGreaterThan(44);
  expect((await place()).y).toBeLessThan(20);
});

journey('puts scenes in order with the keys alone, also onto the home page', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'large', scenes: 9 });
  const { page } = app;
  await app.reachesHome();
  await openPage(app, '/myHome/scene_sort');
  const row = page.locator('app-scene-sort .row');
  await expect(row).toHaveCount(9);
  // Index 7 is the eighth of nine rows. The name is kept because the arrows are found by it,
  // wherever the scene goes, while `isAt` looks at a fixed place.
  const scene = (await row.nth(7).locator('.row-label').textContent())!;
  const arrow = (way: 'up' | 'down') =>
    page.getByRole('button', { name: `Move ${way}: ${scene}`, exact: true });
  const isAt = (place: number) => expect(row.nth(place)).toContainText(scene);
  // The focus is set this once, and afterwards just Enter is pressed, so the focus has to travel
  // with the scene. From 7 it goes down to 8, the end, where the focus must change to the up
  // arrow. Seven presses bring it to 1, the next to 0, where the focus changes to the down arrow,
  // and the last back to 1.
  await arrow('down').focus();
  // At either end, only the other arrow is left.
  for (const [place, way] of [
    [8, 'up'],
    ...[7, 6, 5, 4, 3, 2, 1].map((each) => [each, 'up'] as const),
    [0, 'down'],
    [1, 'down'],
  ] as const) {
    await page.keyboard.press('Enter');
    await isAt(place);
    await expect(arrow(way)).toBeFocused();
  }
});

journey('keeps the page still under a finger that puts scenes in order', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'large', scenes: 40 });
  const { page } = app;
  await app.reachesHome();
  await openPage(app, '/myHome/scene_sort');
  const row = page.locator('app-scene-sort .row');
  await expect(row).toHaveCount(40);
  // Scrolls the list first, so that there are rows above the visible part; without them a jump of
  // the page couldn't be seen.
  await app.swipe(150, 700, { y: -500 }, 100);
  const place = async () => (await row.nth(20).boundingBox())!.y;
  const tops = await row.evaluateAll((rows) => rows.map((it) => it.getBoundingClientRect().top));
  // The first row whose upper edge lies more than 70 px down. Moving it up by one brings it to the
  // place of a row at or above that mark, where a browser that scrolls to the focused button would
  // shift the page.
  const topmost = tops.findIndex((top) => top > 70);
  const name = (await row.nth(topmost).locator('.row-label').textContent())!;
  const before = await place();
  await row.nth(topmost).getByRole('button').first().tap();
  await expect(row.nth(topmost - 1).locator('.row-label')).toHaveText(name);
  // Row 20 is taken by its place and not by its name, so it stands still unless the page scrolls.
  // The label was awaited before, so the move has already happened when this is measured.
  expect(await place()).toBe(before);
});
