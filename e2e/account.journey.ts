/*
 * Plays the ways into an account as a user would: registering, signing in by password, code or
 * WeChat, and setting a new password. It also covers failures on the way and what remains after a
 * logout. Each journey starts with visit, which opens the app and gives the consent, and then acts
 * through the Visitor. Results are checked on the screen, in what the phone has stored, or by
 * signing in at the cloud directly.
 */
import { type App, type Setting, expect, journey } from './support/journey.ts';
import { enlargeText } from './support/look.ts';
import { Visitor, newNumber } from './support/visitor.ts';

async function visit(open: (setting: Setting) => Promise<App>, setting: Setting = {}) {
  // The setting comes last, so a journey can replace the Android phone by another, as the ones
  // with 'ios' do.
  const visitor = new Visitor(await open({ phone: 'android', ...setting }));
  await visitor.press('Agree');
  await visitor.agree();
  return visitor;
}

journey('registers with a new phone number', async ({ open }) => {
  const visitor = await visit(open, { phone: 'ios' });
  const telephone = newNumber();
  await visitor.giveNumber(telephone);
  await visitor.giveCode(telephone);
  await visitor.type('Create username', 'demo');
  await visitor.type('Create password', 'secret1');
  await visitor.press('Done');
  await visitor.sees('Username already exist');
  // The field still holds the refused name, and the four digits are added to it. For a number
  // ending in 1234 the account becomes demo1234, the name used to sign in below.
  await visitor.type('Create username', telephone.slice(-4));
  await visitor.press('Done');
  await visitor.isAtHome();
  const { code } = await visitor.app.cloud.signIn(`demo${telephone.slice(-4)}`, 'secret1');
  expect(code).toBe(200);
});

journey('leaves nothing to the next user of the phone', async ({ open }) => {
  const visitor = await visit(open);
  const [anna, ben] = [await visitor.moveIn(), await visitor.moveIn()];
  const { page } = visitor.app;
  const keys = ['userId', 'userName', 'user', 'home', 'userMessage'];

  await visitor.press('Username password login');
  await visitor.giveNameAndPassword(anna.userName, 'wrong1');
  await visitor.sees('Wrong username or password');
  await visitor.field('Password').tap();
  // The wrong password has six characters, so this empties the field before the right one is typed
  // into it.
  await visitor.erase(6);
  await page.keyboard.type(anna.password);
  await visitor.press('Login');
  await visitor.isAtHome();
  expect(await visitor.stored('userId', 'userName')).toEqual([anna.userId, anna.userName]);

  // The push is emitted just once. Before the listeners are there, nobody would hear it.
  await expect(page.locator('app-root-listeners')).toBeAttached();
  await visitor.app.emit('push', { customContent: { action_type: 'logout' } });
  await expect(page).toHaveURL(/\/login$/);
  expect(await visitor.stored(...keys)).toEqual(keys.map(() => null));

  await visitor.agree();
  await visitor.giveNumber(ben.telephone);
  // The keyboard types into whatever has the focus, so the app must have moved it here by itself
  // after the number was given.
  await expect(visitor.field('Enter verification code')).toBeFocused();
  await page.keyboard.type('0000');
  await visitor.sees('Verification code error');
  await visitor.giveCode(ben.telephone);
  await visitor.isAtHome();
  // Ben signs in on the phone that Anna used, so a value left from her would show here.
  expect(await visitor.stored('userId', 'userName')).toEqual([ben.userId, ben.userName]);
});

journey('signs in by WeChat, the first time with a phone number', async ({ open }) => {
  const visitor = await visit(open, { phone: 'ios' });
  // The first try is turned down by WeChat. The second one has to work from the same page, without
  // a new start.
  await visitor.app.changePhone({ answers: { wechat: 'no' } });
  await visitor.press('Wechat login');
  await visitor.app.changePhone({ answers: {} });
  await visitor.press('Wechat login');
  const telephone = newNumber();
  await visitor.sees('Verify phone');
  await visitor.giveNumber(telephone, 'Next');
  await visitor.giveCode(telephone);
  await visitor.isAtHome();
  expect(await visitor.stored('userName')).toEqual([telephone]);
});

journey('sets a new password with the phone in hand', async ({ open }) => {
  const visitor = await visit(open);
  const { telephone, userName } = await visitor.moveIn();
  await visitor.press('Username password login');
  await visitor.press('Forgot password');
  await visitor.sees('Reset password');
  await visitor.agree();
  await visitor.giveNumber(telephone, 'Next');
  await visitor.giveCode(telephone);
  await visitor.type('Your new password', 'better2');
  await visitor.press('Confirm');
  await visitor.isAtHome();
  // Signs in with the old user name, which shows that the cloud has taken the new password for the
  // same account, and not just the app.
  expect((await visitor.app.cloud.signIn(userName, 'better2')).code).toBe(200);
});

journey('says what is wrong without a network, and with a slow cloud', async ({ open }) => {
  // The page gets a clock that the test can move, which the wait for the timeout below relies on.
  const visitor = await visit(open, { clock: true });
  const { page } = visitor.app;
  await visitor.app.changePhone({ connection: 'none' });
  await visitor.giveNumber('13900000031');
  await visitor.sees('Network requests failure');
  await visitor.app.changePhone({ connection: 'wifi' });

  await visitor.press('Quick login');
  await visitor.giveCode('13900000031');
  await expect(page.locator('app-spinner')).toBeVisible();
  // Lets 30 seconds pass for the timers of the page at once, so the journey doesn't have to sit
  // through them.
  await page.clock.runFor(30_000);
  await visitor.sees('Login timeout');
  await expect(page.locator('app-spinner')).toBeHidden();
});

journey(
  'moves nothing under the finger of who types, or leaves a wrong password',
  async ({ open }) => {
    const visitor = await visit(open);
    const { page } = visitor.app;
    await enlargeText(page);
    await visitor.press('Username password login');
    // The box holds position and size, so the comparison after typing fails if the field has moved
    // or grown at all.
    const place = await visitor.field('Username').boundingBox();
    await visitor.type('Username', 'annabel');
    expect(await visitor.field('Username').boundingBox()).toEqual(place);
    await visitor.type('Password', 'tulips');
    const form = page.locator('.form');
    // The height is taken before the message exists. The observer compares it as soon as an alert
    // is in the form, and ??= keeps that first difference, whatever changes later.
    await form.evaluate((it: HTMLElement) => {
      const height = it.offsetHeight;
      new MutationObserver(() => {
        if (it.querySelector('[role=alert]')) it.dataset['grown'] ??= `${it.offsetHeight - height}`;
      }).observe(it, { childList: true, subtree: true });
    });
    await visitor.agree();
    // Waits for the attribute, which is set only once an alert has appeared. So this fails when
    // the form grows, and also when no message comes.
    await expect(form).toHaveAttribute('data-grown', '0');
  },
);
