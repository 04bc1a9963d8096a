/*
 * Walks through the dashboard's cards and rooms as a user would, and compares what the cards show
 * with what the cloud holds. Journeys get their app from `open`, on a small demo home or a large
 * one, and act through the short helpers below. `app.cloud.control` is the other hand: it changes
 * a device without the app, or sets faults for the home, which have to be in place before the tap
 * or wait they are meant for. Card counts tell which rooms are in the document, so a count also
 * serves as the sign that a change of rooms has begun or ended.
 */
import { type App, expect, journey } from './support/journey.ts';

const dashboard = ({ page }: App) => page.locator('app-dashboard');
const light = (app: App) => dashboard(app).getByRole('switch', { name: 'Kitchen light' });
/**
 * Counts what is in the document, seen or not: while one room gives way to another, the cards of
 * both are in it.
 */
const cards = (app: App) => dashboard(app).locator('equip-card .name');
/**
 * The name has to be exact, since “Kitchen” would otherwise also match the button of the card
 * “Kitchen light”. The old notice goes first, so that a later `isSaved` isn't met by the notice of
 * an earlier press.
 */
const press = async (app: App, name: string) => {
  await app.clearNotice();
  await dashboard(app).getByRole('button', { name, exact: true }).click();
};
/**
 * Menu items are looked up in the whole page, not in the dashboard, and part of the name is
 * enough.
 */
const choose = (app: App, name: string) => app.page.getByRole('menuitem', { name }).click();
const rooms = (app: App) => dashboard(app).getByRole('navigation').getByRole('button');
const isSaved = ({ page }: App) =>
  expect(page.getByRole('status').filter({ hasText: 'Change Success' })).toHaveCount(1);

journey('switches a light from its card, and sees it switched at the wall', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  await press(app, 'Kitchen');
  await expect(light(app)).toBeChecked();
  await app.reachesHome();
  await light(app).tap();
  await expect(light(app)).not.toBeChecked();
  // The command takes its time to reach the device, so its record is read again and again until
  // key 1 is 0. `toMatchObject` leaves the other fields of the payload out of the comparison.
  await expect
    .poll(async () => (await app.device('Kitchen switch')).payload)
    .toMatchObject({ status: { 1: 0 } });

  const { path } = await app.device('Kitchen switch');
  // Nothing is touched in the app here, so the switch can only turn back on by word from outside.
  await app.cloud.control('POST', `${path}/operate`, { status: { 1: 1 } });
  await expect(light(app)).toBeChecked();
});

journey('keeps a light as it is when only the word of it was lost', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  await press(app, 'Kitchen');
  await app.reachesHome();
  // Set after the home is reached and before the tap, so that the loss falls on the switching and
  // not on the start.
  await app.cloud.control('PUT', `homes/${app.guest.homeId}/faults`, { lost: 'device/ctrl' });
  await light(app).tap();
  // Longer than the app waits for the report.
  await app.page.waitForTimeout(6000);
  await expect(light(app)).not.toBeChecked();
  // This holds at once when the text isn't there yet, so it proves something only after the long
  // wait above.
  await expect(app.page.getByText('Operation failed')).toBeHidden();
});

journey('loses the network while a light is being switched', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  await press(app, 'Kitchen');
  await app.reachesHome();
  // The delay leaves time to cut the connection while the switching is still under way.
  await app.cloud.control('PUT', `homes/${app.guest.homeId}/faults`, { lateBy: 2000 });
  await light(app).tap();
  await expect(light(app)).not.toBeChecked();

  await app.changePhone({ connection: 'none' });
  // Waits until the app has noticed the loss. Without this, the checks that follow could pass on a
  // dashboard that still believes in its network.
  await expect(dashboard(app).locator('equip-card').first()).toContainText('Offline');
  // Its button stays where the finger expects it: a tap waits for the road, or hears why not.
  await expect(light(app)).toBeVisible();
  await app.shot('cards-no-network');

  await app.changePhone({ connection: 'wifi' });
  // The light was switched off before the break, and coming back mustn't bring the old state with
  // it.
  await expect(light(app)).not.toBeChecked();
});

