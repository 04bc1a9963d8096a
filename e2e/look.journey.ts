/*
 * Opens the main pages on four kinds of screen and has each searched for faults that a reader
 * would notice, such as faint, cut or undersized things. The loop over SCREENS makes three
 * journeys per screen: the home with its panels, the login, and the first page of someone without
 * a home. In each of them fit gives the page its size and text before the first check. Further
 * journeys cover the picture behind the home, the row of rooms and a tablet. The last one feeds
 * the checks pages with known faults, to prove that they find them.
 */
import type { Page } from '@playwright/test';
import { expect, journey } from './support/journey.ts';
import {
  enlargeText,
  expectGoodLook,
  expectNoBarrier,
  faultsOfLook,
  findBarriers,
} from './support/look.ts';

/**
 * Takes the first match and is content with part of a name.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name }).first().click();

/** What the page is made of is the same on every screen, so it is gone through on one only. */
const expectGoodPage = async (page: Page, screen: string) => {
  await expectGoodLook(page, screen);
  // The first and third entries of SCREENS are 390 wide, so barriers are sought with text at 100
  // and at 200 percent.
  if (page.viewportSize()!.width === 390) await expectNoBarrier(page, screen);
};

/** How far the name of the room that is shown stands from the middle of the row of names. */
const offCentre = (page: Page) =>
  page.evaluate(() => {
    const tab = document.querySelector('nav [aria-current]')!;
    const [own, row] = [tab, tab.parentElement!].map((it) => it.getBoundingClientRect());
    // Each sum of left and right is twice a middle, hence the division by 2. A name from 150 to
    // 230 in a row from 0 to 390 gives |380 − 390| / 2, so it stands 5 px off.
    return Math.abs(own.left + own.right - row.left - row.right) / 2;
  });

/**
 * The last number is the size of the text in percent.
 */
const SCREENS: readonly (readonly [name: string, width: number, height: number, text: number])[] = [
  ['a phone', 390, 844, 100],
  ['a small phone with larger text', 320, 568, 130],
  ['a phone with text of double size', 390, 844, 200],
  ['a phone on its side', 844, 390, 100],
];

for (const [name, width, height, text] of SCREENS) {
  // The narrow and the wide screens run as Android, those of 390 as iOS. Only 844 × 390 counts as
  // landscape.
  const setting = { phone: width === 390 ? 'ios' : 'android', landscape: width > height } as const;
  const fit = async (page: Page) => {
    await page.setViewportSize({ width, height });
    await enlargeText(page, text);
  };

  journey(`reads and reaches the home and its panels on ${name}`, async ({ open }) => {
    const app = await open({ ...setting, home: 'demo' });
    const { page, cloud, guest } = app;
    await fit(page);
    await expect(page.locator('equip-card').first()).toBeVisible();
    // Polled, as the row may still be moving after the change of size; less than 2 px counts as
    // the middle.
    await expect.poll(() => offCentre(page)).toBeLessThan(2);
    await expectGoodPage(page, 'the home');
    await press(page, 'More');
    await expectGoodPage(page, 'the menu of a room');
    // The menu has to close before the button of the overview can be pressed.
    await page.keyboard.press('Escape');
    await press(page, 'Overview');
    await expect(page.getByRole('heading', { name: '1F' })).toBeVisible();
    await expectGoodPage(page, 'the overview');

    // Sets the scene before any panel is opened: a breaker with trip_status 1, and a switch that
    // is tied to a lamp. The last two panels of the list below are then checked in these states.
    await cloud.control('PUT', (await app.device('Kitchen breaker')).path, { trip_status: 1 });
    await cloud.call('POST', 'room-management/ble-free-location-device-service', {
      homeId: guest.homeId,
      deviceId: (await app.device('Bed switch')).id,
      element: '1',
      targetId: (await app.device('Desk lamp')).id,
      targetElement: 1,
    });
    for (const [room, device] of [
      ['Study', 'Scene remote'],
      ['Dining room', 'Evening lights'],
      ['Children', 'Bed switch'],
      ['Utility room', 'Kitchen breaker'],
    ]) {
      await press(page, room);
      // What lies under the overview takes no touch in the moment after its tap.
      await page.waitForTimeout(400);
      await press(page, device);
      const title = page.getByRole('heading', { name: device });
      await expect(title).toBeVisible();
      await expectGoodPage(page, device);
      await page
        .locator('app-panel-frame vob-nav-bar')
        .getByRole('button', { name: 'Back' })
        .click();
      // The panel has to be gone before the next round presses the name of a room.
      await expect(title).toBeHidden();
    }
  });

  journey(`reads and reaches the login on ${name}`, async ({ open }) => {
    const { page } = await open(setting);
    await fit(page);
    // Without exact, any longer name that contains these letters would match too.
    const agree = page.getByRole('button', { name: 'Agree', exact: true });
    await expect(agree).toBeVisible();
    await expectGoodPage(page, 'the consent');
    await agree.click();
    await expectGoodPage(page, 'the login');
  });

  journey(`reads and reaches a newcomer's first page on ${name}`, async ({ open }) => {
    const { page, cloud, guest } = await open({ ...setting, home: 'empty' });
    // The home must have loaded once before it is deleted. The reload then starts the app for a
    // guest who has none.
    await expect(page.getByRole('button', { name: 'Connect Smart Device' })).toBeVisible();
    await cloud.call('POST', 'member-management/delete-home-service', { homeId: guest.homeId });
    await page.reload();
    await fit(page);
    await expect(page.getByRole('button', { name: 'Create Your Home' })).toBeVisible();
    await expectGoodPage(page, 'the first page');
  });
}

