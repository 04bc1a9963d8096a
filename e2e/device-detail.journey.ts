/*
 * Covers the page with a device's settings: names, icons, room, deletion and replacement. Most
 * journeys come to it through `openDetails`, by way of room, card and panel, and then compare
 * three things: the page itself, the dashboard behind it and the cloud's record of the home. Pages
 * can lie on top of one another in the document, which is why `button` takes the last match. Some
 * journeys use a second phone, a refusal or a second tap to show that a change is neither lost nor
 * made by accident.
 */
import type { Page } from '@playwright/test';
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

/**
 * The last match belongs to the page or dialog opened last; the same name may also be on a page
 * beneath. With a pattern for a name, `exact` has no effect.
 */
const button = (app: App, name: string | RegExp) =>
  app.page.getByRole('button', { name, exact: true }).last();
const field = (app: App, name: string) => app.page.getByRole('textbox', { name, exact: true });

const openRoom = (app: App, room: string) =>
  app.page.getByRole('navigation').getByRole('button', { name: room, exact: true }).click();

/** From the device's card, through its panel. */
async function openDetails(app: App, room: string, card: string): Promise<void> {
  await app.reachesHome();
  await openRoom(app, room);
  await button(app, card).click();
  // The panel has to be there before its menu is used, as the card's button and the menu belong to
  // different pages.
  await expect(app.page.getByRole('heading', { name: card })).toBeVisible();
  await app.page.locator('device-dropdown-menu').getByRole('button').click();
  await app.page.getByRole('menuitem', { name: 'Setting' }).click();
  await expect(app.page.getByRole('heading', { name: 'Device details' })).toBeVisible();
}

/**
 * Enter saves the name. The wait for the notice makes sure that the change is through before the
 * next step builds on it.
 */
async function rename(app: App, label: string, name: string): Promise<void> {
  await field(app, label).fill(name);
  await field(app, label).press('Enter');
  await app.hears('Success to edit');
}

journey('renames and moves a device, and sees it so on a second phone', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  // Both phones open their detail pages before anything changes, so the second one holds old names
  // and the old room when it saves.
  const other = await open({ guest: app.guest, phone: 'ios' });
  await openDetails(app, 'Study', 'Shelf light');
  await openDetails(other, 'Study', 'Desk light');
  await expectGoodLook(app.page, 'the detail page');

  await rename(app, 'Device name 2', 'Book light');
  await button(app, 'Choose Icon: Book light').click();
  await button(app, 'Wall lamp').click();
  await expect(app.page.getByRole('dialog')).toBeHidden();
  await app.clearNotice();
  // The button's name also contains the current room, so only its beginning is matched.
  await button(app, /^Device Room/).click();
  await expectGoodLook(app.page, 'the choice of a room');
  await button(app, 'Dining room').click();
  await expect(button(app, /^Device Room/)).toContainText('Dining room');
  await app.shot('device-detail');

  // The second phone has heard nothing yet, and takes none of it back.
  await rename(other, 'Device name 1', 'Work light');
  // “Book light” was given on the first phone. If the second had saved its whole old list of
  // names, “Shelf light” would be back.
  await expect(field(other, 'Device name 2')).toHaveValue('Book light');
  await expect(button(other, /^Device Room/)).toContainText('Dining room');
  await button(other, 'Back').click();
  await expect(other.page.getByRole('heading', { name: 'Work light' })).toBeVisible();
  await button(other, 'Back').click();
  await expect(button(other, 'Book light')).toBeHidden();
  await openRoom(other, 'Dining room');
  await expect(button(other, 'Book light')).toBeVisible();

  const { rooms } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  const { id } = await app.device('Study lights');
  // The record keeps names and icons for each room as JSON text under the device's id. Both
  // entries have to be with the third room after the move, the renamed “Work light” still with its
  // desk lamp.
  expect(JSON.parse(rooms[2].icons[id])).toEqual([
    { name: 'Work light', icon: 'desk-lamp' },
    { name: 'Book light', icon: 'wall-lamp' },
  ]);
});

for (const landscape of [false, true]) {
  const where = landscape ? 'beside the home page' : 'on a phone';
  journey(`deletes a device that scenes use, ${where}`, async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'android', landscape });
    const { page } = app;
    const { id } = await app.device('Table light');
    // Looks through the devices of every thing in the home; one without devices counts as empty.
    const isInHouse = async () => {
      const { things } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
      return Object.values<{ devices?: object }>(things).some(({ devices = {} }) => id in devices);
    };
    // Stops at the open question, so that the same steps serve for both answers, Cancel and OK.
    const ask = async () => {
      await page.locator('app-equip-detail').getByRole('button', { name: 'More' }).click();
      await button(app, 'Delete “Table light”').click();
      await expect(page.getByRole('alertdialog')).toContainText(
        'The current device is used in scene: “Good night”, “Dinner”',
      );
    };
    await openDetails(app, 'Dining room', 'Table light');

    await ask();
    await button(app, 'Cancel').click();
    await expect(page.getByRole('alertdialog')).toBeHidden();
    // The question alone mustn't delete anything; the cloud is asked because the page would look
    // the same either way.
    expect(await isInHouse()).toBe(true);

    await ask();
    await button(app, 'OK').click();
    await expect(page.getByText('Success to delete device').first()).toBeVisible();
    await expect(page.locator('app-equip-detail')).toHaveCount(0);
    // Another card of the room is awaited first. On a dashboard still empty, the missing “Table
    // light” would prove nothing.
    await expect(button(app, 'Blinds')).toBeVisible();
    await expect(page.getByText('Table light')).toHaveCount(0);
    expect(await isInHouse()).toBe(false);
  });
}

