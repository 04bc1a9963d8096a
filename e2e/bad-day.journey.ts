/*
 * Puts the app through sleep, lost connections, silent services, run-out logins and a wrong clock,
 * and checks each time that it owns up to the trouble and recovers. A `Day` wraps the running app
 * and does the recurring steps, such as switching the light or comparing what is shown with the
 * truth. The usual path is to reach a working state, break one thing, read the banner or the
 * notice, repair it, and switch the light again. Faults are set before the step that is to meet
 * them.
 */
import { Day } from './support/day.ts';
import { expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

/**
 * The passing message about a single order, in contrast to `day.banner`, which tells of a lasting
 * state.
 */
const notice = ({ app }: Day) => app.page.locator('toast-widget').getByRole('alert');

/** Lets the time limit of a call pass without waiting for it. */
async function waitOut(day: Day, operation: string, ask: () => Promise<unknown>): Promise<void> {
  // Starts to listen before `ask` runs, or a quick request would be missed. The clock jumps only
  // once the request is out, since its time limit does not run before that. The page's clock must
  // already be under control.
  const asked = day.app.page.waitForRequest(new RegExp(operation));
  await ask();
  await asked;
  await day.app.page.clock.fastForward(20_000);
}

journey.describe('a bad day', () => {
  journey('an hour of sleep', async ({ open }) => {
    const day = await Day.begin(open, { phone: 'ios' });
    // Measured on this very machine, so the limit after the sleep grows with its usual speed and
    // is no fixed number.
    const usual = await day.switchLight();
    await day.sleep(() => day.switchAtTheWall());
    await day.showsTheTruth();
    // The pings alone would take longer to miss the socket.
    expect(await day.switchLight()).toBeLessThan(usual + 3_000);
    await expect(day.banner).toHaveCount(0);
  });

  // Each way of leaving becomes a journey of its own, with the same first tap afterwards.
  for (const [when, leave] of Object.entries({
    'an hour of sleep': (day: Day) => day.sleep(),
    'a start': ({ app }: Day) => app.page.reload(),
  })) {
    journey(`the first tap after ${when}, on a slow network`, async ({ open }) => {
      const day = await Day.begin(open);
      await day.hearsTheHouse();
      // The hold must be in place before the app leaves, because the request for a token may come
      // as soon as it returns.
      const letThrough = await day.app.hold(/generate-iot-token/);
      await leave(day);
      await day.enterKitchen();
      const before = await day.isLightOn();
      await day.light.click();
      // The tap lands while the token is still held back: the light has to show that it is busy
      // and keep the order until the connection stands.
      await expect(day.light).toHaveAttribute('aria-busy');
      letThrough();
      await expect.poll(() => day.isLightOn()).toBe(!before);
      await day.showsTheTruth();
    });
  }

  journey('a cut in mid-tap', async ({ open }) => {
    const day = await Day.begin(open);
    await day.hearsTheHouse();
    // First the connection goes deaf, then comes the tap, then the broker vanishes. In this order
    // the app sends its order without knowing that nobody will hear it.
    await day.home('POST', 'broker/deaden');
    await day.light.tap();
    await day.home('PUT', 'broker', { reachable: false });
    await expect(notice(day)).not.toBeEmpty();
    await day.showsTheTruth();
    await expect(day.banner).toHaveText('No connection to your home. Trying again…');
    await day.app.shot('bad-day-no-road');
    // The cloud still runs them.
    await day.press('Good night');
    await expect(day.app.page.getByRole('dialog')).toContainText('Done');
    // Closes the dialog of the scene, which would otherwise lie over the light that is switched at
    // the end.
    await day.app.emit('backButton');

    await day.home('PUT', 'broker', { reachable: true });
    await expect(day.banner).toHaveCount(0);
    await day.switchLight();
  });

  journey('a socket that dies without a word', async ({ open }) => {
    const day = await Day.begin(open);
    await day.switchLight();
    // Nothing tells the app that its socket is dead, so the change at the wall goes unreported and
    // the app has to notice the silence itself.
    await day.home('POST', 'broker/deaden');
    await day.switchAtTheWall();
    await day.showsTheTruth();
    await day.switchLight();
  });

  journey('a silent gateway', async ({ open }) => {
    const day = await Day.begin(open);
    await day.hearsTheHouse();
    // Remembered before the gateway falls silent, since the switch has to return to this state
    // when no answer comes.
    const lastReported = await day.isLightOn();
    await day.home('PUT', 'faults', { silent: true });
    await day.light.tap();
    await expect(notice(day)).not.toBeEmpty();
    await expect(day.light).toBeChecked({ checked: lastReported });

    await day.home('PUT', 'faults', {});
    // The word about one light takes no touch that is meant for the next.
    const next = day.app.page.getByRole('switch', { name: 'Worktop light' });
    const { x, y } = (await next.boundingBox())!;
    // A raw touch at a point, 20 pixels into the switch, reaches whatever lies on top there. A
    // locator's own tap would wait until the notice had gone and so hide the problem.
    await day.app.page.touchscreen.tap(x + 20, y + 20);
    await expect(next).toBeChecked();
    await day.switchAtTheWall();
    await day.showsTheTruth();
    await day.switchLight();
  });

  journey('no network', async ({ open }) => {
    const day = await Day.begin(open);
    await day.app.changePhone({ connection: 'none' });
    await expect(day.banner).toHaveText('Your phone has no network');
    await expectGoodLook(day.app.page, 'the home without a network');
    await day.app.shot('bad-day-no-network');
    await day.press('Refresh');
    await expect(day.app.page.getByRole('alertdialog')).toContainText('No internet connection');
    await day.press('OK');

    // Switched while the phone is cut off, so the app has something to catch up on when the
    // network returns.
    await day.switchAtTheWall();
    await day.app.changePhone({ connection: 'cellular' });
    await day.showsTheTruth();
    await expect(day.banner).toHaveCount(0);
    await day.switchLight();
  });

  journey('no network, in front of a lamp', async ({ open }) => {
    const day = await Day.begin(open);
    const { app } = day;
    await app.openPanel('Living room', 'Ceiling light');
    const lamp = app.page.locator('app-light app-power-button');
    await expect(lamp).toContainText('On');
    await app.changePhone({ connection: 'none' });
    await expect(lamp).toContainText('Offline');
    await expectGoodLook(app.page, 'a lamp out of reach');
    // A tap on a lamp out of reach must be answered with a notice, and the lamp may not pretend to
    // have changed.
    await lamp.getByRole('switch').click();
    await expect(notice(day)).not.toBeEmpty();
    await expect(lamp).toContainText('Offline');
    await app.changePhone({ connection: 'wifi' });
    await expect(lamp).toContainText('On');
  });

  journey('a silent cloud', async ({ open }) => {
    // `waitOut` moves the page's clock, so it has to be controlled from the start.
    const day = await Day.begin(open, { clock: true });
    await day.switchLight();
    await day.account('POST', 'faults', { operation: 'assembly-thing', hang: true });
    await waitOut(day, 'assembly-thing', () => day.press('Refresh'));
    await expect(notice(day)).toContainText('Unable to get device data');
    // The clock has just jumped by 20 seconds, so the connection to the broker is confirmed before
    // the light is used.
    await day.app.hearsBroker();
    await day.switchLight();
  });

  journey('a silent cloud, on a phone that has nothing stored', async ({ open }) => {
    // The app is not to run yet: it would store the home.
    const day = new Day(
      await open({ phone: 'android', home: 'demo', path: '/assets/i18n/en.json' }),
    );
    const { page } = day.app;
    // Installed before the app is loaded, so that its very first time limits already follow this
    // clock.
    await page.clock.install();
    await day.account('POST', 'faults', { operation: 'get-home-service', hang: true });
    await waitOut(day, 'get-home-service', () => page.goto('/?phone=android'));
    await expect(page.getByText('Network error')).toBeVisible();
    // The fault is not lifted here, so the second request has to get through by itself.
    await day.press('Retry');
    await day.enterKitchen();
    await day.switchLight();
  });

  journey('a token that runs out, and a login that the cloud ends', async ({ open }) => {
    const day = await Day.begin(open);
    await day.switchLight();
    await day.account('POST', 'expire');
    // A cut connection makes the app connect again, and only then does it need the token that has
    // run out. The light must work without any word to the user.
    await day.home('POST', 'broker/cut');
    await day.switchLight();

    // Now the login itself is ended, which no new token can mend, so the app must return to the
    // login page and say why.
    await day.account('POST', 'throw-out');
    await day.home('POST', 'broker/cut');
    const word = day.app.page.locator('app-login').getByRole('alert').first();
    await expect(word).toContainText('You have been logged out');
    await expect(word).toContainText('Login timeout');
    await day.app.shot('bad-day-signed-out');
  });

  journey('a clock that is an hour off', async ({ open }) => {
    const day = await Day.begin(open);
    await day.switchLight();
    // 3,600,000 ms are one hour. The cut that follows forces a new connection, which is where the
    // difference in time shows.
    await day.account('PUT', 'clock', { ahead: 3_600_000, untold: true });
    await day.home('POST', 'broker/cut');
    await expect(day.banner).toContainText('Check your phone’s date and time');
    await day.app.shot('bad-day-clock');

    await day.account('PUT', 'clock', { ahead: 3_600_000 });
    // The app's own next try may come first, and take the banner away.
    await day.banner.evaluateAll((banners: HTMLElement[]) => banners[0]?.click());
    await expect(day.banner).toHaveCount(0);
    await day.switchLight();
  });
});