journey('reads the home at every hour of its picture, and during an alarm', async ({ open }) => {
  const { page } = await open({ home: 'demo' });
  await expect(page.locator('equip-card').first()).toBeVisible();
  // Sets the attribute for each value from 0 to 7 directly, so no clock has to be moved.
  for (let hour = 0; hour < 8; hour++) {
    await page.locator('#home-bg > div').evaluate((it, to) => (it.dataset['hour'] = `${to}`), hour);
    await expectGoodLook(page, `hour ${hour}`);
  }
  // The loop has left the picture at hour 7, and the alarm is checked on top of it.
  await page.evaluate(() => document.body.classList.add('security-alarm'));
  await expectGoodPage(page, 'the alarm');
});

journey(
  'has the name of its room in the middle, also when rooms or larger text come late',
  async ({ open }) => {
    // Starts on a plain data file, so that the route below is in place before the app itself loads
    // and asks for its rooms.
    const { page } = await open({ home: 'demo', path: '/assets/i18n/en.json' });
    const tabs = page.locator('nav button');
    // Holds back the answer with the rooms until a first name stands in the row. Then fallback
    // passes the request on to the handlers set up earlier, if there are some.
    await page.route('**/room-service*', async (route) => {
      await tabs.first().waitFor();
      await route.fallback();
    });
    await page.goto('/');
    // A new phone waits 10 s for the rooms before it shows the home.
    await expect(tabs.filter({ hasText: 'Kitchen' })).toBeAttached({ timeout: 30_000 });
    await expect(page.locator('nav [aria-current]')).toHaveText('Living room');
    await expect.poll(() => offCentre(page)).toBeLessThan(2);
    // Larger text widens all the names and so shifts the chosen one, which has to be brought back
    // to the middle.
    await enlargeText(page, 200);
    await expect.poll(() => offCentre(page)).toBeLessThan(2);
  },
);

journey('has four cards side by side on a tablet that stands upright', async ({ open }) => {
  const { page } = await open({ home: 'demo' });
  await page.setViewportSize({ width: 768, height: 1024 });
  const cards = page.locator('equip-card');
  await expect(cards).toHaveCount(8);
  const tops = await cards.evaluateAll((all) => all.map((it) => it.getBoundingClientRect().top));
  // Cards of one row share their top edge. Eight cards with two different tops fill two rows,
  // whereas three side by side would give three.
  expect(new Set(tops).size).toBe(2);
  await expectGoodLook(page);
});

journey('the check of the look finds what is wrong', async ({ page }) => {
  await page.setContent('<html lang="en"><title>A page</title><img src="data:,">');
  expect(await findBarriers(page)).toEqual([expect.stringContaining('image-alt')]);
  // Each line has one fault: grey text on a gradient that passes through the same grey, text in a
  // box too low for it, a button only 30 high, and one without a name. The last is 44 × 44 and
  // must not be reported as small.
  await page.setContent(`
    <p style="color: #777; background: linear-gradient(90deg, #000, #fff 20px)">Pale</p>
    <p style="height: 9px; overflow: hidden">Halved</p>
    <button style="width: 60px; height: 30px">Low</button>
    <button style="width: 44px; height: 44px"></button>`);
  // The list is compared as a whole and in order, so a false alarm would fail this as surely as a
  // missed fault.
  expect(await faultsOfLook(page)).toEqual([
    expect.stringContaining('faint: "Pale"'),
    'cut: "Halved"',
    'small: "Low" is 60 × 30',
    'no name: button',
  ]);
});
