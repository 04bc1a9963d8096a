/*
 * Checks what is kept and what is dropped when one moves between pages: typed text, the page in
 * the pane, focus, title, and the app itself on a second press of back. The first journeys use
 * playground pages that count how often they were entered and left. The later ones use the lamps
 * of the demo home, opened by card or by link, in landscape also in the pane beside the home.
 * There tap opens a lamp's panel and switchOnly proves that it works for that lamp alone, so tap
 * or a link has to come first.
 */
import type { Locator, Page } from '@playwright/test';
import { type App, expect, journey } from './support/journey.ts';

// Holds for every journey of the file. The last ones film a page as it slides away, which needs
// the motion.
journey.use({ motion: true });

/** The page in front, by its name. */
const front = (page: Page, name: string) =>
  page.locator(`section[aria-label="${name}"]`).filter({ visible: true }).last();

const press = (app: App, page: string, button: string) =>
  front(app.page, page).getByRole('button', { name: button, exact: true }).click();

const goBackInBrowser = (app: App) => app.page.evaluate(() => history.back());

/**
 * Each entry has the words for the journey's title and the step itself. Only the page's own button
 * needs to know the page; the other two ways ignore that name.
 */
const ways = [
  ['the phone’s back button', (app: App) => app.emit('backButton')],
  ['the browser’s back', goBackInBrowser],
  ['the page’s own back', (app: App, page: string) => press(app, page, 'back')],
] as const;

for (const [way, goBack] of ways) {
  journey(`returns to each page as it was left, by ${way}`, async ({ open }) => {
    const app = await open({ phone: 'android', path: '/playground/one' });
    await expect(front(app.page, 'one')).toBeVisible();
    await front(app.page, 'one').getByLabel('Note').fill('of other parameters');
    // The refresh opens the page with other parameters, which makes it a new page with an empty
    // note. What was typed before must not be carried over.
    await press(app, 'one', 'refresh');
    await expect(front(app.page, 'one').getByLabel('Note')).toHaveValue('');
    await front(app.page, 'one').getByLabel('Note').fill('kept');
    await press(app, 'one', 'open /playground/two');
    await press(app, 'two', 'open /playground/one');
    // This is a second page of the same kind on top of the first, so its note is its own and
    // starts empty.
    await expect(front(app.page, 'one').getByLabel('Note')).toHaveValue('');

    // The name given is that of the page being left, not of the one that comes back.
    await goBack(app, 'one');
    await expect(front(app.page, 'two')).toContainText('entered 2');
    await goBack(app, 'two');
    await expect(front(app.page, 'one').getByLabel('Note')).toHaveValue('kept');
    // Entered once by the refresh, left once for the other page, and entered again now. A page
    // that had been built anew would show lower counts and an empty note.
    await expect(front(app.page, 'one')).toContainText('entered 2, left 1');
    expect(app.page.url()).toContain('/playground/one;turn=1');
  });
}

journey(
  'leaves the page in the pane first, and tells it when the home page is left',
  async ({ open }) => {
    const app = await open({ path: '/playground/panes', landscape: true });
    await press(app, 'empty', 'open /playground/panes/left');
    await press(app, 'left', 'open /playground/three');
    await expect(front(app.page, 'three')).toBeVisible();
    await goBackInBrowser(app);
    // The page in the pane was left when the third page covered the home, and entered again on the
    // way back. The next step back empties the pane and must remove that page altogether.
    await expect(front(app.page, 'left')).toContainText('entered 2, left 1');
    await goBackInBrowser(app);
    await expect(front(app.page, 'empty')).toBeVisible();
    await expect(front(app.page, 'left')).toHaveCount(0);
  },
);

journey('closes the app only on a second press within two seconds', async ({ open }) => {
  const app = await open({ phone: 'android', clock: true });
  // It comes a moment after the page, and keeps the back button until it has its answer.
  const consent = app.page.getByRole('dialog');
  await consent.getByRole('button', { name: 'Agree', exact: true }).click();
  await expect(consent).toBeHidden();
  // Sets the time to a point counted from the same start, not to a step after the last press.
  const pressAt = async (ms: number) => {
    await app.page.clock.setFixedTime(1_800_000_000_000 + ms);
    await app.emit('backButton');
  };
  // Flattens the pairs of name and arguments into one list, in which a name can be looked for
  // directly.
  const asked = async () => (await app.asked()).flat();

  await pressAt(0);
  await expect(app.page.getByRole('status').filter({ hasText: 'Press again to exit' })).toHaveCount(
    1,
  );
  // Exactly 2000 ms after the first press is too late, so this counts as a first press again.
  await pressAt(2000);
  expect(await asked()).not.toContain('exitApp');
  // Only 1999 ms have passed since the press at 2000, so this one closes the app. Measured from
  // the very first press it would be too late.
  await pressAt(3999);
  await expect.poll(asked).toContain('exitApp');
});

