/*
 * Walks through the user centre as somebody who is signed in: account, language, default home,
 * city, widgets, manuals. `enter` opens an app and stops at the greeting; `goTo` and `back` then
 * move from page to page, each waiting for the page before to go. Three places are compared along
 * the way: the screen, what the cloud stores, and the share, the record in sessionStorage from
 * which the phone's widgets live. `fault` makes the cloud refuse requests, to show that nothing is
 * lost or overwritten then.
 */
import type { WidgetConfigs } from '../src/app/service/model/widgets.ts';
import { build } from '../src/environments/build.ts';
import { openPage } from './support/installer.ts';
import { type App, type Guest, type Setting, expect, journey } from './support/journey.ts';
import { enlargeText, expectGoodLook } from './support/look.ts';
import { Visitor, newNumber } from './support/visitor.ts';

/** Somebody who is signed in, in the user centre. */
class User extends Visitor {
  /** Taps row after row, each by a part of its words. */
  async goTo(...rows: string[]): Promise<void> {
    for (const name of rows) {
      await this.app.clearNotice();
      // The search stays on the page in front and takes the first button that contains the words.
      // 'Current: Living room' thus finds a row that says more than that.
      await this.top().getByRole('button', { name }).first().tap();
      await this.arrives();
    }
  }

  /**
   * Taps the button `times` times, so `back(2)` is `goTo('Back', 'Back')`. After a change of
   * language its new name has to be passed.
   */
  back(times = 1, name = 'Back'): Promise<void> {
    return this.goTo(...Array<string>(times).fill(name));
  }

  /**
   * Two pages can be unhidden during a transition. The later one in the document is taken as the
   * page in front.
   */
  top() {
    return this.app.page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)').last();
  }

  /** The page before has gone out of sight. */
  async arrives(): Promise<void> {
    // Two pages mean that a transition is still running. Fewer than two will do, so a moment
    // without any page passes as well.
    const shown = 'ion-app > ion-router-outlet > .ion-page:not(.ion-page-hidden)';
    await expect.poll(() => this.app.page.locator(shown).count()).toBeLessThan(2);
  }

  /**
   * Needs the login page to be open already; it doesn't go there by itself. The terms are agreed
   * to before the form is filled.
   */
  async signIn({ userName, password }: Pick<Guest, 'userName' | 'password'>): Promise<void> {
    await expect(this.app.page).toHaveURL(/\/login$/);
    await this.agree();
    await this.press('Username password login');
    await this.giveNameAndPassword(userName, password);
    await expect(this.app.page).toHaveURL(/\/myHome/);
  }

  /**
   * Gives null if the app has never written the record, so a journey can tell that from a record
   * that was emptied.
   */
  share(): Promise<Record<string, string>> {
    return this.app.page.evaluate(() => JSON.parse(sessionStorage.getItem('phone.widgets')!));
  }

  /** What a widget on the phone's home screen gets, with no more than the share tells it. */
  async widgets(): Promise<WidgetConfigs[string]> {
    const { tokenType, token, homeId } = await this.share();
    // The request comes from the test process and not from the page, so no cookie or state of the
    // app can help it.
    const reply = await fetch(`${this.app.address}/SH-App/app-management/widgets/config`, {
      headers: { 'x-api-key': build.xApiKey, Authorization: `${tokenType} ${token}` },
    });
    // The reply holds the widgets by home, and the share says which home is meant.
    return ((await reply.json()) as WidgetConfigs)[homeId];
  }

  fault(fault: object): Promise<unknown> {
    return this.app.cloud.control('POST', `accounts/${this.app.guest.telephone}/faults`, fault);
  }
}

async function enter(open: (setting: Setting) => Promise<App>, setting: Setting = {}) {
  // The caller's setting comes last and therefore wins over the usual phone and home. A `guest` in
  // it lets a second phone open the same account.
  const user = new User(await open({ phone: 'android', home: 'demo', ...setting }));
  await user.app.reachesHome();
  await user.press('My Account');
  await expect(user.app.page.getByRole('heading', { name: 'Hi,' })).toBeVisible();
  return user;
}

/**
 * What the share must look like after signing out or deleting the account: the fields are still
 * there, but empty, so that a widget finds no token.
 */
const EMPTY_SHARE = {
  homeId: '',
  gwSerialNo: '',
  clientToken: '',
  token: '',
  refreshToken: '',
  tokenType: '',
};

