/*
 * Plays the life of a home with its members and rooms: making, renaming, sharing, handing over,
 * leaving and deleting it. The steps go through the page, and the outcome is read from the cloud,
 * where homes and rooms are kept. Other people act either on a second opened app or directly
 * through a cloud client, so the app under test may know less than the cloud does. Many journeys
 * use this gap: they lay a fault, cut the connection or hold a reply before a step, and then check
 * what the app makes of it.
 */
import jsQR from 'jsqr';
import type { TestClient } from '../simulator/test-client.ts';
import { type App, type Setting, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';
import { letIn, newcomer } from './support/people.ts';

type Open = (setting: Setting) => Promise<App>;

const OFFLINE = 'No internet connection';

/**
 * Earlier pages can stay in the document behind the current one, so the last match is the one on
 * top.
 */
const button = ({ page }: App, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last();
/**
 * Playwright matches such a name as a part and without regard to case, so 'Home name' finds 'Home
 * Name' too. With two pages open, the last field decides.
 */
const field = ({ page }: App, name: string) => page.getByRole('textbox', { name }).last();
/**
 * Hidden matches are dropped before the first is taken, since a page in the background may hold
 * the same text.
 */
const says = ({ page }: App, text: string) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();
/**
 * Lays a fault on the guest's telephone number. Without `times`, the journeys count on a single
 * failure: the rename to 'Lost' fails and the next one goes through. So it has to be set right
 * before the step that is meant to fail.
 */
const fail = (app: App, operation: string, fault: object) =>
  app.cloud.control('POST', `accounts/${app.guest.telephone}/faults`, { operation, ...fault });
const homesOf = async (cloud: TestClient) =>
  (await cloud.call('GET', 'member-management/get-home-service')).body;
/**
 * The cloud's names carry the floor as a number in front: a kitchen on B1 is '1-Kitchen', on 1F
 * '2-Kitchen' and on 2F '3-Kitchen'.
 */
const roomsOf = async (app: App, homeId = app.guest.homeId): Promise<string[]> =>
  (await app.cloud.control('GET', `homes/${homeId}`)).rooms.map(
    ({ roomName }: { roomName: string }) => roomName,
  );

/**
 * Presses the buttons in turn; each click waits until its button is there, so a list of names can
 * lead through several pages. Notices are cleared before each click, so that a message seen later
 * comes from the last step and not from an earlier one.
 */
async function tap(app: App, ...names: (string | RegExp)[]): Promise<void> {
  for (const name of names) {
    await app.clearNotice();
    await button(app, name).click();
  }
}

/**
 * Waits until the alert is gone, so that the next step doesn't press into it and a question that
 * comes twice isn't answered on the old alert.
 */
async function answer({ page }: App, question: string, choice = 'OK'): Promise<void> {
  const alert = page.locator('ion-alert').filter({ hasText: question });
  await alert.getByRole('button', { name: choice }).click();
  await expect(alert).toHaveCount(0);
}

/**
 * Filling alone stores nothing; Enter sends the name. After a failure some journeys press Enter
 * again without filling, as the field still holds the text.
 */
async function type(app: App, name: string, text: string): Promise<void> {
  await field(app, name).fill(text);
  await field(app, name).press('Enter');
}

/** What is tried in the meantime ends in the alert that the phone is offline. */
async function offline(app: App, attempt: () => Promise<void>): Promise<void> {
  // Coming to the front, the app looks for the internet at once.
  await app.changePhone({ connection: 'none' });
  // The resume makes the app notice the missing connection before the attempt starts. The attempt
  // itself must not wait for a success, since it ends in the alert that is answered next.
  await app.emit('resume');
  await attempt();
  await answer(app, OFFLINE);
  // The wait is set up before the connection returns, because a reply that came earlier would be
  // missed. It is awaited at the end, so the next step starts with an app that has reached the
  // cloud again.
  const isBack = app.page.waitForResponse(/assembly-thing-service/);
  await app.changePhone({ connection: 'wifi' });
  await app.emit('resume');
  await isBack;
}

/**
 * What the caller passes is spread last and wins over the defaults, as with `{ phone: 'ios' }`.
 * Returns with the settings page open, for an owner who is at home.
 */
async function openSettings(open: Open, setting: Setting = {}): Promise<App> {
  const app = await open({ home: 'demo', phone: 'android', ...setting });
  await app.reachesHome();
  await tap(app, 'My Account', /^Home Settings/);
  await expect(app.page).toHaveURL(/\/manage$/);
  return app;
}

/** What a camera reads off the screen. */
async function codeOn({ page }: App): Promise<string | undefined> {
  // Draws the path of the code again, 4 px to a unit, on a square of 200 px. The white ground is
  // needed because an untouched canvas is transparent black, and black modules wouldn't stand out
  // from it. The 160,000 values travel from the page to the test as one string, since a typed
  // array doesn't arrive there as such in every case.
  const pixels = await page.locator('app-qr-code path').evaluate((path) => {
    const canvas = new OffscreenCanvas(200, 200).getContext('2d')!;
    canvas.fillStyle = 'white';
    canvas.fillRect(0, 0, 200, 200);
    canvas.scale(4, 4);
    canvas.fillStyle = 'black';
    canvas.fill(new Path2D(path.getAttribute('d')!));
    return canvas.getImageData(0, 0, 200, 200).data.join();
  });
  // jsQR gives null when it finds no code, which becomes undefined here.
  return jsQR(Uint8ClampedArray.from(pixels.split(','), Number), 200, 200)?.data;
}

journey('makes a first home, and its first room', async ({ open }) => {
  journey.slow();
  const app = await open({ guest: await newcomer(), phone: 'android' });
  const { page } = app;
  await expect(page).toHaveURL(/myHome\/init/);
  await tap(app, 'My Account', /^Home Settings/);
  await expect(page).toHaveURL(/no_home/);
  await expectGoodLook(page, 'the page without a home');
  await tap(app, /^Create Home/, 'Create home');
  await says(app, 'Please enter a valid family name');
  // The blanks around the name are there on purpose: the cloud must hold 'Lake house' without
  // them.
  await field(app, 'Home name').fill(' Lake house ');
  await tap(app, /^Address/, 'Not Set', 'Zhejiang', 'Hangzhou', 'Xihu');
  await expect(button(app, 'Address Zhejiang·Hangzhou·Xihu')).toBeVisible();
  await expectGoodLook(page, 'a new home');

  // The first attempt fails for want of a connection. Nothing is filled in again before the
  // second, so the form has to keep both name and address.
  await app.changePhone({ connection: 'none' });
  await tap(app, 'Create home');
  await says(app, 'Fail to create home');
  await app.changePhone({ connection: 'wifi' });
  await tap(app, 'Create home');
  await says(app, 'Success to create home');
  // After the success the button is out of use, so a second press can't make a second home.
  await expect(button(app, /^Create home/)).toBeDisabled();
  const homes = await homesOf(app.cloud);
  // Its first device may be a lock of the other platform.
  const account = ['tuyaLogin', `corvant-${homes[0].homeId}`];
  // `asked` lists what the app wanted from the phone. It is polled, because this login may follow
  // after the home is made.
  await expect.poll(() => app.asked()).toContainEqual(account);
  expect(homes).toMatchObject([
    { homeName: 'Lake house', homeAddress: 'Zhejiang·Hangzhou·Xihu', homeAreaCode: '330106' },
  ]);

  await expect(page).toHaveURL(/myHome\/init/);
  // Asking for a device without having a room leads to the question, and its OK to the form for a
  // room.
  await page.locator('button.way').click();
  await answer(app, 'You still have no room');
  await expect(field(app, 'Room Name')).toHaveValue('New Room1');
  await expect(field(app, 'Room Name')).toBeFocused();
  // The suggested name is focused, and typing replaces it. The hyphen is refused with a message
  // and doesn't stay, so 'Kit-' followed by 'chen' gives 'Kitchen', as the cloud shows in the end.
  await page.keyboard.type('Kit-');
  await says(app, 'The name must not contain special characters');
  await expectGoodLook(page, 'a new room');
  await page.keyboard.type('chen');
  await tap(app, '2F', 'OK');
  // He came for a device.
  await expect(page).toHaveURL(/device\/type/);
  await tap(app, 'Back');
  await expect(page).toHaveURL(/myHome$/);
  await expect(page.getByRole('navigation')).toContainText('Kitchen');
  expect(await roomsOf(app, homes[0].homeId)).toEqual(['3-Kitchen']);
});

journey('renames and places the home, makes another and comes back', async ({ open }) => {
  journey.slow();
  const app = await openSettings(open);
  const { page } = app;
  await expectGoodLook(page, 'the settings of a home');
  // The rename fails once. The field has to go back to 'Home', since it would otherwise show a
  // name that the cloud doesn't have.
  await fail(app, 'rename-home', { status: 503 });
  await type(app, 'Home Name', 'Lost');
  await says(app, 'Fail to edit');
  await expect(field(app, 'Home Name')).toHaveValue('Home');
  // A name that is a key of the texts, too.
  await type(app, 'Home Name', 'next_step');
  await says(app, 'Success to edit');

  await tap(app, /^Address/, 'Not Set', 'Guangdong', 'Shenzhen');
  // The last step of the address fails offline. The district is then tapped again on the same
  // page, so province and city must have been kept.
  await offline(app, () => tap(app, 'Nanshan'));
  await tap(app, 'Nanshan');
  await says(app, 'Set Success');
  await tap(app, 'Back');
  await expect(button(app, 'Address Guangdong·Shenzhen·Nanshan')).toBeVisible();

  await tap(app, 'Add');
  await page.getByText('Create Home').click();
  // The page before has a field of that name, too.
  await expect(button(app, 'Create home')).toBeVisible();
  await field(app, 'Home name').fill('Cabin');
  await tap(app, 'Create home');
  await expect(page).toHaveURL(/myHome\/init/);
  // The way leads into the rooms of the new home, which has none. A list left over from the first
  // home would show here.
  await tap(app, 'My Account', /^Home Settings/, /^Room & Device/);
  // Nothing of the first home has come along.
  await expect(button(app, 'Add Room')).toBeVisible();
  await tap(app, 'Back', /^Switch Home/);
  await expect(page.getByRole('radio', { name: 'Cabin' })).toBeChecked();
  await page.getByRole('radio', { name: 'next_step' }).click();
  // Only the first home has a kitchen; 'Cabin' was made without rooms. So the navigation tells
  // that the contents have changed with the name.
  await expect(page.getByRole('navigation')).toContainText('Kitchen');
});

/** The app has started anew with the homes that its user has made on another phone. */
async function knowsHomes(app: App, ...names: string[]): Promise<void> {
  // The phone has to know which home is open before there are others.
  await expect(app.page.locator('equip-card').first()).toBeVisible();
  for (const homeName of names) {
    // Made through the cloud, so the running app hears nothing of them until the page is loaded
    // anew below.
    await app.cloud.call('POST', 'member-management/create-home-service', { homeName });
  }
  // Infinity makes the difference further down minus infinity, so the wait can't end before a
  // first reply has come. Each further reply sets the time anew, and the wait ends after more than
  // 1.5 s of silence. The listener is added before the page is loaded, or an early reply could be
  // missed.
  let lastTold = Infinity;
  app.page.on('response', (reply) => {
    if (reply.url().includes('get-home-service')) lastTold = Date.now();
  });
  // On a busy machine, the home is there before the page counts as loaded.
  await app.page.goto('/', { waitUntil: 'commit' });
  await expect(app.page.locator('equip-card').first()).toBeVisible();
  // The home page may look once more.
  await expect.poll(() => Date.now() - lastTold, { intervals: [250] }).toBeGreaterThan(1500);
}

journey('goes to the home that was chosen last, and only from the home page', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  await knowsHomes(app, 'Cabin', 'Lake house');
  const choose = async (from: string, to: string) => {
    // Holds the list of homes back and hands out the function that lets it go. The hold must be in
    // place before the choice, so that the app stays between the two homes for as long as the
    // journey needs.
    const letThrough = await app.hold(/get-home-service/);
    await button(app, from).click();
    await page.getByRole('menuitemradio', { name: to }).click();
    // The cards are still those of the home that the title names.
    await expect(button(app, `Home Loading ${to}`)).toBeVisible();
    return letThrough;
  };

  const goToCabin = await choose('Home', 'Cabin');
  await tap(app, 'My Account');
  await expect(page).toHaveURL(/userCenter/);
  // The wait for the reply is set up before the reply is let go, or it could be over already.
  const late = page.waitForResponse(/get-home-service/);
  goToCabin();
  await (await late).finished();
  // That nothing happens can't be awaited, so the app gets half a second in which it could wrongly
  // leave the page. After going back, the title is 'Home' again: the choice was dropped when the
  // user left the home page.
  await page.waitForTimeout(500);
  await expect(page).toHaveURL(/userCenter/);
  await app.emit('backButton');
  await expect(button(app, 'Home')).toBeVisible();

  // The second choice starts while the first is still held, as the title 'Home Loading Cabin'
  // shows. The replies are let go in the order of the choices, and the app has to end in 'Lake
  // house', the later one.
  const answers = [await choose('Home', 'Cabin'), await choose('Home Loading Cabin', 'Lake house')];
  for (const letThrough of answers) letThrough();
  await expect(page).toHaveURL(/myHome\/init/);
  await expect(button(app, 'Lake house')).toBeVisible();
});

journey(
  'says on a refresh and at a start that the home is gone, and leads on',
  async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'android' });
    await knowsHomes(app, 'Cabin');
    const { homeId } = app.guest;
    // The home page may look by itself just then.
    const letThrough = await app.hold(/get-home-service/);
    // The refresh is started and held, then the home is deleted, and then the reply is let go. So
    // the app finds its home missing while it is open, and moves on to 'Cabin', the one that is
    // left.
    await tap(app, 'Refresh');
    await app.cloud.call('POST', 'member-management/delete-home-service', { homeId });
    letThrough();
    await says(app, 'You are no longer in the current home');
    await expect(app.page).toHaveURL(/myHome\/init/);
    await expect(button(app, 'Cabin')).toBeVisible();

    // One home is left, so the first in the list is 'Cabin'. Once it is deleted, the start after
    // the reload finds no home at all, and the message asks to create or join one.
    const cabin = (await homesOf(app.cloud))[0];
    await app.cloud.call('POST', 'member-management/delete-home-service', { homeId: cabin.homeId });
    await app.page.reload({ waitUntil: 'commit' });
    await says(app, 'You are no longer in the current home, please create or join one');
    await expect(button(app, /^Create Your Home/)).toBeVisible();
    await app.shot('removed-at-start');
  },
);

