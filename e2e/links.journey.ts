/*
 * Journeys that reach a page from outside the app, by a link or a notice, handed over as an event
 * while the app runs or in the address that starts it. The ids they need come from the test's
 * cloud, and the page's address then tells where the app went. Where a locked door, an unsaved
 * scene or a foreign home stands in the way, they check the question or message and that the page
 * didn't open regardless.
 */
import { type App, expect, journey } from './support/journey.ts';

type Things = Record<string, { devices?: Record<string, { type: string }> }>;

/**
 * Flattens the devices of all things into [id, device] pairs and gives the id of the first with
 * this type. Things without devices add no pairs. A type that the home lacks ends in a TypeError
 * at [0].
 */
async function deviceOf(app: App, type: string): Promise<string> {
  const { things } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  const devices = Object.values(things as Things).flatMap((thing) =>
    Object.entries(thing.devices ?? {}),
  );
  return devices.find(([, device]) => device.type === type)![0];
}

/** The phone starts the app anew, with what its user has opened. */
const start = (app: App, opened: string) => app.page.goto(`/?${opened}`);

/**
 * The link has its own ? and &, so the start address takes it encoded; otherwise &route= and
 * &deviceId= would be read as parameters of the start address itself.
 */
const ways = [
  ['android', 'while it runs', (app: App, link: string) => app.emit('openUrl', link)],
  [
    'ios',
    'when it starts',
    (app: App, link: string) => start(app, `link=${encodeURIComponent(link)}`),
  ],
] as const;

for (const [phone, when, follow] of ways) {
  journey(`opens what a widget links to, ${when}`, async ({ open }) => {
    const app = await open({ phone, home: 'demo' });
    await expect(app.page).toHaveURL(/\/myHome/);
    const home = `homeId=${app.guest.homeId}`;
    const curtain = `${home}&route=Curtain_1gang&deviceId=${await deviceOf(app, 'Curtain_1gang')}`;

    for (const [link, address] of [
      [`corvantsh://panel?${curtain}`, /\/device\/curtain;from=welcome/],
      [`corvantsh://log?${home}`, /\/security\/alarm-log/],
    ] as const) {
      await follow(app, link);
      await expect(app.page).toHaveURL(address);
    }
  });
}

journey('opens the later of two links that come in the same instant', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  await app.reachesHome();
  const { homeId } = app.guest;
  const curtain = await deviceOf(app, 'Curtain_1gang');
  const links = [
    `corvantsh://log?homeId=${homeId}`,
    `corvantsh://panel?homeId=${homeId}&route=Curtain_1gang&deviceId=${curtain}`,
  ];
  // Both events go out in one synchronous loop inside the page. Two app.emit calls would put a
  // round trip between them, and the app could be done with the first link before the second came.
  await app.page.evaluate((both) => {
    for (const link of both) window.phone!.emit('openUrl', link);
  }, links);
  await expect(app.page).toHaveURL(/\/device\/curtain/);
  // The address may match for a moment and then give way to the log, if the earlier link ends
  // late. The second look, a second later, catches that.
  await app.page.waitForTimeout(1000);
  await expect(app.page).toHaveURL(/\/device\/curtain/);
});

journey('opens a lock for nobody who doesn’t know its second password', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  await app.cloud.signIn(app.guest.telephone, app.guest.password);
  await app.cloud.call('PUT', 'user-management/security-password-service', {
    securityPassword: '2468',
  });
  const { things } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  const lock = Object.keys(things as Things).find((serial) => serial.startsWith('LK'));
  await expect(app.page).toHaveURL(/\/myHome/);

  const notice = { action_type: 'lock_event', home: app.guest.homeId, deviceId: lock };
  await start(app, `notice=${encodeURIComponent(JSON.stringify(notice))}`);
  const digits = app.page.getByRole('textbox', { name: 'Lock safe password' });
  await digits.fill('1357');
  await app.page.getByRole('button', { name: 'Confirm' }).click();
  await expect(app.page.getByText('The security password is incorrect')).toBeVisible();
  await app.shot('lock-gate');
  await expect(app.page).toHaveURL(/\/myHome/);

  await digits.fill('2468');
  await app.page.getByRole('button', { name: 'Confirm' }).click();
  await expect(app.page).toHaveURL(/\/device\/lock-event-history/);

  // The lock platform's own page, for a bell that rings.
  const shown = async () => (await app.asked()).filter(([what]) => what === 'goToAlarm');
  const devId = `iot-${(await app.device('Garage door')).id}`;
  const bell = { categoryCode: 'videolock', devId };
  await start(app, `notice=${encodeURIComponent(JSON.stringify(bell))}`);
  await digits.fill('2468');
  // Filled digits alone must not call the platform; only Confirm may. After the click the call is
  // polled for, since it may come a little later, and toEqual admits just one.
  expect(await shown()).toEqual([]);
  await app.page.getByRole('button', { name: 'Confirm' }).click();
  await expect.poll(shown).toEqual([['goToAlarm', { devId }]]);
});