journey('changes password and phone number, and signs in with each', async ({ open }) => {
  const user = await enter(open);
  const { page, guest } = user.app;
  const before = await user.share();
  await user.goTo('Change information', 'Change Password');
  await user.type('Confirm original password', 'wrong1');
  await user.press('Next');
  await user.sees('Error Password');
  await user.field('Confirm original password').tap();
  // 'wrong1' has six characters, and all must go before the right password is typed.
  await user.erase(6);
  await page.keyboard.type(guest.password);
  await user.press('Next');
  // Six letters and no number, so it is refused. The text stays in the field: the '4' typed below
  // completes it to 'tulips4', with which the user signs in at the end.
  await user.type('Set new password', 'tulips');
  await user.press('Done');
  await user.sees('Password must contain 1 letter and 1 number');
  await user.type('Set new password', '4');
  await user.press('Done');
  await user.sees('Password Changed');
  // A change of password brings a new refresh token. The share has to get it too, or the widgets
  // would keep the old one.
  expect((await user.share()).refreshToken).not.toBe(before.refreshToken);
  await expect(page).toHaveURL(/myaccount$/);

  const telephone = newNumber();
  await user.goTo('Change Phone Number');
  await user.type('Please enter new phone number', '13800138000');
  await user.press('Next');
  await user.sees('This phone number has been registered');
  // `fill` replaces the number that was refused, while typing would add to it.
  await user.field('Please enter new phone number').fill(telephone);
  await user.press('Next');
  await user.giveCode(telephone);
  await expect(page.getByRole('button', { name: telephone })).toBeVisible();
  await expectGoodLook(page, 'the account');

  await user.back();
  await user.press('Log out');
  await user.signIn({ userName: telephone, password: 'tulips4' });
  // The same id shows that the new number and password lead to the old account and not to a fresh
  // one.
  expect(await user.stored('userId')).toEqual([guest.userId]);
});

journey(
  'keeps the keys of a password, and what is wrong with it, whole on a small phone with larger text',
  async ({ open }) => {
    const user = await enter(open);
    const { page } = user.app;
    await user.goTo('Change information', 'Change Password');
    await page.setViewportSize({ width: 320, height: 568 });
    await enlargeText(page);
    await user.field('Confirm original password').tap();
    const key = page.locator('app-secure-keyboard button', { hasText: 'return' });
    // Measures the word on the key. A range has a rectangle for each line of text, so 1 means that
    // the word isn't broken, and an excess of 0 means that it doesn't stick out of its button.
    const fit = await key.evaluate((button) => {
      const word = document.createRange();
      word.selectNodeContents(button);
      return { lines: word.getClientRects().length, over: button.scrollWidth - button.clientWidth };
    });
    expect(fit).toEqual({ lines: 1, over: 0 });

    await page.keyboard.type('tulips');
    // Even the original password is checked for its form, so the message appears without a correct
    // password having been given.
    await user.press('Next');
    await user.sees('Password must contain 1 letter and 1 number');
    await expectGoodLook(page, 'a password without a number');
  },
);

journey('signs out, and somebody else finds nothing of him', async ({ open }) => {
  const user = await enter(open);
  const { page } = user.app;
  await user.goTo('Change information', 'Change NickName');
  await user.type('Please enter new nick name', 'Anna');
  await user.press('OK');
  await expect(page).toHaveURL(/myaccount$/);
  await user.back();
  await user.sees('Hi, Anna');
  await expectGoodLook(page, 'the user centre');

  await user.press('Log out');
  await expect(page).toHaveURL(/\/login$/);
  // The share is emptied at its own moment, not together with the change of page, hence the poll.
  await expect.poll(() => user.share()).toEqual(EMPTY_SHARE);
  // The phone's side has to be signed out as well, so the journey looks through the calls that the
  // app made to the phone.
  expect(await user.app.asked()).toContainEqual(['tuyaLogout', undefined]);

  // The second person signs in on the same phone, without a fresh start in between. That is how a
  // name left over from the first would come to light.
  const ben = await user.moveIn();
  await user.signIn(ben);
  await user.press('My Account');
  await user.goTo('Change information');
  await user.sees(ben.telephone);
  // Counts hidden pages too, so the nickname mustn't even be left in a page that is kept out of
  // sight.
  await expect(page.getByText('Anna')).toHaveCount(0);
});