journey('invites a member on a second phone, and removes him again', async ({ open }) => {
  journey.slow();
  const owner = await openSettings(open);
  await offline(owner, () => tap(owner, /^Member Manage/));
  await tap(owner, /^Member Manage/, 'Invite');
  // The invitation is read from the drawn code instead of being fetched from the cloud, so a code
  // that a camera couldn't read fails here.
  const qrCode = await codeOn(owner);
  await expectGoodLook(owner.page, 'the invitation');

  // The second app runs beside the first one with its own guest. The newcomer has no home, so his
  // settings lead to the page for creating or joining one.
  const member = await open({ guest: await newcomer(), phone: 'ios' });
  await member.changePhone({ qrCode });
  await tap(member, 'My Account', /^Home Settings/);
  await expect(member.page).toHaveURL(/no_home/);
  await tap(member, /^Join Home/, 'Use camera');
  await answer(member, 'join this family', 'OK');
  await expect(member.page.getByRole('navigation')).toContainText('Kitchen');
  // The owner hasn't touched his phone since he showed the code; the news has to reach the open
  // page by itself.
  await expect(owner.page.getByText(`${member.guest.userName} has joined`)).toBeVisible();
  await tap(member, 'My Account', /^Home Settings/, /^Home Members.*2$/);
  const { telephone, userName } = owner.guest;
  // Of the telephone number, the first three digits and those from the eighth on are shown, and
  // the four between are masked. `slice(7)` gives that last part.
  await expect(member.page.getByRole('listitem')).toContainText(
    `${userName}137****${telephone.slice(7)}Owner`,
  );
  await expect(button(member, 'Invite')).toBeHidden();

  await tap(owner, 'Back', `Delete ${member.guest.userName}`);
  // Cancel has to change nothing, which the second attempt proves: the button to delete the member
  // is still there.
  await answer(owner, `remove “${member.guest.userName}”`, 'Cancel');
  await expectGoodLook(owner.page, 'the members');
  await tap(owner, `Delete ${member.guest.userName}`);
  await answer(owner, 'Be sure to remove');
  await expect(owner.page.getByRole('listitem')).toHaveCount(0);

  // The removed member learns of it on his way back, and as he has no other home, he ends at the
  // page for a first one.
  await tap(member, 'Back');
  await says(member, 'You are no longer in the current home');
  await expect(member.page).toHaveURL(/myHome\/init/);
});

