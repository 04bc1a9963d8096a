/*
 * Plays what people do with a lock: see and hear who is at the door, open it, read its history,
 * answer a request and remove it. Three sides take part: the simulated cloud, where a door is rung
 * or given a fault, the phone, whose settings are changed and whose events are emitted, and the
 * page, which shows the outcome. lockNamed turns a name on the screen into the ids that the other
 * two sides need, and askedTo tells what the app has requested of the phone. Locks of the platform
 * get their faults through the phone, the other locks through the cloud. A fault is always set
 * before the step that should meet it.
 */
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

/**
 * The whole name must match, so a search for Unlock doesn't find Unlocked.
 */
const button = (app: App, name: string) =>
  app.page.getByRole('button', { name, exact: true }).last();
/**
 * Part of the message is enough, in upper or lower case, which is why the calls below pass
 * fragments of sentences.
 */
const notice = (app: App, text: string) => app.page.locator('p.message', { hasText: text });

/** The lock that its people call so, and where the simulator has its door. */
async function lockNamed(app: App, name: string) {
  const home = `homes/${app.guest.homeId}`;
  const { rooms } = (await app.cloud.control('GET', home)) as { rooms: { deviceNames: object }[] };
  // Each room maps ids to names. With { a: 'Garden gate' } the pairs hold ['a', 'Garden gate'],
  // which gives the id a, the iotId iot-a and a door path ending in /doors/a. Of two equal names
  // the first is taken, and an unknown name makes the next line throw.
  const names = rooms.flatMap(({ deviceNames }) => Object.entries(deviceNames));
  const [id] = names.find(([, each]) => each === name)!;
  return { id, iotId: `iot-${id}`, door: `${home}/doors/${id}` };
}

/**
 * Keeps the order of the requests and drops their names. An empty list therefore means that
 * nothing of this kind was asked.
 */
const askedTo = async (app: App, what: string) =>
  (await app.asked()).filter(([each]) => each === what).map(([, how]) => how);

/**
 * Needs a panel whose door state is known, as the button has another name otherwise. It returns
 * right after OK, so the caller waits for the outcome.
 */
async function unlock(app: App): Promise<void> {
  await button(app, 'Click to unlock remotely').click();
  await button(app, 'OK').click();
}

journey('looks who has rung, talks to him and lets him in', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  const logged: string[] = [];
  // Listens from before the call begins, so that the lines written while it is set up are in the
  // list that is searched at the end.
  page.on('console', (line) => logged.push(line.text()));
  await app.changePhone({ permissions: ['notifications', 'android.permission.RECORD_AUDIO'] });
  const { door } = await lockNamed(app, 'Garden gate');
  const camera = () => app.cloud.control('GET', `${door}/camera`);
  // Takes the count as it is now and waits until it grows. That shows sound arriving at the door
  // at this moment, which a count above zero would not.
  const hearsMore = async () => {
    const { heard } = await camera();
    await expect.poll(async () => (await camera()).heard).toBeGreaterThan(heard);
  };
  await app.cloud.control('POST', `${door}/ring`);
  await app.openPanel('Garden', 'Garden gate');
  await expectGoodLook(page, 'the panel of a lock');

  await button(app, 'Live video').click();
  const video = page.locator('app-lock-video video');
  // The width is 0 until the video knows its picture, so this waits for a real one and not just
  // for the element.
  await expect(video).toHaveJSProperty('videoWidth', 480);
  await expect(button(app, 'Mute')).toHaveAttribute('aria-pressed', 'true');
  await button(app, 'Snapshot').click();
  await expect(notice(app, 'The screenshot has been saved')).toBeVisible();
  // Nothing has been heard at the door yet: watching alone must not send the visitor any sound.
  expect(await camera()).toEqual({ isWatched: true, heard: 0 });

  await button(app, 'Talk').click();
  await expect(button(app, 'Mute')).toHaveAttribute('aria-pressed', 'false');
  await hearsMore();
  // Runs inside the page, so it can use nothing from this file. A track's own muted flag tells
  // whether sound arrives from its source, which is another matter than the Mute button.
  const isHeard = (it: HTMLVideoElement) =>
    !(it.srcObject as MediaStream).getAudioTracks()[0]!.muted;
  expect(await video.evaluate(isHeard)).toBe(true);
  await button(app, 'Voice changer').click();
  await button(app, 'OK').click();
  await button(app, 'Record').click();
  // Matches 00:02 to 00:59 but not 00:00 or 00:01, so at least two seconds are recorded before the
  // journey goes on.
  await expect(page.getByRole('timer')).toHaveText(/00:(0[2-9]|[1-5]\d)/);
  await hearsMore();
  // Sound can't be switched off in the middle of a recording; the app answers with a notice
  // instead.
  await button(app, 'Mute').click();
  await expect(notice(app, 'please stop the recording first')).toBeVisible();

  await button(app, 'Unlock').click();
  // No OK is clicked on this way. The app puts one question to the phone, and that is what is
  // waited for.
  await expect.poll(() => askedTo(app, 'ask')).toEqual(['owner']);
  await app.emit('backButton');
  await expect(button(app, 'Unlocked')).toBeVisible();
  // Leaving has ended the recording, and the call.
  await expect
    .poll(() => askedTo(app, 'saveVideo'))
    .toMatchObject([{ path: expect.stringMatching(/\d\.webm$/) }]);
  await expect.poll(camera).toMatchObject({ isWatched: false });
  // What the connection is built from, credentials among it, must not turn up in the console.
  expect(logged.join('\n')).not.toMatch(/messagePayload|IceServerList|credential:|ice-pwd/);
});