journey('deletes an account once it owns no home', async ({ open }) => {
  const user = await enter(open, { phone: 'ios' });
  const { page, cloud, guest } = user.app;
  const [{ homeName }] = (await cloud.call('GET', 'member-management/get-home-service')).body;
  // Used twice, with different results: the first attempt is refused because the account still has
  // a home, the second goes through.
  const deleteAccount = async () => {
    await user.press('Delete Account');
    await user.sees('Deleting an account will clear');
    await user.press('OK');
  };
  await user.goTo('Change information');
  await deleteAccount();
  await user.sees(`Failed to delete. Please exit the home of '${homeName}'.`);
  // After the refusal the user must still be signed in.
  expect(await user.stored('userId')).toEqual([guest.userId]);

  // The home goes straight in the cloud, without the app's help. The second attempt must therefore
  // ask the cloud again and not trust what the first was told.
  await cloud.call('POST', 'member-management/delete-home-service', {
    homeId: guest.homeId,
    homeName,
  });
  await deleteAccount();
  await user.sees('Success to delete');
  await expect(page).toHaveURL(/\/login$/);
  await expect.poll(() => user.share()).toEqual(EMPTY_SHARE);
  expect(await user.app.asked()).toContainEqual(['tuyaLogout', undefined]);
  expect((await cloud.signIn(guest.userName, guest.password)).code).toBe(652);
});

journey('changes the language, and everything follows', async ({ open }) => {
  const user = await enter(open);
  const { page, cloud } = user.app;
  await user.goTo('Change default home', 'Language');
  await user.press('中文');
  await expect(page.getByRole('heading', { name: '语言' })).toBeVisible();
  const inCloud = async () =>
    (await cloud.call('GET', 'user-management/language-service')).body.lang;
  // The words on the page change first, and the cloud hears of it a little later.
  await expect.poll(inCloud).toBe('zh_cn');
  // From here on the back button has its Chinese name too, so the usual 'Back' would find nothing.
  await user.back(2, '返回');
  await user.goTo('帮助');
  await user.sees('智能单品');
  await user.back(2, '返回');
  await expect(
    page.getByRole('navigation').getByRole('button', { name: '全部设备' }),
  ).toBeVisible();
  // After a reload the language has to come from what was stored, and not from the running app.
  await page.reload();
  await expect(page.getByRole('button', { name: '我的账' })).toBeVisible();
});

journey('chooses what the home opens on', async ({ open }) => {
  const user = await enter(open);
  const { page } = user.app;
  // The choice in force is the button marked as pressed, on the page in front.
  const marked = () => user.top().getByRole('button', { pressed: true });
  await user.goTo('Change default home', 'Current: Living room');
  await user.fault({ operation: 'raw-data-service', status: 503 });
  await user.press('Favorites');
  await user.sees('Fail to edit');
  // The refused choice mustn't stay marked: the mark belongs to the room that is still stored.
  await expect(marked()).toHaveText('1F·Living room');

  await user.press('1F·Kitchen');
  await user.sees('Set Success');
  await user.back();
  await user.sees('Current: Kitchen');
  // Together with the step back above these are three pages, the same three that `back(3)` leaves
  // in one go at the end.
  await user.back(2);
  await expect(page.getByRole('navigation').locator('[aria-current]')).toHaveText('Kitchen');

  await user.press('My Account');
  await expect(page.getByRole('heading', { name: 'Hi,' })).toBeVisible();
  await user.goTo('Change default home', 'Current: Kitchen', 'Favorites');
  await user.sees('Set Success');
  await user.back(3);
  await expect(page.getByRole('navigation').locator('[aria-current]')).toHaveText('Favorites');
});

journey('stores a city, but not over settings that could not be read', async ({ open }) => {
  const user = await enter(open);
  // Reads the user's whole settings, because the city is just one field among them.
  const stored = async () =>
    (await user.app.cloud.call('GET', 'app-management/raw-data-service')).body.info;
  const before = await stored();
  await openPage(user.app, '/userCenter/location');
  await user.fault({ operation: 'raw-data-service', status: 503 });
  await user.goTo('Not Set', 'Inner Mongolia', 'Baotou');
  await user.sees('Fail to edit');
  // If the settings can't be read, writing the city alone would wipe out the rest. So nothing may
  // be written at all.
  expect(await stored()).toEqual(before);

  // Another city than before, so that a late write of the refused one couldn't pass for this
  // success.
  await user.goTo('Not Set', 'Inner Mongolia', 'Wuhai');
  await user.sees('Set Success');
  // Everything else has to be as it was, with the city as the one addition.
  expect(await stored()).toEqual({ ...before, defaultLocation: '4&2' });
});

