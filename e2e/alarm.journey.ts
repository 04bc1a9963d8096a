/*
 * Raises alarms through the cloud and checks that the dialog comes up over whatever the app shows,
 * names what sounds, and ends when it is stopped. `raise` and `house` act on the home from
 * outside, `elsewhere` plays a second phone of the same account, and `asleep` hides events from
 * the app until it wakes. Stopping an alarm and disarming the home are different things, so
 * several journeys read `guardOf` afterwards and expect the home to be still armed.
 */
import type { Locator, Page } from '@playwright/test';
import { type App, expect, journey } from './support/journey.ts';
import { openPage } from './support/installer.ts';
import { enlargeText, expectGoodLook } from './support/look.ts';

/** Nobody waits longer for an alarm, nor for the button that stops it. */
const AT_ONCE = { timeout: 5000 };

/**
 * Narrowed to the alarm's own element, because other dialogs and questions may be open at the same
 * time.
 */
const dialogOf = ({ page }: App) => page.locator('alarm-dialog').getByRole('dialog');
/**
 * `what` is appended straight to the home's id, so it has to begin with a slash. Left empty, it
 * addresses the home itself.
 */
const house = (app: App, method: string, what = '', body?: object) =>
  app.cloud.control(method, `homes/${app.guest.homeId}${what}`, body);
/**
 * Gives 1 for an armed home and 0 after Disarm. Stopping an alarm must leave it at 1.
 */
const guardOf = async (app: App) => (await house(app, 'GET')).security.enable;

/**
 * Takes the sensor by its name in the home and reports the alarm under its id.
 */
async function raise(app: App, sensor: string): Promise<void> {
  const { id } = await app.device(sensor);
  await house(app, 'POST', '/alarm', { id });
}

/** What somebody else does on another phone. */
async function elsewhere(app: App, order: 'enable' | 'clear', fields = {}): Promise<void> {
  // Signs in with the guest's own name and password and then uses the ordinary service through
  // `call`, not `control`, so the app under test has no part in the order.
  const { guest, cloud } = app;
  await cloud.signIn(guest.userName, guest.password);
  const endpoint = `automation-management/security-service/${order}`;
  await cloud.call('POST', endpoint, { homeId: guest.homeId, ...fields });
}

/** The phone sleeps meanwhile, and hears nothing. */
async function asleep(app: App, happens: () => Promise<void>): Promise<void> {
  // The order matters: the app pauses before the broker goes, so it hears nothing of what happens,
  // and the broker is back before the app resumes, so it can connect as soon as it wakes.
  await app.emit('pause');
  await house(app, 'PUT', '/broker', { reachable: false });
  await happens();
  await house(app, 'PUT', '/broker', { reachable: true });
  await app.emit('resume');
}

async function alarmOf(app: App, happens: () => Promise<unknown>): Promise<Locator> {
  // Waits for the home page before anything happens, so the alarm meets an app that is already
  // running. The returned locator stays valid when the dialog closes and opens again.
  const dialog = dialogOf(app);
  await app.reachesHome();
  await happens();
  await expect(dialog).toBeVisible();
  return dialog;
}

/** A finger that was on its way to "Stop alarm" comes down in the moment in which another button takes its place. */
const tapTooLate = (page: Page) =>
  page.locator('.guard').evaluate(
    (guard) =>
      new Promise<void>((done) => {
        const look = () => {
          const button = guard.querySelector('button');
          // Waits on while there is no button at all or while it still says "Stop alarm". The
          // first button with another text is the one that the finger hits.
          if (!button || /Stop alarm/.test(button.textContent)) return;
          // Stops watching before the click, because the changes that the click causes would
          // otherwise call `look` again and tap a second time.
          observer.disconnect();
          button.click();
          done();
        };
        const observer = new MutationObserver(look);
        // Watches text as well as elements, since the label may change within the same button.
        observer.observe(guard, { childList: true, subtree: true, characterData: true });
        // Looks once without waiting for a change, in case the buttons were swapped before the
        // observer was in place.
        look();
      }),
  );