journey.describe('between rooms', () => {
  // The journeys of this group swipe through, halt and wind on the movement between rooms, so
  // there has to be one.
  journey.use({ motion: true });

  for (const phone of ['android', 'ios'] as const) {
    journey(`swipes from room to room on ${phone}`, async ({ open }) => {
      const app = await open({ phone, home: 'demo' });
      await expect(cards(app).first()).toHaveText('Ceiling light');
      // The finger goes down at x = 360 and ends at 360 − 330 = 30. Moving left brings the next
      // room; the swipe further down takes the same way back, from 30 to 360.
      await app.swipe(360, 600, { x: -330 });
      await expect(rooms(app).and(app.page.locator('[aria-current]'))).toHaveText('Kitchen');
      await expect(light(app)).toBeInViewport();
      // At rest, only this room has cards.
      await expect(cards(app)).toHaveCount(7);
      await app.swipe(30, 600, { x: 330 });
      await expect(rooms(app).and(app.page.locator('[aria-current]'))).toHaveText('Living room');
      await expect(cards(app)).toHaveCount(8);
    });
  }

  journey('sees both rooms while one gives way to the other', async ({ open }) => {
    const app = await open({ phone: 'android', home: 'demo' });
    const { page } = app;
    await expect(cards(app)).toHaveCount(8);
    await expect(page.locator('#home-bg > div')).toHaveCount(1);
    // The speed of animations can't be set through the page itself, so this talks to the browser's
    // own tools, which only Chromium offers.
    const tools = await page.context().newCDPSession(page);
    const film = (playbackRate: number) =>
      tools.send('Animation.setPlaybackRate', { playbackRate });
    // Halted before the press, so that the change of rooms stays at its beginning for as long as
    // the checks need.
    await film(0);
    // The picture before goes by the clock, which doesn't wait for a busy machine.
    const bothPictures = page.locator('#home-bg').evaluate(
      (home) =>
        new Promise<void>((see) => {
          // Resolves as soon as the old and the new picture are there together. The promise is
          // started before the press and awaited after it, because the old picture may be gone by
          // the time a later look would come.
          const look = () => home.childElementCount === 2 && see();
          new MutationObserver(look).observe(home, { childList: true });
        }),
    );
    await press(app, 'Kitchen');
    // Living room's 8 cards and Kitchen's 7 are there together, since the movement stands still.
    await expect(cards(app)).toHaveCount(8 + 7);
    await bothPictures;
    // Focus can make the browser scroll its target into view, here while the room is still on its
    // way in. The check for a ratio of 1 at the end shows that the room still came to rest in its
    // proper place.
    await light(app).focus();
    await film(1);
    await expect(cards(app)).toHaveCount(7);
    await expect(page.locator('#home-bg > div')).toHaveCount(1);
    await expect(light(app)).toBeInViewport({ ratio: 1 });

    // Two presses in quick succession ask for the same room; there must be one set of 8 cards
    // afterwards, not two.
    await rooms(app).filter({ hasText: 'Living room' }).dblclick();
    await expect(cards(app)).toHaveCount(8);
    await expect(rooms(app).and(page.locator('[aria-current]'))).toHaveText('Living room');
  });

  journey('taps a lamp of the room that is still coming in', async ({ open }) => {
    const app = await open({ phone: 'android', home: 'demo' });
    const { page } = app;
    await app.reachesHome();
    await expect(cards(app)).toHaveCount(8);
    const tools = await page.context().newCDPSession(page);
    await tools.send('Animation.setPlaybackRate', { playbackRate: 0 });
    await press(app, 'Kitchen');
    await expect(cards(app)).toHaveCount(8 + 7);
    // With the speed at 0 the movement doesn't go on by itself, so each animation is put at 120 ms
    // by hand. The tap below then meets a room that is partly in, at the same point in every run.
    await page.evaluate(() =>
      document.getAnimations().forEach((movement) => (movement.currentTime = 120)),
    );
    await light(app).tap();
    await expect(light(app)).not.toBeChecked();
    await tools.send('Animation.setPlaybackRate', { playbackRate: 1 });
    await expect(cards(app)).toHaveCount(7);
  });
});

