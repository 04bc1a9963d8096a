/*
 * Tries out what an installer does with a gateway that is in place: looking at signals, and the
 * trial mode with its cards, scenes, automations, linkages and infrared remotes. `openGateway`
 * leads there and has to come first, as the journeys start from its page. They then work on the
 * screen and check with `sent` which commands reached the gateway, topic by topic, or with `house`
 * what the home has become. The phone's back button arrives as an event and not as a tap.
 */
import { enterEngineeringMode, openPage } from './support/installer.ts';
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

// Holds for each action in these journeys, a click or a fill for instance, and not for a journey
// as a whole.
journey.use({ actionTimeout: 15_000 });

/**
 * Pages and dialogs lie on top of one another, and a page below can have a button of the same
 * name. The last in the document is taken as the one in front.
 */
const button = ({ page }: App, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last();
const heading = ({ page }: App, name: string) => page.getByRole('heading', { name, exact: true });
const house = ({ cloud, guest }: App, path = '') =>
  cloud.control('GET', `homes/${guest.homeId}${path}`);

/**
 * Gives the data of the commands on one topic since the journey began, so lengths add up from step
 * to step. It looks once; a command that is still under way needs a poll around it.
 */
async function sent(app: App, topic: string): Promise<Record<string, unknown>[]> {
  const all: { topic: string; data: Record<string, unknown> }[] = await house(app, '/commands');
  return all.filter((command) => command.topic === topic).map(({ data }) => data);
}

async function openGateway(app: App): Promise<void> {
  await app.reachesHome();
  await enterEngineeringMode(app);
  await openPage(app, '/engmode/gateway-management');
  const { rooms } = await house(app);
  // Waits for the first count to agree with the home's rooms. Until then the page may not have the
  // gateway's data, and a journey would start too early.
  await expect(app.page.locator('app-home-counts dd').first()).toHaveText(String(rooms.length));
}

journey('sees who hears whom, and calls a far device', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  await openGateway(app);
  await expectGoodLook(page, 'the gateway');
  await button(app, 'Signal detection').click();
  // The search for signals takes longer than other steps, so this wait gets 30 seconds.
  await heading(app, 'Connected devices').waitFor({ timeout: 30_000 });

  await expect(page.locator('.away')).toContainText('1F-Living room');
  // The elements lie inside one another like the tree: a device on the way also contains the
  // button's name. The matches are the button and the devices above it, and the last is the button
  // itself. More than one means that it doesn't stand at the top.
  const above = page.locator('signal-device').filter({ has: page.getByText('Emergency button') });
  await expect.poll(() => above.count()).toBeGreaterThan(1);
  await expect(above.last().getByRole('img')).toHaveAccessibleName('Good signal');
  await expectGoodLook(page, 'the signal tree');

  await button(app, /^Emergency button/).click();
  // The call goes to each element on that way, so the number of commands equals the number of
  // matches. The first must be for the button itself.
  await expect.poll(() => sent(app, 'device/ctrl')).toHaveLength(await above.count());
  const { id } = await app.device('Emergency button');
  expect((await sent(app, 'device/ctrl'))[0]).toMatchObject({ id, payload: { order: 1 } });

  await button(app, 'Connected devices: Dining room keys').click();
  await expect(heading(app, '1F-Dining room-Dining room keys')).toBeVisible();
  await button(app, 'Note').click();
  await expectGoodLook(page, 'the legend');
  await button(app, 'OK').click();
  await button(app, 'Back').click();
  // The list counts from the start of the journey, so 2 stands for both requests together and not
  // for two new ones.
  await expect.poll(() => sent(app, 'device/netInfo')).toHaveLength(2);
  await app.emit('backButton');
  await expect(heading(app, 'Gateway Settings')).toBeVisible();
});