journey('deletes a lock, on its own platform too', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios' });
  await openDetails(app, 'Garden house', 'Bike shed');
  // Written as a function because the deletion is done twice: once to be refused, and once more to
  // go through.
  const remove = async () => {
    await app.page.locator('app-equip-detail').getByRole('button', { name: 'More' }).click();
    await button(app, 'Delete “Bike shed”').click();
    await button(app, 'OK').click();
  };
  const operation = 'lockuninstall-service';
  // The cloud refuses after the lock's platform has been asked, which leaves the two at odds until
  // the second attempt.
  await app.cloud.control('POST', `accounts/${app.guest.telephone}/faults`, {
    operation,
    code: 500,
  });
  await remove();
  await app.hears('Server internal error');
  // The platform knows it no more.
  await remove();

  await expect(app.page.locator('app-equip-detail')).toHaveCount(0);
  await expect(button(app, 'Wine cellar')).toBeVisible();
  await expect(button(app, 'Bike shed')).toBeHidden();
  // The phone's side must have been asked at least once to remove the lock; its id there may be
  // any text.
  expect(await app.asked()).toContainEqual(['removeIPCLock', { iotId: expect.any(String) }]);
});

journey(
  'puts a new touch panel in the old one’s place, and leaves the hub alone',
  async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'android' });
    await openRoom(app, 'Hallway');
    await button(app, 'Hall panel').click();
    await expect(app.page.getByText('Carbon dioxide')).toBeVisible();
    // Built from the home's id, so that each run registers a panel with a serial of its own.
    const serial = `NEW${app.guest.homeId}`;
    // Read before the replacement, as the name leads to the old panel only until then.
    const { id: old } = await app.device('Hall panel');
    // The code has to lie ready before “Use camera” is pressed, which is the last of the steps
    // below.
    await app.changePhone({ qrCode: `corvantsh://touchpanel?qrCode=UI:${serial}` });
    for (const name of ['Replace the gateway', 'Continue', 'Use camera']) {
      await button(app, name).click();
    }
    await app.page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
    const question = app.page.getByRole('dialog').filter({ hasText: 'add the 4-inch gateway?' });
    await question.getByRole('button', { name: 'OK' }).click();

    await expect(app.page.getByText('Gateway replacement succeeded').first()).toBeVisible();
    const { things } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
    expect(things[`TP${serial}`].devices).toBeDefined();
    // The old panel must be gone, while a thing whose id begins with “GW” is still in the home.
    expect([things[old], Object.keys(things).some((it) => it.startsWith('GW'))]).toEqual([
      undefined,
      true,
    ]);
    await expect(app.page.locator('app-equip-detail')).toHaveCount(0, { timeout: 10_000 });
  },
);

/** Comes down in the moment in which a dialog has opened, however busy the machine is. */
const secondTap = (page: Page, x: number, y: number) =>
  page.evaluate(
    ([clientX, clientY]) =>
      new Promise<void>((done) => {
        const observer = new MutationObserver(() => {
          if (!document.querySelector('[role=dialog]')) return;
          // Ends the watch before the click, because the click may change the document and would
          // call this again.
          observer.disconnect();
          // Takes whatever lies uppermost at the point in that moment, as a finger would: the
          // dialog, one of its rooms or the row beneath.
          const under = document.elementFromPoint(clientX, clientY);
          under?.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX, clientY }));
          done();
        });
        observer.observe(document.body, { childList: true, subtree: true });
      }),
    [x, y],
  );

journey('stays in its room when an impatient finger taps twice', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  // On a screen this small, the dialog's list of rooms covers the place of the row that opens it.
  await page.setViewportSize({ width: 320, height: 568 });
  await openDetails(app, 'Study', 'Shelf light');
  const row = button(app, /^Device Room/);
  // Scrolled before measuring, because the point is used later as a fixed place on the screen.
  await row.scrollIntoViewIfNeeded();
  const { x, y, height } = (await row.boundingBox())!;
  // A room comes under the finger.
  const position = { x: 60, y: height - 4 };
  // Not awaited yet: it has to be watching before the click opens the dialog, and is done only
  // after it.
  const tapped = secondTap(page, x + position.x, y + position.y);
  await row.click({ position });
  await tapped;
  // Leaves time for a choice made by the second tap to close the dialog, so that finding it open
  // means the tap was ignored.
  await page.waitForTimeout(500);
  await expect(page.getByRole('dialog')).toBeVisible();
  // A deliberate tap at the same point does choose “Bedroom”. This proves that a room really lay
  // under the finger, and that the dialog takes taps again.
  await page.touchscreen.tap(x + position.x, y + position.y);
  await expect(row).toContainText('Bedroom');
});