journey('gets no rights back from an old list after handing the home over', async ({ open }) => {
  const app = await openSettings(open);
  const heir = await letIn(app);
  await tap(app, /^Member Manage/, `Transfer To ${heir.userName}`);
  // Laid after the member page has loaded and before the transfer is confirmed. The new list can't
  // be fetched, so the app has to do without it. Nine times are enough to cover repeated
  // questions. If it fell back on the list it had, the former owner would look like the owner
  // again.
  await fail(app, 'get-home-members', { status: 503, times: 9 });
  await answer(app, 'Be sure to transfer');
  await expect(app.page.getByRole('listitem')).toContainText('Owner');
  await tap(app, 'Back', /^Home Members/);
  // The entry reads 'Home Members' instead of 'Member Manage', and the heir is now in the list:
  // this is the page as a plain member sees it.
  await expect(app.page.getByRole('listitem')).toContainText(heir.userName);
  await expect(app.page.getByRole('heading', { name: 'Home Members' })).toBeVisible();
  expect(await homesOf(heir.cloud)).toMatchObject([{ isOwner: true }]);
});

journey(
  'is no owner any more once he has given the home away on his other phone',
  async ({ open }) => {
    const app = await openSettings(open);
    const heir = await letIn(app);
    const { homeId } = app.guest;
    const { userId: memberId } = heir;
    // Done through the cloud, so the app still takes its user for the owner and shows the entry
    // 'Member Manage'. The tap on it has to lead to the page of a plain member all the same.
    await app.cloud.call('POST', 'member-management/transfer-owner-service', { homeId, memberId });
    await tap(app, /^Member Manage/);
    await expect(app.page.getByRole('heading', { name: 'Home Members' })).toBeVisible();
    await expect(app.page.getByRole('listitem')).toContainText('Owner');
    await expect(button(app, 'Invite')).toBeHidden();
  },
);