journey('finds all cards of a full room, and the last of a long list', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'large', devices: 200 });
  const { page } = app;
  await expect(rooms(app).and(page.locator('[aria-current]'))).toHaveText('Room 1');
  await app.swipe(340, 600, { x: -250 });
  await expect(cards(app).first()).toHaveText('Curtain 104');
  await expect(cards(app)).toHaveCount(28);

  await rooms(app).filter({ hasText: 'All Devices' }).click();
  await expect(cards(app).first()).toHaveText('Gateway');
  const list = page.locator('app-dashboard .scroller');
  // The browser limits `scrollTop` to the lowest possible place, so the full height is simply
  // enough to reach the end. The height is returned from the same call, to be compared once the
  // cards down there have appeared.
  const height = await list.evaluate((it) => ((it.scrollTop = it.scrollHeight), it.scrollHeight));
  await expect(cards(app).last()).toBeInViewport();
  // The long list doesn't keep the names of its far cards at hand: after the way down, the first
  // name found is another one.
  await expect(cards(app).first()).not.toHaveText('Gateway');
  // The last batch may be shorter than the others, so the one before it is counted.
  await expect(page.locator('app-card-batch').nth(-2).locator('equip-card')).toHaveCount(12);
  // This comparison doesn't retry, so it comes after the checks that wait for the lower cards.
  expect(await list.evaluate((it) => it.scrollHeight), 'nothing has jumped').toBe(height);
});

journey('shows what has changed on cards that were far away', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'large', devices: 200 });
  const { page, cloud, guest } = app;
  await rooms(app).filter({ hasText: 'All Devices' }).click();
  await expect(cards(app).first()).toHaveText('Gateway');
  const list = page.locator('app-dashboard .scroller');
  const first = page.locator('app-card-batch').first();
  await list.evaluate((it) => (it.scrollTop = 5000));
  // The change has to arrive while the card's batch is hidden; otherwise this would only test a
  // card in view.
  await expect(first).toHaveCSS('content-visibility', 'hidden');
  const { things } = await cloud.control('GET', `homes/${guest.homeId}`);
  // Things without devices count as empty. The first door sensor among all the entries will do,
  // and the journey fails here if the home has none.
  const [id] = Object.values<{ devices?: Record<string, { type: string }> }>(things)
    .flatMap(({ devices }) => Object.entries(devices ?? {}))
    .find(([, { type }]) => type === 'DoorSensor')!;
  await cloud.control('PUT', `homes/${guest.homeId}/devices/${id}`, { alive: 0 });
  await list.evaluate((it) => (it.scrollTop = 0));
  // More than one match would fail too, so exactly one card may say that it is offline.
  await expect(page.locator('equip-card').getByText('Offline')).toBeVisible();
});

journey('keeps a long list steady when the phone is turned', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'large', devices: 200 });
  const { page } = app;
  await rooms(app).filter({ hasText: 'All Devices' }).click();
  await expect(cards(app).first()).toHaveText('Gateway');
  const list = page.locator('app-dashboard .scroller');
  const first = page.locator('app-card-batch').first();
  await list.evaluate((it) => (it.scrollTop = 5000));
  await expect(first).toHaveCSS('content-visibility', 'hidden');

  // Turned while the first batch is hidden, so its height at rest has to suit the new width and
  // not the one it was last drawn in.
  await page.setViewportSize({ width: 667, height: 375 });
  const resting = (await first.boundingBox())!.height;
  await list.evaluate((it) => (it.scrollTop = 0));
  // The second height counts only when the batch is drawn again; measured earlier, it would be
  // compared with itself.
  await expect(first).toHaveCSS('content-visibility', 'visible');
  expect((await first.boundingBox())!.height, 'nothing jumps on the way back').toBe(resting);
});