journey(
  'ignores the alarm of an armed home, and stops it when it comes again',
  async ({ open }) => {
    const app = await open({ home: 'demo' });
    const dialog = await alarmOf(app, () => raise(app, 'Smoke detector'));
    await expect(dialog).toContainText('Smoke detected');
    await expectGoodLook(app.page, 'the alarm');
    await app.shot('alarm');
    // Ignoring closes the dialog only. The class on the body stays, since the home is still in
    // alarm.
    await dialog.getByRole('button', { name: 'Ignore' }).click();
    await expect(dialog).toBeHidden();
    await expect(app.page.locator('body')).toHaveClass(/security-alarm/);

    // The same sensor again: having ignored it once must not silence its next alarm.
    await raise(app, 'Smoke detector');
    await dialog.getByRole('button', { name: 'Stop alarm' }).click();
    await expect(app.page.locator('body')).not.toHaveClass(/security-alarm/);
    await expect(dialog).toBeHidden();
  },
);

journey('is over once it was stopped, though no report says so', async ({ open }) => {
  const app = await open({ home: 'demo' });
  const dialog = await alarmOf(app, () => raise(app, 'Smoke detector'));
  // The cloud loses the report that the alarm was cleared, so the app has to conclude from its own
  // successful order that it is over.
  await house(app, 'PUT', '/faults', { lost: 'security/alarm/clear' });
  await dialog.getByRole('button', { name: 'Stop alarm' }).click();
  await expect(dialog).toBeHidden();
  await expect(app.page.locator('body')).not.toHaveClass(/security-alarm/);
  // Asked once more after the class has gone, to catch a dialog that comes back with the change of
  // state.
  await expect(dialog).toBeHidden();
});

journey('stays armed when two people stop one alarm, or one taps twice', async ({ open }) => {
  journey.slow();
  const one = await open({ home: 'demo' });
  // The second phone belongs to the same guest, so both look at one home and one alarm.
  const other = await open({ guest: one.guest });
  // The button on the security page, not the one in the dialog, which both phones ignore first.
  const stop = ({ page }: App) =>
    page.locator('.guard').getByRole('button', { name: 'Stop alarm' });
  for (const app of [one, other]) await app.reachesHome();
  await raise(one, 'Door contact');
  for (const { page } of [one, other]) {
    await page.getByRole('button', { name: 'Ignore' }).click();
    await page.getByRole('button', { name: /^Security:/ }).click();
  }
  const disarm = other.page.getByRole('button', { name: 'Disarm', exact: true });
  // The watcher is started before the other phone's click, so it is ready when that click ends the
  // alarm. The late tap then lands on whatever has replaced "Stop alarm".
  await Promise.all([tapTooLate(other.page), stop(one).click()]);

  await raise(one, 'Door contact');
  await other.page.getByRole('button', { name: 'Ignore' }).click();
  await expect(stop(other)).toBeEnabled();
  // Now the real click and the late tap fall on one phone, as with a double tap.
  await Promise.all([tapTooLate(other.page), stop(other).click()]);
  await expect(disarm).toBeEnabled();
  // Neither late tap may have counted as Disarm, which stands in the same place.
  expect(await guardOf(one)).toBe(1);

  // A deliberate tap must still work, so the protection against late ones may not leave the button
  // dead.
  await disarm.click();
  await expect.poll(() => guardOf(one)).toBe(0);
});