journey(
  'hands the home over and leaves it, though the leaving fails at first',
  async ({ open }) => {
    journey.slow();
    const app = await openSettings(open);
    const heir = await letIn(app);
    await offline(app, () => tap(app, 'Exit Current Home'));
    await tap(app, 'Exit Current Home', 'Exit “Home”');
    await expect(button(app, new RegExp(heir.userName))).toBeVisible();
    await expectGoodLook(app.page, 'the choice of the new owner');
    // Two things happen after the answer: the home is handed over, and then it is left. The fault
    // hits the leaving alone.
    await fail(app, 'exit-home', { code: 400 });
    await tap(app, new RegExp(heir.userName));
    await answer(app, 'you will be loss of privileges');
    await says(app, 'Fail to quit');

    // The handing over has already been done, so the second attempt asks the question for a plain
    // member and doesn't offer the choice of a new owner again.
    await tap(app, 'Back', 'Exit Current Home', 'Exit “Home”');
    await answer(app, 'You will no longer be able to operate any device in Home');
    await says(app, 'Success to quit');
    await expect(app.page).toHaveURL(/myHome\/init/);
    expect(await homesOf(app.cloud)).toEqual([]);
    expect(await homesOf(heir.cloud)).toMatchObject([{ isOwner: true }]);
  },
);