/**
 * Tells in which room each lamp is found. The order of the entries is also the order in which the
 * journeys open them.
 */
const ROOMS: Record<string, string> = {
  'Ceiling light': 'Living room',
  'Table light': 'Dining room',
};
const LAMPS = Object.keys(ROOMS);
const panel = (app: App) => app.page.locator('app-panel-frame');

/** The panel is this lamp's, and its button switches no other. */
async function switchOnly(app: App, lamp: string): Promise<void> {
  // A list of one text demands exactly one heading, so a panel left over from another lamp would
  // fail here.
  await expect(panel(app).locator('h1')).toHaveText([lamp]);
  const states = () => Promise.all(LAMPS.map(async (name) => (await app.device(name)).payload));
  const before = await states();
  await app.reachesHome();
  await panel(app).getByRole('switch', { name: lamp }).click();
  const changed = async () => {
    const now = await states();
    // Compares each lamp's state with its earlier one as text and returns the names of those that
    // differ. If the panel of the table light switched the ceiling light, that name would be in
    // the result and the expectation would fail.
    return LAMPS.filter((_, at) => JSON.stringify(now[at]) !== JSON.stringify(before[at]));
  };
  await expect.poll(changed).toEqual([lamp]);
}

/**
 * The room is chosen first so that its card is shown. The card is then sought in main only, since
 * the panel in the pane can have a button of the same name.
 */
async function tap(app: App, lamp: string): Promise<void> {
  await app.page.getByRole('navigation').getByRole('button', { name: ROOMS[lamp] }).click();
  await app.page.locator('main').getByRole('button', { name: lamp, exact: true }).click();
}

journey('opens one lamp after another in the pane, and keeps only the last', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android', landscape: true });
  for (const lamp of LAMPS) {
    await tap(app, lamp);
    await switchOnly(app, lamp);
  }
  // The second lamp has to take the place of the first. If it were opened on top, the address
  // could gain a second from= for the way back.
  expect(app.page.url().match(/from=/g)).toHaveLength(1);

  await panel(app).getByRole('button', { name: 'More' }).click();
  await app.page.getByRole('menuitem', { name: 'Setting' }).click();
  await expect(app.page).toHaveURL(/\/myHome\/subHome\/equip\/detail/);
  // Opened over the settings of the other lamp, this panel makes two pages in the pane. One step
  // back then has to lead to the home and clear the page on top, not show those settings again.
  await tap(app, LAMPS[0]);
  await expect(app.page.locator('aside ion-router-outlet > .ion-page')).toHaveCount(2);
  await app.emit('backButton');
  await expect(app.page).toHaveURL(/\/myHome$/);
  await expect(app.page.locator('aside ion-router-outlet > .ion-page')).toHaveCount(1);
});

journey('opens one lamp after another by their links', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios' });
  // The home has to be open before the first link comes. The second link then arrives while the
  // first lamp's panel is still shown.
  await expect(app.page).toHaveURL(/\/myHome/);
  for (const lamp of LAMPS) {
    const { id } = await app.device(lamp);
    const link = `corvantsh://panel?homeId=${app.guest.homeId}&route=Light_1gang&deviceId=${id}`;
    await app.emit('openUrl', link);
    await switchOnly(app, lamp);
  }
});

journey('keeps the panel of the pane in front when the phone is turned', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android', landscape: true });
  await tap(app, LAMPS[0]);
  await app.page.setViewportSize({ width: 390, height: 844 });
  await expect(app.page.locator('main')).toBeHidden();
  // The panel moves from the side of the screen to its full width, so its place is polled until it
  // has settled.
  await expect
    .poll(() => app.page.locator('app-light').boundingBox())
    .toMatchObject({ x: 0, width: 390 });
  await switchOnly(app, LAMPS[0]);
  await app.shot('turned-upright');

  await app.emit('backButton');
  // After the turn and the step back, the home has to work as on an upright phone: the next lamp
  // opens as a page of its own.
  await tap(app, LAMPS[1]);
  await expect(app.page).toHaveURL(/\/device\/light/);
});