journey('lies over a clip in full screen, and over a waiting notice', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  const stop = dialogOf(app).getByRole('button', { name: 'Stop alarm' });
  const { path } = await app.device('Garden gate');
  // The path of the gate serves for its bell too, with "devices" exchanged for "doors". The ring
  // comes before the activities are opened.
  await app.cloud.control('POST', `${path.replace('devices', 'doors')}/ring`);
  await app.openPanel('Garden', 'Garden gate');
  await page.getByRole('button', { name: 'Activities' }).click();
  await page.getByRole('button', { name: 'Replay' }).first().click();
  const video = page.locator('app-video-player video');
  // A `readyState` of 4 means that the browser has enough data to play, so the clip is really
  // running when it goes to full screen.
  await expect(video).toHaveJSProperty('readyState', 4);
  await video.evaluate((it) => it.requestFullscreen());
  await raise(app, 'Smoke detector');
  // The click is the check itself: Playwright refuses to click a button that something else
  // covers, so a dialog behind the clip would run into the time limit.
  await stop.click(AT_ONCE);
  await expect.poll(() => guardOf(app)).toBe(1);
  await expect(dialogOf(app)).toBeHidden();

  await page.getByRole('button', { name: 'Close' }).click();
  // Closes the panels from the top down, since the history lies over the lock.
  for (const panel of ['app-lock-event-history', 'app-lock']) {
    await page.locator(panel).getByRole('button', { name: 'Back' }).first().click();
  }
  const faults = `accounts/${app.guest.telephone}/faults`;
  // The request for the members never gets its answer, which keeps the waiting notice on the
  // screen while the alarm comes.
  await app.cloud.control('POST', faults, { operation: 'get-home-members', hang: true });
  await openPage(app, '/manage/member');
  await expect(page.locator('toast-widget .layer')).toBeVisible();
  await raise(app, 'Smoke detector');
  await stop.click(AT_ONCE);
  await expect.poll(() => guardOf(app)).toBe(1);
});

journey('lies over an open question, and leaves it unanswered', async ({ open }) => {
  const app = await open({ home: 'demo' });
  const { page } = app;
  await app.openPanel('Dining room', 'Table light');
  await page.locator('device-dropdown-menu').getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Setting' }).click();
  await page.locator('app-equip-detail').getByRole('button', { name: 'More' }).click();
  await page.getByRole('button', { name: /^Delete/ }).click();
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('Good night');

  await raise(app, 'Smoke detector');
  await dialogOf(app).getByRole('button', { name: 'Stop alarm' }).click(AT_ONCE);
  await expect.poll(() => guardOf(app)).toBe(1);
  await expect(dialogOf(app)).toBeHidden();
  // The question must still be open and answerable. Had the tap on "Stop alarm" reached it, there
  // would be nothing left to cancel.
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(question).toBeHidden();
});

journey('hears a siren while the broker is away', async ({ open }) => {
  const app = await open({ home: 'demo' });
  await app.reachesHome();
  // With the broker gone before the siren starts, no report can arrive through it, so the app has
  // to learn of the siren in another way.
  await house(app, 'PUT', '/broker', { reachable: false });
  const { path } = await app.device('Siren');
  await app.cloud.control('POST', `${path}/operate`, { startwarning: 1 });
  await expect(dialogOf(app)).toContainText('Hallway Siren');
});

journey('tells of the second alarm, which began while the phone slept', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios' });
  const dialog = await alarmOf(app, () => raise(app, 'Door contact'));
  await expect(dialog).toContainText('Hallway Door contact');
  await dialog.getByRole('button', { name: 'Ignore' }).click();
  await expect(dialog).toBeHidden();
  // While the app sleeps, one alarm ends and another begins. On waking it finds an alarm before
  // and an alarm after, and must not take the second for the one that was ignored.
  await asleep(app, async () => {
    await elsewhere(app, 'clear');
    await raise(app, 'Smoke detector');
  });
  await expect(dialog).toContainText('Kitchen Smoke detector');

  // This time nothing clears the old alarm first, so the dialog has to replace the smoke detector
  // with the door and not list both.
  await asleep(app, () => raise(app, 'Door contact'));
  await expect(dialog).toContainText('Hallway Door contact');
  await expect(dialog).not.toContainText('Smoke');
});

journey('shows what sounds in an armed home, whoever reported last', async ({ open }) => {
  const app = await open({ home: 'demo' });
  const dialog = await alarmOf(app, async () => {
    await elsewhere(app, 'enable', { enable: 1, rangeId: 999 });
    // The sensors report only after the app itself shows the home as armed, or it might still
    // judge them by the old state.
    await expect(app.page.getByRole('button', { name: 'Security: Your home is' })).toBeVisible();
    const [sensor, siren] = [await app.device('Motion sensor'), await app.device('Siren')];
    // A battery level is an ordinary report. Coming from a motion sensor in an armed home, it must
    // not put that sensor's name in the dialog in place of the siren's.
    await app.cloud.control('PUT', sensor.path, { payload: { batteryLevel: 90 } });
    await app.cloud.control('POST', `${siren.path}/operate`, { startwarning: 1 });
  });
  await expect(dialog).toContainText('Hallway Siren');
});