journey('forgets at once that a lock had no second password', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  const SERVICE = 'user-management/security-password-service';
  const digits = page.getByRole('textbox', { name: 'Lock safe password' });
  const card = page.locator('equip-card').getByText('Garden gate', { exact: true });
  // Opens the lock once while it has no second password, so that the app has had its chance to
  // remember that.
  await app.openPanel('Garden', 'Garden gate');
  await app.emit('backButton');
  await expect(page).toHaveURL(/\/myHome/);

  // On another phone, while this one hears nothing.
  await app.changePhone({ connection: 'none' });
  await app.cloud.call('PUT', SERVICE, { securityPassword: '2468' });
  await card.click();
  await expect(page.locator('p.message')).toBeVisible();
  await app.changePhone({ connection: 'wifi' });
  await expect(page.locator('p.message')).toBeHidden();
  await card.click();
  await expect(page.getByRole('dialog')).toContainText('Garden gate');
  await app.shot('lock-gate-named');

  // A yes that comes after the dialog was closed opens nothing.
  const letThrough = await app.hold(/security-password-service/);
  await digits.fill('2468');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await page.getByRole('button', { name: 'Close' }).click();
  // Listening starts before the answer is let through, or the response could pass unseen and the
  // wait would run out.
  const late = page.waitForResponse(/security-password-service/);
  letThrough();
  await late;
  // Home is already the address, so the check below would pass at once; the pause gives a wrong
  // opening time to show.
  await page.waitForTimeout(1000);
  await expect(page).toHaveURL(/\/myHome/);

  // The route names a curtain but the id is the lock's, so the gate has to go by the device and
  // not by what the link calls it.
  const link = `corvantsh://panel?homeId=${app.guest.homeId}&route=Curtain_1gang&deviceId=`;
  await app.emit('openUrl', link + (await app.device('Garden gate')).id);
  await expect(digits).toBeVisible();
  await expect(page).toHaveURL(/\/myHome/);
});

journey('opens nothing of a home to which the user doesn’t belong', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  // Makes a second account with a demo home of its own, whose homeId the guest has no part in.
  const { homeId } = await app.cloud.control('POST', 'accounts', { home: 'demo' });
  await expect(app.page).toHaveURL(/\/myHome/);
  const notice = { action_type: 'lock_event', home: homeId, deviceId: 'LK' };
  for (const opened of [
    `notice=${encodeURIComponent(JSON.stringify(notice))}`,
    `link=${encodeURIComponent(`corvantsh://log?homeId=${homeId}`)}`,
  ]) {
    await start(app, opened);
    await expect(app.page.getByText('You’re not a member of this home')).toBeVisible();
    await app.page.getByRole('button', { name: 'OK' }).click();
    await expect(app.page).toHaveURL(/\/myHome/);
  }
});

journey('opens the notice that starts the app, nine times of nine', async ({ open }) => {
  journey.slow();
  const app = await open({ phone: 'android', home: 'demo' });
  await expect(app.page).toHaveURL(/\/myHome/);
  for (let round = 1; round <= 9; round++) {
    const notice = { action_type: 'sps_overload', home: app.guest.homeId, spsId: `socket${round}` };
    await start(app, `notice=${encodeURIComponent(JSON.stringify(notice))}`);
    await expect(app.page).toHaveURL(new RegExp(`/sps-overload-history;id=${notice.spsId}`));
  }
});

journey(
  'asks for an unsaved scene whose next step is being chosen, before a link changes the home',
  async ({ open }) => {
    const app = await open({ phone: 'android', home: 'demo' });
    const { page, cloud } = app;
    const homeName = 'Lake house';
    // The home is made in the cloud without the app taking part, so the page is loaded again
    // before the link names it.
    const made = await cloud.call('POST', 'member-management/create-home-service', { homeName });
    await page.reload();
    await app.reachesHome();
    const press = (name: string | RegExp) =>
      page.getByRole('button', { name, exact: true }).last().click();
    await press('All');
    await press('Auto');
    await press('Nobody in bed');
    const chooseNext = async () => {
      await press('Add an action');
      await expect(page).toHaveURL(/action_list/);
    };
    // The first action leaves the scene unsaved; the second call has the action list open above it
    // when the link comes.
    await chooseNext();
    await press(/^Send message/);
    await chooseNext();

    const link = `corvantsh://setting?homeId=${made.body.homeId}`;
    const question = page.getByRole('alertdialog').filter({ hasText: 'save any changes' });
    await app.emit('openUrl', link);
    await expect(question).toBeVisible();
    await app.shot('unsaved-below');
    // OK saves the scene but doesn't follow the link: 'Add an action' can be pressed again right
    // after, and the link has to be sent a second time.
    await question.getByRole('button', { name: 'OK' }).click();
    await app.hears('Success to edit');
    await chooseNext();
    // All is saved, so nothing holds it.
    await app.emit('openUrl', link);
    await expect(page.getByText(homeName).first()).toBeVisible();
  },
);