journey('calls the door over a bad line, and again when the picture is lost', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios' });
  const { door } = await lockNamed(app, 'Garden gate');
  // The fault is in place before the call starts, so the call has to be set up over the bad line.
  await app.cloud.control('PUT', door, { fault: 'lossy' });
  await app.openPanel('Garden', 'Garden gate');
  await button(app, 'Live video').click();
  // Talk shows that the call stands. Only then is the camera taken away, so the loss hits a
  // running call and not one being set up.
  await expect(button(app, 'Talk')).toBeVisible();
  await app.cloud.control('DELETE', `${door}/camera`);
  await app.page.getByText('Click to retry').click();
  await expect(app.page.locator('app-lock-video video')).toHaveJSProperty('videoWidth', 480);
  await button(app, 'Record').click();
  await expect(app.page.getByRole('timer')).toHaveText(/00:(0[2-9]|[1-5]\d)/);
  // The same button starts and ends a recording. Here it is ended by hand, whereas the journey
  // before ends it by leaving.
  await button(app, 'Record').click();
  await expect(notice(app, 'The video has been saved')).toBeVisible();
});

journey('hears when the door has not opened', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { door } = await lockNamed(app, 'Garden gate');
  // A locator is looked up anew at each expectation, so this one serves both for the notice's
  // coming and for its going.
  const failure = notice(app, 'Remote unlock fail.');
  await app.openPanel('Garden', 'Garden gate');

  // Without an enrolled finger or face the app can't confirm who holds the phone, and it says what
  // to set up.
  await app.changePhone({ biometrics: 'not enrolled' });
  await unlock(app);
  await expect(notice(app, 'set your phone to fingerprint unlocking')).toBeVisible();

  await app.changePhone({ biometrics: 'finger' });
  await app.cloud.control('PUT', door, { fault: 'jammed' });
  await unlock(app);
  await expect(failure).toBeVisible({ timeout: 10_000 });
  // Waits until the notice has gone, so that the next attempt starts on a clean screen.
  await expect(failure).toBeHidden();

  // This door gives no answer at all. The app can't call that a failure, so it says that the door
  // may still open, and it needs longer to get there than with a jammed one.
  await app.cloud.control('PUT', door, { fault: 'deaf' });
  await unlock(app);
  await expect(notice(app, 'and may still open')).toBeVisible({ timeout: 25_000 });
  await expect(button(app, 'Click to unlock remotely')).toBeVisible();
});