journey('is the first thing that a start tells, whoever else is silent', async ({ open }) => {
  // The app is not to run yet.
  const app = await open({ home: 'demo', path: '/assets/i18n/en.json', clock: true });
  const { page } = app;
  await raise(app, 'Smoke detector');
  for (const silent of [/upgrade-service/, /assembly-thing/]) {
    // A route whose handler does nothing neither answers nor fails the request, so these services
    // stay silent for as long as the page lives.
    await page.route(silent, () => undefined);
  }
  // The test of the internet, too.
  await page.route(/simulator\/reachable/, () => undefined);
  // Counted is the app's own time, since a busy machine may need longer.
  await page.clock.pauseAt(Date.now() + 10_000);
  await page.goto('/?phone=android');
  // At most 50 rounds of 100 ms, which makes the 5000 ms of `AT_ONCE` in the app's own time.
  for (
    let passed = 0;
    passed < AT_ONCE.timeout && !(await dialogOf(app).isVisible());
    passed += 100
  ) {
    await page.clock.runFor(100);
    // Real time has to pass as well, since answers from the network do not come with the page's
    // clock.
    await page.waitForTimeout(100);
  }
  // The loop has done the waiting, so a limit of 1 ms keeps this check from granting more.
  await expect(dialogOf(app)).toContainText('Alarm Triggered', { timeout: 1 });
  // The app's timers must run again before the alarm is stopped, or whatever depends on them would
  // stand still.
  await page.clock.resume();
  await dialogOf(app).getByRole('button', { name: 'Stop alarm' }).click();
  await expect.poll(() => guardOf(app)).toBe(1);
});

journey(
  'keeps an alarm, and the panel under it, when Android’s back is pressed',
  async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'android' });
    await app.page.getByRole('button', { name: 'Ceiling light', exact: true }).click();
    const brightness = app.page.getByRole('slider', { name: 'Brightness' });
    await expect(brightness).toBeVisible();
    const dialog = await alarmOf(app, () => raise(app, 'Smoke detector'));

    // Back must close neither the dialog nor the light's panel. That Ignore can still be tapped
    // proves the first, and the slider and the address prove the second.
    await app.emit('backButton');
    await dialog.getByRole('button', { name: 'Ignore' }).click();
    await expect(dialog).toBeHidden();
    await brightness.fill('40');
    await expect(app.page).toHaveURL(/\/device\/light/);

    // With the alarm out of the way, the same button leaves the panel as usual.
    await app.emit('backButton');
    await expect(app.page).toHaveURL(/\/myHome/);
  },
);

journey('silences a siren that an automation has set off', async ({ open }) => {
  const app = await open({ home: 'demo', landscape: true });
  const { path } = await app.device('Siren');
  // No sensor raises this alarm: the siren's own operation is enough to bring up the dialog.
  const dialog = await alarmOf(app, () =>
    app.cloud.control('POST', `${path}/operate`, { startwarning: 1 }),
  );
  await expect(dialog).toContainText('Hallway Siren');
  await expectGoodLook(app.page, 'the alarm on its side');
  await app.shot('siren');
  const stop = dialog.getByRole('button', { name: 'Stop alarm' });
  await enlargeText(app.page);
  // Both shapes of a small phone with large letters, where the text could push the button off the
  // screen. The alarm stays open throughout, and it is stopped in the last size, 320 by 568.
  for (const [width, height] of [
    [568, 320],
    [320, 568],
  ]) {
    await app.page.setViewportSize({ width, height });
    await expect(stop).toBeInViewport({ ratio: 1 });
    await expectGoodLook(app.page, `the alarm in large letters, ${width} wide`);
  }
  await stop.click();
  await expect(app.page.locator('body')).not.toHaveClass(/security-alarm/);
  await expect(dialog).toBeHidden();
});