journey('tries a home out: a card, a scene, and the name of a room', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  await openGateway(app);
  await button(app, 'Enter trial mode').click();

  const lamp = page.locator('app-trial-mode equip-card').filter({ hasText: 'Reading lamp' });
  // The word boundaries look for 'off' as a word of its own, so a class that merely contains these
  // letters doesn't count.
  await expect(lamp).toHaveClass(/\boff\b/);
  await expectGoodLook(page, 'the trial');
  await lamp.getByRole('switch').click();
  // Asks for the device's state in the cloud, because the card alone could change without a
  // command having gone out.
  const state = async () => (await app.device('Reading lamp')).payload;
  await expect.poll(state).toMatchObject({ status: { 1: 1 } });

  // Only the gateway's report can turn the card off again.
  await button(app, 'Leave').click();
  await expect(page.getByRole('dialog')).toContainText('Reading lamp');
  await expect(lamp).toHaveClass(/\boff\b/);
  await app.emit('backButton');
  await expect(page.getByRole('dialog')).toBeHidden();

  // A combined thermostat has a card for each function, as at home.
  await button(app, 'Bedroom').click();
  await page.locator('app-trial-mode').getByText('Bedroom air').click();
  await expect(heading(app, 'Bedroom air')).toBeVisible();
  await app.emit('backButton');
  await expect(heading(app, 'Bedroom air')).toBeHidden();
  await button(app, 'Living room').click();

  // Takes the devices of the first room, the living room, before it is renamed. The edit sends the
  // room's whole list, and it is compared with this one, order included.
  const [{ deviceIds }] = (await house(app)).rooms;
  await button(app, 'Manage room and device').click();
  // The row in the list of rooms has a number after the name, and the tab behind it doesn't. The
  // digit tells them apart.
  await button(app, /^Living room.*\d/).click();
  await page.getByRole('textbox').fill('Lounge');
  await page.getByRole('textbox').press('Enter');
  const saved = page.getByText('Success to edit').first();
  // Once the notice shows, the command has gone out. That is why the next step can look at the
  // commands just once.
  await expect(saved).toBeVisible();
  // The lock isn't the gateway's, and stays in the room all the same.
  expect(await sent(app, 'room/edit')).toMatchObject([{ name: '2-Lounge', devlists: deviceIds }]);
  await app.emit('backButton');
  await expect(button(app, /^Lounge.*\d/)).toBeVisible();
  await app.emit('backButton');
  // The chosen tab has to follow the room to its new name and must not fall back to another.
  await expect(button(app, 'Lounge')).toHaveAttribute('aria-current');

  await button(app, 'All').click();
  await expect(heading(app, 'Smart scenes')).toBeVisible();
  await page.locator('.open', { hasText: 'Good night' }).click();
  await page.getByRole('textbox').fill('Bedtime');
  await page.getByRole('textbox').press('Enter');
  await app.emit('backButton');
  await expect(button(app, 'Run Bedtime')).toBeVisible();
  await app.emit('backButton');
  // The new name must have reached the trial itself, and not just the page on which it was typed.
  await expect(page.locator('app-trial-mode').getByText('Bedtime')).toBeVisible();

  await button(app, 'Close').click();
  await expect(heading(app, 'Gateway Settings')).toBeVisible();
});

journey('gives the gateway an automation and a linkage in a trial', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page } = app;
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await button(app, name).click();
  };
  await openGateway(app);
  await tap('Enter trial mode', 'All', 'Auto', /^Create your first/, /^When a sensor reports/);
  await tap('Door contact', 'When door open', 'Set a device', 'Reading lamp', 'is on', 'Save');
  const automation = page.getByRole('switch', { name: 'Automation 1' });
  // The checked switch shows that the automation is stored, so a single look at the commands is
  // enough. After the click below it takes a poll.
  await expect(automation).toBeChecked();
  expect(await sent(app, 'automation/add')).toMatchObject([{ name: 'Automation 1' }]);
  await automation.click();
  await expect.poll(() => sent(app, 'automation/cfg')).toMatchObject([{ enable: 0 }]);

  // Fits either button, depending on whether there is a linkage yet. The end mark belongs to 'Add'
  // alone and keeps out longer names that begin with it.
  await tap('Link', /^(Add$|Create your first)/);
  await page
    .locator('app-add')
    .getByRole('button', { name: /Create/ })
    .click();
  for (const name of ['Reading lamp', 'Worktop light']) {
    await tap('Select Device');
    await page.getByRole('dialog').getByRole('button', { name }).click();
  }
  await page.getByRole('textbox', { name: 'Name' }).fill('Late snack');
  await tap('Save');
  await expect(page.getByRole('switch', { name: 'Late snack' })).toBeChecked();

  await app.emit('backButton');
  await tap('Close');
  await expect(page.locator('app-home-counts dd').last()).toHaveText('1');
});

journey('tries an infrared remote out', async ({ open }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  await openGateway(app);
  await button(app, 'Enter trial mode').click();
  await button(app, 'Home cinema').click();
  // The wait starts before the tap and is awaited after it. The other way round, a quick answer
  // could be missed.
  const codes = app.page.waitForResponse('**/chip/m2.php');
  await app.page.locator('app-trial-mode').getByText('Television', { exact: true }).click();
  // `finished` waits for the whole body, and not just for the first sign of an answer, since the
  // remote's keys need the codes.
  await (await codes).finished();
  await button(app, 'Power').click();
  await expect
    .poll(() => house(app, '/infrared').then(JSON.stringify))
    .toMatch(/"tv":{[^}]*"isOn":true/);
});