journey(
  'deletes a home only when the cloud says just then that nobody else lives in it',
  async ({ open }) => {
    journey.slow();
    const app = await openSettings(open);
    const { homeId } = app.guest;
    // The button is matched by its beginning, because the home gets another name in the course of
    // this journey.
    const exit = () => tap(app, 'Exit Current Home', /^Exit “/);
    // The list that the phone has kept holds only him.
    await exit();
    await answer(app, 'You are the last member', 'Cancel');
    // The question can be asked from the kept list, but leaving needs a fresh one. When that can't
    // be had, nothing is deleted and the failure is told.
    await fail(app, 'get-home-members', { status: 503 });
    await exit();
    await says(app, 'Fail to quit');

    await exit();
    await says(app, 'You are the last member');
    // Someone moves in while the question is still on the screen. The answer must not delete the
    // home then: the app asks the cloud once more and leads to the choice of a new owner.
    const late = await letIn(app);
    await answer(app, 'You are the last member');
    await expect(app.page).toHaveURL(/manage\/transfer/);

    await late.cloud.call('POST', 'member-management/exit-home-service', { homeId });
    // The new name contains markup, which the alert has to show letter by letter as text. Loading
    // the page anew makes the app learn the name before it is asked to leave.
    await app.cloud.call('POST', 'member-management/rename-home-service', {
      homeId,
      newName: '<i>Ours</i>',
    });
    await app.page.goto('/');
    await tap(app, 'My Account', /^Home Settings/);
    await exit();
    await answer(app, "You are the last member in the '<i>Ours</i>");
    await expect(app.page).toHaveURL(/myHome\/init/);
    expect(await homesOf(app.cloud)).toEqual([]);
  },
);

