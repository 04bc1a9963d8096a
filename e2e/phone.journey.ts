import { type App, type Setting, expect, journey } from './support/journey.ts';

/** The page on which the phone's facilities are tried. */
async function facilities(open: (setting: Setting) => Promise<App>, phone: Setting['phone']) {
  const app = await open({ phone, path: '/playground/phone' });
  const { page } = app;
  return {
    app,
    page,
    // Also behind the app's own dialog about its new version.
    lines: page.getByRole('listitem', { includeHidden: true }),
    // The match is exact because Playwright otherwise accepts a part of a name, in any case.
    take: (road: string) => page.getByRole('button', { name: road, exact: true }).click(),
    photo: page.getByRole('img', { name: 'Photo' }),
  };
}

/**
 * The two arguments of toHaveCSS, spread where they are used; as const keeps them a pair rather
 * than an array of unknown length. The photo is a background, so there is no src to look at.
 */
const PICTURE = ['background-image', /^url\("data:image/] as const;

journey('takes a photo, an owner, devices and a new version from Android', async ({ open }) => {
  const { app, lines, take, photo } = await facilities(open, 'android');

  // This Android lets the user pick one without a permission.
  await take('photo');
  await expect(photo).toHaveCSS(...PICTURE);

  await app.changePhone({ answers: { owner: 'never' } });
  await take('owner');
  // An array asks for exactly as many lines as it has entries, so this also shows that nothing
  // else is listed.
  await expect(lines).toHaveText(['not verified BIOMETRIC_LOCKED_OUT']);

  // With Bluetooth off, the scan on Android still finds a socket. The same setting on iOS, in the
  // next journey, ends in a dialog.
  await app.changePhone({ bluetooth: false });
  await take('scan');
  await expect(lines.first()).toHaveText('CORVANT-SOCKET-0001');
  await take('connect');
  await expect(lines.last()).toHaveText(/^device BSS\w{34}$/);

  // The app now claims an older version. Android fetches the new one to 100% and opens the file;
  // iOS below is sent to the store page instead.
  await app.changePhone({ appVersion: '0.8.0-1' });
  await take('update');
  await expect(lines).toHaveText(['100%']);
  await expect.poll(() => app.asked()).toContainEqual(['openFile', expect.anything()]);
});

journey('takes the same from iOS, as far as it lets', async ({ open }) => {
  const { app, page, lines, take, photo } = await facilities(open, 'ios');
  const why = page.getByRole('alertdialog');

  await take('photo');
  await expect(photo).toHaveCSS(...PICTURE);
  await take('owner');
  // Playwright trims white space when it compares text, so the blank at the end doesn't count.
  await expect(lines).toHaveText(['verified ']);

  await app.changePhone({ bluetooth: false });
  await take('scan');
  await expect(why).toContainText('Adding a device requires Bluetooth permission');
  await app.shot('phone-bluetooth');
  await why.getByRole('button', { name: 'Cancel' }).click();
  // The dialog has to be gone before the next scan, or it could cover the button.
  await expect(why).toBeHidden();
  await app.changePhone({ bluetooth: true });
  await take('scan');
  await expect(lines).toHaveCount(3);

  await app.changePhone({ appVersion: '0.8.0-1' });
  await take('update');
  await expect.poll(() => app.asked()).toContainEqual(['openStorePage', expect.anything()]);
});

journey('says on an iPhone without a push service what it lacks', async ({ open }) => {
  const guest = await open({ phone: 'ios' });
  const { page } = guest;
  await guest.changePhone({ pushPlugin: false });
  await page.getByRole('button', { name: 'Disagree and exit' }).click();
  const why = page.getByRole('alertdialog', { name: 'You have not agreed' });
  await why.getByRole('button', { name: 'OK' }).click();
  // Without exact, Agree would also match the button Disagree and exit.
  await expect(page.getByRole('button', { name: 'Agree', exact: true })).toBeVisible();

  const owner = await open({ phone: 'ios', home: 'demo' });
  await owner.changePhone({ pushPlugin: false });
  await owner.page.getByRole('button', { name: /security/i }).click();
  await owner.page.getByRole('button', { name: 'Alarm Settings' }).click();
  await expect(owner.page.getByText('no notifications reach this phone')).toBeVisible();
});

// Each row gives the phone's name for the title, the rest of its user agent, and words the page
// must show. The Androids differ in their browser, Chrome 69 against 111, and so in the advice.
for (const [phone, userAgent, words] of [
  ['an old Android', 'Android 8.1.0; wv) Chrome/69.0.3497.100 Mobile', 'Update Android System'],
  ['a new Android', 'Android 15; wv) Chrome/111.0.5563.116 Mobile', 'Corvant could not be opened'],
  ['an iPhone', 'iPhone; CPU iPhone OS 17_5 like Mac OS X) Mobile', 'Corvant could not be opened'],
] as const) {
  journey(`says on ${phone} what to do when the app does not open`, async ({ browser }) => {
    const page = await browser.newPage({ userAgent: `Mozilla/5.0 (${userAgent}` });
    // This runs before the page's own scripts. It is sent to the browser as text and can't see
    // variables out here, hence isOld as an argument. The title serves as the sign that the splash
    // screen was told to hide.
    await page.addInitScript((isOld) => {
      const hide = () => (document.title = 'in sight');
      // The old bridge takes a call as one string, in which the plugin's name must stand before
      // the method's.
      const postMessage = (call: string) => /"SplashScreen".*"hide"/.test(call) && hide();
      const bridge = { androidBridge: { postMessage } };
      Object.assign(
        window,
        isOld ? bridge : { Capacitor: { Plugins: { SplashScreen: { hide } } } },
      );
    }, phone === 'an old Android');
    await page.goto(`${process.env['APP_ADDRESS']}/assets/update.html`);
    // Two headings are expected, the first with a Chinese character in it. RegExp lets the second
    // match in part, where a plain string would have to be the whole text.
    await expect(page.getByRole('heading')).toHaveText([/\p{Script=Han}/u, RegExp(words)]);
    await expect(page).toHaveTitle('in sight');
    await page.close();
  });
}