journey('puts widgets together, which the phone then finds', async ({ open }) => {
  const user = await enter(open);
  const { page, guest } = user.app;
  // The page is a parameter because the journey has two phones, and both have cards with the same
  // names.
  const card = (name: string, on = page) => on.getByRole('region', { name });
  const offered = page.locator('.offered').getByRole('button');
  await user.goTo('Change default home', 'Widget Settings');
  await card('4 key').getByRole('button', { name: 'Set' }).tap();
  await expect(offered.first()).toBeVisible();
  const names = (await offered.allInnerTexts()).slice(0, 4);
  for (const name of names) await offered.filter({ hasText: name }).first().tap();
  // Four keys fill this card, so nothing more can be added, and even the first offer is locked.
  await expect(offered.first()).toBeDisabled();
  await user.press(`Move up ${names[1]}`);
  await user.press(`Delete ${names[3]}`);
  await expectGoodLook(page, 'the picker');

  // Meanwhile his other phone fills a card of its own.
  const other = await enter(open, { phone: 'ios', guest });
  // This phone saves while the picker on the first one is still open. The first one's later save
  // then starts from an older view, and mustn't drop this card.
  await other.goTo('Change default home', 'Widget Settings');
  await card('Scene shortcuts', other.app.page).getByRole('button', { name: 'Set' }).tap();
  await other.press('Leave');
  await other.press('Done');
  await expect(card('Scene shortcuts', other.app.page).getByRole('listitem')).toHaveText(['Leave']);

  // The fault is set to hit up to nine requests, so trying again in the background wouldn't get
  // past it. What is left of it is deleted below, before the second 'Done'.
  await user.fault({ operation: 'widgets/config', status: 503, times: 9 });
  await user.press('Done');
  await user.sees('Fail to edit');
  await user.app.cloud.control('DELETE', `accounts/${guest.telephone}/faults`);
  await user.press('Done');
  // From a, b, c, d, moving b up gives b, a, c, d, and deleting d leaves b, a, c. The failed save
  // in between mustn't have changed this order.
  const chosen = [names[1], names[0], names[2]];
  await expect(card('4 key').getByRole('listitem')).toHaveText(chosen);
  await expectGoodLook(page, 'the widgets');

  const { android_os, ios } = await user.widgets();
  // Puts the cards of both systems into one list of type and names, so one comparison shows that
  // each phone's card is there and no other.
  const keys = [...android_os.cards, ...ios.cards].map(({ type, items }) => [
    type,
    items.map(({ name }) => name),
  ]);
  expect(keys).toEqual([
    ['android_device_1', chosen],
    ['ios_scene', ['Leave']],
  ]);
  // The phone has to be told to draw its widgets anew; saving them in the cloud doesn't do that.
  expect(await user.app.asked()).toContainEqual(['refreshWidgets', undefined]);
});

journey('reads manuals and notices, and no other site', async ({ open }) => {
  const user = await enter(open);
  const { page } = user.app;
  const frame = page.frameLocator('iframe');
  await user.goTo('User manual');
  await user.sees('Smart Socket');
  await expectGoodLook(page, 'the help');
  await user.goTo('Smart Socket', '1. What it does');
  // A picture that failed to load has a natural width of 0, so this shows that it really arrived.
  await expect(page.locator('article img').first()).toHaveJSProperty('naturalWidth', 800);
  await user.back(2);

  await user.goTo('SingleProduct', 'Lock', 'K591');
  // This manual is a page of its own inside a frame, so its heading has to be looked for there.
  await expect(frame.getByRole('heading', { level: 1 })).toContainText('K591');
  await user.back();
  await user.goTo('M133');
  await expect(page.locator('app-product-manual-list .row')).toHaveCount(7);
  await user.back(3);

  await user.goTo('Version V1.0.0');
  await user.sees('V1.0.0(1)');
  await expectGoodLook(page, 'the about page');
  await user.goTo('Copyright', 'Corvant APP');
  await expect(frame.getByText('@angular/core')).toBeVisible();
  await user.back(2);

  // Holding the logo for 650 milliseconds mustn't open the engineering mode, while the short tap
  // after it does.
  await page.getByRole('img', { name: 'Corvant' }).click({ delay: 650 });
  await expect(page).toHaveURL(/about$/);
  await page.getByRole('img', { name: 'Corvant' }).tap();
  await expect(page).toHaveURL(/engmode$/);
});

journey("opens a lock's guide from its panel", async ({ open }) => {
  // Skips `enter`, since this guide is reached from a device's panel and not from the account
  // page.
  const user = new User(await open({ phone: 'android', home: 'demo' }));
  await user.app.openPanel('Garage', 'Garage door');
  await user.goTo('User Guide');
  await expect(user.app.page.getByRole('heading', { name: 'K591' })).toBeVisible();
  // The beginning of the number is enough to find the first chapter, whatever its title.
  await user.goTo('1. ');
  await expect(user.app.page.locator('article p').first()).toBeVisible();
});