journey('adds a room, renames and moves it, and deletes it', async ({ open }) => {
  journey.slow();
  const app = await openSettings(open);
  const { page } = app;
  await tap(app, /^Room & Device/);
  await expect(button(app, /^Kitchen/)).toBeVisible();
  await expectGoodLook(page, 'the rooms');
  const phone = page.viewportSize()!;
  // Widened for the one look at long names; the size of the phone is put back at once, since the
  // later steps belong to the small screen.
  await page.setViewportSize({ width: 1024, height: 1200 });
  await expectGoodLook(page, 'the rooms on a tablet, where long names take two lines');
  await page.setViewportSize(phone);
  await offline(app, () => tap(app, 'New Room'));
  await tap(app, 'New Room');
  await field(app, 'Room Name').fill('Kitchen');
  await tap(app, 'OK');
  // A name may occur once on each floor. The home has a kitchen on 1F, where the form starts, so
  // the same name is refused there and accepted on B1.
  await says(app, 'Duplicate room name in current floor');
  await tap(app, 'B1', 'OK');
  await says(app, 'No device, go and add a device');

  await tap(app, 'Floor B1');
  // Moving the B1 kitchen to 1F would put two of that name on one floor, so it isn't stored yet.
  // The chosen floor stays, though: the name 'Pantry' is later saved together with it, and the
  // cloud's '1-Kitchen' becomes '2-Pantry'.
  await page.getByRole('radio', { name: '1F' }).click();
  await says(app, 'Duplicate name with room in 1F');
  await offline(app, () => type(app, 'Room Name', 'Pantry'));
  // Here the cloud itself refuses, with a code that the app turns into a message. The text stays
  // in the field, so Enter alone sends it; the check in between shows that the room was left as it
  // was.
  await fail(app, 'PUT room-management', { code: 1301 });
  await field(app, 'Room Name').press('Enter');
  await says(app, 'Duplicate room name');
  expect(await roomsOf(app)).toContain('1-Kitchen');
  await field(app, 'Room Name').press('Enter');
  await says(app, 'Success to edit');
  expect(await roomsOf(app)).toContain('2-Pantry');

  await tap(app, 'More', 'Delete “Pantry”');
  await answer(app, 'Confirm to delete “Pantry”');
  await expect(page).toHaveURL(/manage\/room$/);
  await expect(button(app, /^Pantry/)).toBeHidden();
  expect(await roomsOf(app)).not.toContain('2-Pantry');

  await tap(app, /^Kitchen/);
  await expect(field(app, 'Room Name')).toHaveValue('Kitchen');
  await expectGoodLook(page, 'a room');
  await tap(app, 'More', 'Delete “Kitchen”');
  // The alert tells that this room can't be deleted. Its OK just closes it, and the cloud must
  // still list the room.
  await answer(app, "Can't delete “Kitchen”");
  expect(await roomsOf(app)).toContain('2-Kitchen');
});