journey('puts cards and rooms in order, and finds them so on another phone', async ({ open }) => {
  const app = await open({ phone: 'ios', home: 'demo' });
  await expect(cards(app)).toHaveCount(8);
  // A sensor that reports would end the sorting.
  await app.cloud.control('PUT', `homes/${app.guest.homeId}/faults`, { silent: true });

  await press(app, 'More');
  await choose(app, 'Sort the list of devices');
  const earlier = dashboard(app).getByRole('button', { name: 'Move earlier: Curtains' });
  await expect(earlier).toBeVisible();
  const first = (await cards(app).first().boundingBox())!;
  // What lies under a menu takes no touch in the moment after its tap.
  await app.page.waitForTimeout(400);
  // The drag takes the first card, “Ceiling light”, to the place on its right, so “Reading lamp”
  // comes first and “Ceiling light” second.
  await app.swipe(first.x + 40, first.y + 10, { x: 175 }, 400);
  // The dragged card has to be let go and settled before the keyboard moves another one.
  await expect(app.page.locator('.cdk-drag-preview')).toHaveCount(0);
  await earlier.press('Enter');
  // The button moves along with its card and must keep the focus, so that a further Enter moves
  // the same card again.
  await expect(earlier).toBeFocused();
  const order = [
    'Reading lamp',
    'Ceiling light',
    'Curtains',
    'Air conditioner',
    'Front door',
    'Television socket',
    'Motion sensor',
    'Hall switch',
  ];
  // A list of texts also fixes the number of cards: all 8, in this order.
  await expect(cards(app)).toHaveText(order);
  await press(app, 'Confirm');
  await isSaved(app);

  await press(app, 'Kitchen');
  await press(app, 'More');
  await choose(app, 'Do not display');
  await expect(rooms(app).filter({ hasText: 'Kitchen' })).toHaveCount(0);

  await press(app, 'Overview');
  await press(app, 'Sort');
  await press(app, 'Move later: Dining room');
  await press(app, 'OK');
  await isSaved(app);

  // The same guest on a second phone: what it shows has to come from the cloud, not from the first
  // phone's store.
  const other = await open({ phone: 'android', guest: app.guest });
  // `nth` counts from 0, so this is the fourth button of the row, after “Dining room” was moved
  // later and “Kitchen” hidden.
  await expect(rooms(other).nth(3)).toHaveText('Hallway');
  await expect(rooms(other).filter({ hasText: 'Kitchen' })).toHaveCount(0);
  await press(other, 'Living room');
  await expect(cards(other)).toHaveText(order);
});

journey('looks into a hidden room, and shows it at home again', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  await press(app, 'Kitchen');
  await press(app, 'More');
  await choose(app, 'Do not display');
  await press(app, 'Overview');
  await expect(app.page.getByRole('heading', { name: 'Overview' })).toBeVisible();
  await app.emit('backButton');
  await press(app, 'Overview');
  // The room's state is part of the button's name, so this press also proves that the room is
  // listed as hidden.
  await press(app, 'Kitchen Hidden');
  const { page } = app;
  await expect(page.getByRole('heading', { name: '1F·Kitchen' })).toBeVisible();
  const detail = page.locator('app-room-detail');
  // Looked up in the room's own page, since `light` searches the dashboard, where this room is
  // hidden.
  await expect(detail.getByRole('switch', { name: 'Kitchen light' })).toBeVisible();
  await detail.getByRole('button', { name: 'More' }).click();
  await choose(app, 'Display in the homepage');
  await expect(detail).toContainText('Shown');
  await detail.getByRole('button', { name: 'Overview' }).click();
  await detail.getByRole('button', { name: 'Bathroom' }).click();
  await expect(page.getByRole('heading', { name: '2F·Bathroom' })).toBeVisible();
  await app.shot('room-detail');
  await app.emit('backButton');
  // The room was shown again from its own page; its button at home and the light behind it prove
  // that the dashboard has followed.
  await press(app, 'Kitchen');
  await expect(light(app)).toBeVisible();
});