journey(
  'lets a name in the pane be typed to its end while the tablet is turned',
  async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'ios', landscape: true });
    const { page } = app;
    await page.setViewportSize({ width: 1180, height: 820 });
    await tap(app, LAMPS[0]);
    await panel(app).getByRole('button', { name: 'More' }).click();
    await page.getByRole('menuitem', { name: 'Setting' }).click();
    const name = page.locator('aside').getByRole('textbox').last();
    // Typed but not confirmed, so the name is still unsaved when the tablet is turned.
    await name.fill('Half a');
    await page.setViewportSize({ width: 820, height: 1180 });
    await expect(page.locator('main')).toBeHidden();
    // Losing the focus here would close the keyboard and could store half a name.
    await expect(name).toBeFocused();

    // The keyboard takes so much of the page that it is wider than high.
    const screen = await page.context().newCDPSession(page);
    // The page becomes 820 × 700 while the screen stays 820 × 1180. Judged by the page alone, the
    // tablet would seem to be turned back, and the home would appear beside the field.
    await screen.send('Emulation.setDeviceMetricsOverride', {
      width: 820,
      height: 700,
      screenWidth: 820,
      screenHeight: 1180,
      deviceScaleFactor: 1,
      mobile: true,
    });
    await expect.poll(() => page.evaluate(() => innerHeight)).toBe(700);
    // Goes to whatever has the focus, so the full name below also proves that the field never lost
    // it.
    await page.keyboard.type(' name');
    await expect(page.locator('main')).toBeHidden();
    await expect(name).toHaveValue('Half a name');
    // The lamp is still found under its old name, so the unfinished one was not saved on the way.
    await expect(app.device(LAMPS[0]), 'still has its name').resolves.toBeDefined();
  },
);

journey('names each page to who doesn’t see it, and returns to the card', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios', language: 'zh' });
  const { page } = app;
  const heading = (name: string) => page.getByRole('heading', { level: 1, name });
  const card = page.locator('equip-card').getByRole('button', { name: '阅读灯' }).first();
  // Reads the outline as it is drawn, since an element can have the focus without showing it.
  const hasRing = (what: Locator) =>
    what.evaluate((element) => getComputedStyle(element).outlineStyle !== 'none');
  await expect(heading('Home')).toBeFocused();
  await expect(page).toHaveTitle('Home');

  await card.tap();
  await expect(heading('阅读灯')).toBeFocused();
  await expect(page).toHaveTitle('阅读灯');
  // After a touch the focus moves for those who listen to the page, but no ring is drawn for those
  // who see it.
  expect(await hasRing(heading('阅读灯'))).toBe(false);
  await app.emit('backButton');
  await expect(card).toBeFocused();
  await expect(page).toHaveTitle('Home');
  expect(await hasRing(card)).toBe(false);

  // With a keyboard, one has to see where one is.
  await page.keyboard.press('Tab');
  // Leads away from the card and back to it, so that it now has its focus from the keyboard. Enter
  // then opens it without a touch.
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(heading('阅读灯')).toBeFocused();
  await app.emit('backButton');
  await expect(card).toBeFocused();
  expect(await hasRing(card)).toBe(true);

  const overview = page.getByRole('button', { name: '总览' });
  await overview.tap();
  await expect(heading('总览')).toBeFocused();
  await app.emit('backButton');
  await expect(overview).toBeFocused();
});

for (const phone of ['android', 'ios'] as const) {
  journey(
    `shows the page no more that has slid off the home page, on ${phone}`,
    async ({ open }) => {
      const { page } = await open({ home: 'demo', phone });
      await page.locator('header-bar').getByRole('button').first().click();
      await expect(page.locator('app-home')).toBeHidden();
      // Lets the slide end first, so that the pictures taken next show the page standing still.
      await page.waitForTimeout(500);
      const film = await page.context().newCDPSession(page);
      const frames: string[] = [];
      film.on('Page.screencastFrame', ({ data, sessionId }) => {
        // Each picture has to be acknowledged, or the browser soon stops sending more.
        frames.push(data);
        void film.send('Page.screencastFrameAck', { sessionId });
      });
      await film.send('Page.startScreencast', { format: 'png', maxWidth: 78, maxHeight: 169 });
      await expect.poll(() => frames.length).toBeGreaterThan(0);
      // The last picture before the page is closed. It serves as the mark of what must not come
      // back.
      const old = frames.at(-1);
      await page.locator('vob-nav-bar').getByRole('button').last().click();
      await expect(page.locator('vob-nav-bar')).toHaveCount(0);
      // A pressed button changes little.
      const isSliding = (frame: string, at: number) =>
        at > frames.indexOf(old!) && frame.length > 1.2 * old!.length;
      // On a busy machine the film comes late.
      await expect.poll(() => frames.some(isSliding)).toBe(true);
      await page.waitForTimeout(500);
      // A picture that comes after the page has gone can't be acknowledged.
      await film.send('Page.stopScreencast');
      await film.detach();
      // Looks only from the first sliding picture on, since the still page may rightly be seen
      // before that. Any later picture equal to the old one would mean that the page flashed up
      // again after it had gone.
      const shown = frames.slice(frames.findIndex(isSliding));
      expect(shown.some((frame) => frame === old)).toBe(false);
    },
  );
}