journey(
  'shows a renamed room and a moved device on the home page, also of the other phone',
  async ({ open }) => {
    journey.slow();
    const app = await openSettings(open);
    // The same guest on a second phone, with a clock that the journey can set. It is paused before
    // the changes, so it has to catch up on them when it comes back.
    const other = await open({ guest: app.guest, phone: 'ios', clock: true });
    await other.reachesHome();
    await other.emit('pause');
    await tap(app, /^Room & Device/, /^Kitchen/);
    await type(app, 'Room Name', 'Galley');
    await says(app, 'Success to edit');
    // One row of taps leads back from the kitchen, into the dining room, to its lamp and to the
    // choice of a new room, where the changed name has to be offered already.
    await tap(app, 'Back', /^Dining room/, /^Table light/, /^Device Room/, 'Galley');
    await expect(button(app, /^Device Room/)).toContainText('Galley');
    await tap(app, 'Back');
    await expect(field(app, 'Room Name')).toHaveValue('Dining room');
    await expect(button(app, /^Table light/)).toBeHidden();
    // Each address is awaited before the next Back, since the button of the page that is just
    // leaving could otherwise be pressed twice.
    for (const page of [/manage\/room$/, /manage$/, /userCenter$/, /myHome$/]) {
      await tap(app, 'Back');
      await expect(app.page).toHaveURL(page);
    }
    await app.openPanel('Galley', 'Table light');

    // The phone seems to have been away for a minute, without anybody waiting for it.
    // `setSystemTime` changes the date that the app reads but fires no timers, so it is the resume
    // that makes the app look again.
    await other.page.clock.setSystemTime(Date.now() + 60_000);
    await other.emit('resume');
    await other.openPanel('Galley', 'Table light');
  },
);

journey(
  'gives a room a photo, scaled, which stays when it leaves the choices',
  async ({ open }) => {
    const app = await openSettings(open, { phone: 'ios' });
    const { page } = app;
    const tiles = page.getByRole('radio');
    // This is the picture on the page of the room, not one of the tiles to choose from, so it
    // shows what has been saved.
    const photo = page.locator('app-manage-room-detail app-room-picture span');
    await tap(app, /^Room & Device/, /^Kitchen/, 'Edit Room Background', 'Add');
    await expect(tiles).toHaveCount(4);
    // Adding a photo puts it at the end and leaves the old choice checked, so the new tile has to
    // be clicked before Save.
    await expect(tiles.first()).toBeChecked();
    // The phone is asked to scale the photo to at most 1600 by 1600, so the full size of the
    // camera doesn't get into the page.
    expect(await app.asked()).toContainEqual(['scalePhoto', { width: 1600, height: 1600 }]);
    await tiles.last().click();
    await expectGoodLook(page, 'the pictures of a room');
    await tap(app, 'Save');
    await expect(photo).toHaveCSS('background-image', /data:image/);

    // Deleting takes the photo out of the choices, from four tiles to three, but the room goes on
    // using it.
    await tap(app, 'Edit Room Background', 'Delete');
    await expect(tiles).toHaveCount(3);
    // Another picture is picked and not saved. Cancel in the question on the way back drops the
    // pick, so the room still shows the photo although it can't be chosen any more.
    await tiles.nth(1).click();
    await tap(app, 'Back');
    await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click();
    await expect(page).toHaveURL(/room\/detail/);
    await expect(photo).toHaveCSS('background-image', /data:image/);
  },
);