journey('reads a day at the door, plays its clip and keeps it', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  const { door } = await lockNamed(app, 'Garden gate');
  // The ring gives the history a newest entry that is known beforehand, and the first line is
  // checked against it.
  await app.cloud.control('POST', `${door}/ring`);
  await app.openPanel('Garden', 'Garden gate');
  await button(app, 'Activities').click();
  const events = page.locator('app-lock-event-history li');
  await expect(events).toHaveCount(20);
  await expect(events.first()).toContainText('Doorbell rings.');
  await expectGoodLook(page, 'the history of a lock');
  // The wheel scrolls what lies under the pointer, so the pointer has to be over the list first.
  // Scrolling must then load more than the first 20 events.
  await page.mouse.move(200, 400);
  await page.mouse.wheel(0, 5000);
  await expect.poll(() => events.count()).toBeGreaterThan(20);

  const chosen = page.locator('header-line button');
  // Picks a day by its place, counted from 0, and proves that the list holds that day only. The
  // option has to be marked as selected before Done is pressed, or the earlier choice could be
  // taken.
  const choose = async (place: number) => {
    await chosen.click();
    await page.getByRole('option').nth(place).click();
    await expect(page.getByRole('option').nth(place)).toHaveAttribute('aria-selected', 'true');
    await button(app, 'Done').click();
    // The end of the list has to be loaded, or events of another day could still follow unseen. It
    // need only be attached, since it may lie below the visible part.
    await expect(page.getByText('No more')).toBeAttached();
    const day = (await chosen.innerText()).trim();
    await expect(events.first()).toContainText(day);
    await expect(events.filter({ hasNotText: day })).toHaveCount(0);
  };
  // Going to another day and back shows that the list changes both ways. It ends on the first
  // option, whose first event is replayed next.
  await choose(1);
  await choose(0);
  await events.first().getByRole('button', { name: 'Replay' }).click();
  // A readyState of 4 means that enough has been loaded to play on without a stop.
  await expect(page.locator('app-video-player video')).toHaveJSProperty('readyState', 4);
  await button(app, 'Download').click();
  await expect(notice(app, 'The video has been saved')).toBeVisible();
  // One clip was saved, with exactly this size; an empty or shortened one would differ.
  expect(await askedTo(app, 'saveVideo')).toMatchObject([{ size: 10_718 }]);
});

journey('makes a lock stricter', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { id } = await lockNamed(app, 'Veranda door');
  await app.openPanel('Garden house', 'Veranda door');
  await button(app, 'Lock Mode').click();
  await app.page.getByRole('switch', { name: 'Double authentication' }).click();
  await expect(notice(app, 'Change Success')).toBeVisible();
  // The notice tells only what the app believes, so the record in the cloud is read as well. It is
  // filed under the lock's id, not its iotId.
  const { things } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  expect(things[id].lock).toMatchObject({ security: 0, doubleCheck: 1 });
});

journey('opens a lock of the platform, and reads its history', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios' });
  const { page } = app;
  const { iotId } = await lockNamed(app, 'Garage door');
  await app.openPanel('Garage', 'Garage door');
  // Set while the panel is open, so the app has to notice the low battery without being opened
  // again.
  await app.changePhone({ tuyaLocks: { [iotId]: { fault: 'refusing', battery: 'low' } } });
  await expect(page.getByText('Battery Low')).toBeVisible();
  await unlock(app);
  await expect(notice(app, 'Remote unlock fail.')).toBeVisible();

  // An empty object takes the fault away, and the same lock opens at the next attempt.
  await app.changePhone({ tuyaLocks: {} });
  await button(app, 'Live video').click();
  // For a lock of the platform the live video is handed to the phone, so a request is checked here
  // and not a video element.
  await expect.poll(() => askedTo(app, 'goToLivePlayer')).toEqual([{ iotId }]);
  await unlock(app);
  await expect(button(app, 'Unlocked')).toBeVisible();

  await button(app, 'Activities').click();
  await expect(page.getByText('through phone remote')).toBeVisible();
  await page.getByRole('button', { name: 'Replay' }).first().click();
  await expect.poll(() => askedTo(app, 'showMediaInMessage')).toMatchObject([{ iotId }]);
  await page.getByRole('button', { name: 'Bind user' }).first().click();
  await expect(page).toHaveURL(/lock-unlock-mode-detail.*type=finger_print/);
});

journey('tries a lock of the platform that tells nothing of its door', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { iotId } = await lockNamed(app, 'Garage door');
  await app.openPanel('Garage', 'Garage door');
  await app.changePhone({ tuyaLocks: { [iotId]: { fault: 'silent', doorState: null } } });
  // An unknown door state becomes part of the button's name. The unlock helper looks for the name
  // without it, so its two clicks are written out here.
  const door = button(app, 'Door state unknown Click to unlock remotely');
  await door.click();
  await button(app, 'OK').click();
  await expect.poll(() => askedTo(app, 'remoteLock')).toEqual([{ iotId, allow: true }]);
  await expect(notice(app, 'and may still open')).toBeVisible({ timeout: 25_000 });
  // After a lock that never answers, the button must not stay locked: one can try again.
  await expect(door).toBeEnabled();
});

journey('says of no door that it is shut when nobody can know', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  // Takes one lock of each kind, as they learn of their door in different ways.
  for (const [room, lock] of [
    ['Garden', 'Garden gate'],
    ['Garage', 'Garage door'],
  ] as const) {
    await app.openPanel(room, lock);
    await expect(button(app, 'Click to unlock remotely')).toBeVisible();
    await app.changePhone({ connection: 'none' });
    // Without a connection the last known state may be out of date, so the panel must call it
    // unknown and offer no unlocking.
    await expect(button(app, 'Door state unknown No internet connection')).toBeDisabled();
    await app.shot(`unknown-${room}`);
    await app.changePhone({ connection: 'wifi' });
    await expect(button(app, 'Click to unlock remotely')).toBeVisible({ timeout: 15_000 });
    // Leaves this panel before the next round opens the other one.
    await app.emit('backButton');
  }
});

journey('takes a double tap on OK for one', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  await app.openPanel('Garage', 'Garage door');
  await button(app, 'Click to unlock remotely').click();
  // The second tap comes while the dialog may already be closing. The door must open all the same,
  // and the last check shows that no live video was started by it.
  await button(app, 'OK').dblclick();
  await expect(button(app, 'Unlocked')).toBeVisible();
  expect(await askedTo(app, 'goToLivePlayer')).toEqual([]);
});

journey('answers a lock that asks to be opened', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { iotId } = await lockNamed(app, 'Guest room door');
  await app.openPanel('Guest room', 'Guest room door');
  await app.emit('tuyaBell', { iotId });
  await button(app, 'Cancel').click();
  // A refusal is sent as an answer of its own, with allow set to false, and not just left out.
  await expect.poll(() => askedTo(app, 'remoteLock')).toEqual([{ iotId, allow: false }]);
  await app.emit('tuyaBell', { iotId });
  await button(app, 'OK').click();
  // The list still holds the refusal, so the second answer is looked for among the entries instead
  // of being compared with the whole list.
  await expect.poll(() => askedTo(app, 'remoteLock')).toContainEqual({ iotId, allow: true });
});

journey('lets in who has rung while the phone slept', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { iotId: devId } = await lockNamed(app, 'Guest room door');
  await app.reachesHome();
  // Who hears a ring is loaded after the first page.
  await expect(app.page.locator('app-root-listeners')).toBeAttached();
  // With a password set, the app asks for it on its return. The request to open has to outlast
  // that question.
  await app.cloud.call('PUT', 'user-management/security-password-service', {
    securityPassword: '2468',
  });
  // The order matters: the app sleeps and has no network when the request arrives, and wakes only
  // afterwards. It must keep the request until both the password and the connection are there.
  await app.emit('pause');
  await app.changePhone({ connection: 'none' });
  await app.emit('RemoteUnlockRequestOnReceive', { devId, seconds: 30 });
  await app.emit('TuyaPushMessageDidReceived', { eventType: 'remote_unlock', devId });
  await app.emit('resume');
  // The gate asks after three seconds, and the phone finds its network one later.
  await app.page.waitForTimeout(4000);
  await app.changePhone({ connection: 'wifi' });
  await app.page.getByRole('textbox', { name: 'Lock safe password' }).fill('2468');
  await button(app, 'Confirm').click();
  await expect(app.page.getByRole('dialog')).toContainText('Guest room door');
  await button(app, 'OK').click();
  // The same id is called devId in the events and iotId in the answer.
  await expect.poll(() => askedTo(app, 'remoteLock')).toEqual([{ iotId: devId, allow: true }]);
});

journey('removes a lock that has left the platform', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { id, iotId } = await lockNamed(app, 'Garage door');
  await app.openPanel('Garage', 'Garage door');
  // The lock is lost while its panel is open, so the app has to find out by itself and close the
  // panel after OK.
  await app.changePhone({ tuyaLocks: { [iotId]: { fault: 'unbound' } } });
  await expect(app.page.getByText('The device Garage door has been unbound')).toBeVisible();
  await button(app, 'OK').click();
  await expect(app.page).toHaveURL(/\/myHome/);
  // The lock must be gone from the home's record too, not only from the screen.
  const { things } = await app.cloud.control('GET', `homes/${app.guest.homeId}`);
  expect(things).not.toHaveProperty(id);
});
