/*
 * Plays an installer who plans a flat in the template wizard, from an empty start to the upload.
 * `Installer.begins` leads to the first page, `tap` and `next` walk on through rooms, device
 * names, gateways, scenes and keys, and `saved` fetches what the cloud got in the end. Each step
 * waits until a single page is showing, because two are there during a transition. The journeys
 * also interrupt the wizard by a reload, a link from outside and a refused upload, and expect the
 * draft to bring the work back.
 */
import type { Locator } from '@playwright/test';
import { enterEngineeringMode, tapLogo } from './support/installer.ts';
import { type App, type Setting, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

const TEMPLATES = 'app-management/house-template-service';

/** Somebody who plans a house. */
class Installer {
  constructor(readonly app: App) {}

  /**
   * Ends on the first page of the wizard, with a template named 'Flat'. `saved` counts on that
   * name, so the two have to change together.
   */
  static async begins(open: (setting: Setting) => Promise<App>): Promise<Installer> {
    const installer = new Installer(await open({ home: 'demo', phone: 'android' }));
    await enterEngineeringMode(installer.app);
    await installer.tap('Create a New Template');
    await installer.page.getByRole('textbox').fill('Flat');
    await installer.tap('OK');
    await installer.isAt('Setup Rooms and Devices');
    return installer;
  }

  get page() {
    return this.app.page;
  }

  /**
   * Checks only that some page of the engineering mode is open. Which one it is depends on the
   * draft, so the caller has to look for it.
   */
  async takesUpDraft(): Promise<void> {
    await tapLogo(this.app);
    await expect(this.page).toHaveURL(/\/engmode\//);
  }

  /** One after the other, each once the page before has gone. */
  async tap(...names: (string | RegExp)[]): Promise<void> {
    for (const name of names) {
      await this.settles();
      // Buttons inside an inert part can't be used, but a search by role may still find them. They
      // are left out because a tap fails when two buttons fit the name, say one in a dialog and
      // one on the page behind it.
      const inReach = this.page.locator('button:not([inert] *)');
      await this.page
        .getByRole('button', { name, exact: true })
        .and(inReach)
        .tap({ timeout: 15_000 });
    }
  }

  async next(title: string): Promise<void> {
    await this.tap('Next');
    await this.isAt(title);
  }

  async isAt(title: string): Promise<void> {
    await expect(this.page.getByRole('heading', { name: title, exact: true })).toBeVisible();
    // The new heading can be visible while the old page is still sliding away.
    await this.settles();
  }

  sees(text: string | RegExp): Promise<void> {
    // Ionic keeps earlier pages in the document, so the same words can occur there unseen. Hidden
    // matches are dropped before the first is taken.
    return expect(this.page.getByText(text).filter({ visible: true }).first()).toBeVisible();
  }

  room(name: string): Locator {
    return this.page.getByRole('group', { name, exact: true });
  }

  /** The picker's two series are tapped like its kinds. */
  async furnishes(room: string, ...kinds: string[]): Promise<void> {
    // The room's own group is searched, since the other rooms have an 'Add' of the same name.
    await this.room(room).getByRole('button', { name: 'Add' }).tap();
    for (const kind of kinds)
      await this.page.locator('series-devices').getByText(kind).first().tap();
    await this.tap('OK');
  }

  async saved() {
    const { cloud } = this.app;
    const [{ temId, name }, ...others] = (await cloud.call('GET', TEMPLATES)).body;
    // Checks name and number at once: a second template would make the list longer than ['Flat'].
    expect([name, ...others]).toEqual(['Flat']);
    return (await cloud.call('GET', 'app-management/template-service', { temId })).body.content;
  }

  /**
   * Counts the pages of the outermost outlet that aren't hidden. There are two during a
   * transition, and a tap at that time could hit the page that is leaving.
   */
  private settles(): Promise<void> {
    const shown = 'ion-app > ion-router-outlet > .ion-page:not(.ion-page-hidden)';
    return expect(this.page.locator(shown)).toHaveCount(1);
  }
}

journey('plans a flat of three rooms, from nothing to a saved template', async ({ open }) => {
  // Gives the journey three times the usual time limit, as it walks through the whole wizard.
  journey.slow();
  const ben = await Installer.begins(open);
  const { page, app } = ben;

  for (const room of ['Dining room', 'Master bedroom', 'Second bedroom', 'Bathroom']) {
    // Names match exactly, so the second tap finds the 'Delete' that confirms, and not the button
    // of another room such as 'Delete Bathroom'.
    await ben.tap(`Delete ${room}`, 'Delete');
  }
  // Without a gateway the wizard must not go on. The floor, the room and the devices are therefore
  // added on this same page.
  await ben.tap('Next');
  await ben.sees(/^Please add a gateway$/);
  await ben.tap('New Floor', '2F', 'OK');
  // The group is named after its room: from here on it is found as 'Bedroom'.
  await ben.room('New room4').getByRole('textbox').fill('Bedroom');
  await ben.furnishes('Bedroom', 'Thermostat(3-in-1)', 'Curtain Switch 1 Gang');
  // Five taps, but four devices: 'Sensor' is one of the picker's series. Ids follow the order of
  // the taps over all rooms, so these four become 3 to 6 after the bedroom's 1 and 2.
  await ben.furnishes(
    'Living room',
    'Switch 2 Gang',
    'Scene Switch 4 Gang',
    'Sensor',
    'TouchPanelGateway',
    'Air Quality Monitor',
  );

  await ben.room('Kitchen').getByRole('button', { name: 'Add' }).tap();
  await ben.tap('Water Detector', 'VeltaPro');
  // The count is part of the button's name, so the pattern fixes just the beginning and still fits
  // after ten taps.
  const lamps = page.getByRole('dialog').getByRole('button', { name: /^Switch 1 Gang/ });
  for (let taps = 0; taps < 10; taps++) await lamps.tap();
  await expect(lamps).toHaveText('Switch 1 Gang 10');
  await expectGoodLook(page, 'the choice of devices');
  // A long press sets the count back to none, and the tap after it makes it one. Had the ten
  // stayed, the flat would end with 17 devices instead of the 8 that are expected below.
  await lamps.click({ delay: 1200 });
  await expect(lamps).toHaveText('Switch 1 Gang');
  await lamps.tap();
  await ben.tap('OK');
  await expectGoodLook(page, 'the house');

  await ben.next('Device Info');
  await ben.tap('1F·Living room');
  await page.getByRole('textbox', { name: 'Switch 2 Gang 1' }).fill('Ceiling');
  await page.getByRole('textbox', { name: 'Switch 2 Gang 2' }).fill('Ceiling');
  // The mistake is in the living room, but 'Next' is tapped from the kitchen. The wizard has to go
  // back to the room at fault, with a mark on both fields that share the name.
  await ben.tap('1F·Kitchen', 'Next');
  await expect(page.getByText('Duplicate devie name in current room')).toHaveCount(2);
  await page.getByRole('textbox', { name: 'Switch 2 Gang 2' }).fill('Wall');
  await page.getByRole('textbox', { name: 'TouchPanelGateway 2' }).fill('Porch');

  await ben.next('Improve Gateway Configuration');
  await ben.tap('Add');
  // Ticking the room and the kind 'Light' makes a selection across rooms: the kitchen's switch,
  // device 8, ends up with this gateway beside the living room's 6, 3 and 4.
  await page.getByRole('checkbox', { name: '1F·Living room' }).check();
  await page.getByRole('checkbox', { name: 'Light', exact: true }).check();
  await expectGoodLook(page, "a gateway's devices");
  await ben.tap('OK', /No params have been configured/);
  await page.getByRole('checkbox', { name: /Humidity/ }).check();
  await ben.tap('Next', 'Done');
  // 'Done' closes the pages of the gateway's parameters and not the wizard, so the gateways must
  // be in front again.
  await ben.isAt('Improve Gateway Configuration');
  await ben.sees('Humidity');
  await expectGoodLook(page, 'the gateways');

  await ben.next('Add smart scene');
  // The ready-made scene 'Back' is changed and renamed to 'Home'. 'Wall' is the second gang of its
  // switch, which the saved scene must show as status { 2: 1 }.
  await ben.tap('Edit Back', 'Add an action', 'Set a device', 'Wall', 'is on');
  await page.getByRole('textbox', { name: 'Name' }).fill('Home');
  await ben.tap('Add an action', 'Set a device', 'three-in-oneThermostat(A/C)1', 'Done');
  await ben.tap('Save');
  await ben.sees('2 action');
  // Removes one of the ready-made scenes, which leaves the five that the tab 'Scene(5)' counts
  // further down.
  await ben.tap('Edit Play', 'More');
  await page.getByRole('menuitem', { name: 'Delete' }).tap();
  await ben.tap(
    'Auto(0)',
    'Add smart scene',
    /When a sensor reports/,
    'Water Detector',
    'When the alarm is triggered',
  );
  await ben.tap('Set a device', 'Porch', 'is on', 'Save');
  await ben.tap('Edit Automation 1');
  // Given a list, the check also covers number and order: the trigger comes first, then the
  // action.
  await expect(page.locator('app-scene-step')).toHaveText([/Water Detector/, /^Turn on Porch/]);
  await ben.tap('Add an action', /^Send message/, 'Save');
  await ben.tap('Scene(5)');
  await expectGoodLook(page, 'the scenes');

  // The battery is empty.
  await app.emit('pause');
  // The page is loaded anew, so the scenes and the automation below have to come out of the draft.
  await page.goto('/?phone=android');
  await ben.takesUpDraft();
  await ben.sees('Auto(1)');

  await ben.next('Scene Bingding');
  // Puts 'Home' on the third key. In the saved device it therefore stands third among the scenes,
  // and the payload has an entry under 3.
  await ben.tap(/^3/, 'Home');
  await expectGoodLook(page, 'the keys');
  await ben.tap('Done');
  await ben.isAt('My Templates');

  const { rooms, devices, gateways, scenes, automation } = await ben.saved();
  // Extra fields are allowed, but the number of rooms and the order of ids must fit. The number
  // before the name is one above the floor: 2F gives '3-Bedroom', 1F gives '2-Kitchen'. Within the
  // bedroom the device that was added last, 2, comes first.
  expect(rooms).toMatchObject([
    { fullName: '3-Bedroom', devlists: ['2', '1'] },
    { fullName: '2-Living room', devlists: ['5', '6', '3', '4'] },
    { fullName: '2-Kitchen', devlists: ['8', '7'] },
  ]);
  expect(devices).toHaveLength(8);
  expect(devices.slice(0, 3)).toMatchObject([
    { id: '4', payload: { 3: { mode: 2, sceneId: 1 } }, scenes: [1, 2, 'Home', 4, 5, 6] },
    { type: 'Curtain_1gang', realType: 'VeltaCurtain_1gang' },
    { type: 'ThermostatMulti', name: 'BedroomThermostat(3-in-1)' },
  ]);
  // The gateway, device 5, doesn't list itself, although it belongs to the chosen room. The water
  // detector and the bedroom's devices weren't chosen either.
  expect(gateways).toMatchObject([{ id: '5', devices: ['6', '3', '4', '8'] }]);
  // The parameters are stored as JSON text inside the payload, so they are parsed before they are
  // compared; the automation's action below is stored likewise.
  expect(JSON.parse(gateways[0].payload.mainParams)).toMatchObject([
    { id: '6', payloadKey: 'Humidity' },
  ]);
  expect(scenes[0].lists).toMatchObject([
    { id: '3', payload: { status: { 2: 1 } } },
    { id: '1', payload: { AirCondition: {} } },
  ]);
  expect(JSON.parse(automation[0].action)).toMatchObject([
    { id: '5', payload: { status: { 1: 1 } } },
    { type: 'notification' },
  ]);
});

journey('keeps the name that was typed a moment before the phone died', async ({ open }) => {
  const ben = await Installer.begins(open);
  // The pause follows the typing at once, with no tap in between. Storing the name can't be left
  // to a later step such as 'Next'.
  await ben.room('Kitchen').getByRole('textbox').fill('Pantry');
  await ben.app.emit('pause');
  await ben.page.goto('/?phone=android');
  await ben.takesUpDraft();
  await expect(ben.room('Pantry')).toBeVisible();

  // The first page was skipped on the way in. It is on the way out, and offers the draft again.
  await ben.tap('Back');
  await ben.isAt('My Templates');
  await expectGoodLook(ben.page, 'the templates, with a draft');
  // The button's name goes on after the word 'Draft', so the pattern fits its beginning.
  await ben.tap(/^Draft/);
  await expect(ben.room('Pantry')).toBeVisible();
});

journey('loses nothing to a notice, nor to an upload that is refused', async ({ open }) => {
  journey.slow();
  const ben = await Installer.begins(open);
  const { page, app } = ben;
  await ben.furnishes('Kitchen', 'Switch Gateway', 'Switch 1 Gang');
  await ben.next('Device Info');
  await ben.tap('1F·Kitchen');
  await page.getByRole('textbox', { name: 'Switch 1 Gang' }).fill('Worktop');

  const { id } = await app.device('Reading lamp');
  // Opens a device's panel by a link, as a notice on the phone would, in the middle of the wizard.
  // The typed name 'Worktop' has to survive this without a save by hand.
  await app.emit(
    'openUrl',
    `corvantsh://panel?homeId=${app.guest.homeId}&route=Switch_1gang&deviceId=${id}`,
  );
  await expect(page).toHaveURL(/\/device\/switch/);
  await ben.sees('Reading lamp');
  await ben.tap('Back');
  await ben.takesUpDraft();
  // The draft must lead back to the page that was left, and not to the first one.
  await ben.isAt('Device Info');

  await ben.next('Improve Gateway Configuration');
  await ben.next('Add smart scene');
  await ben.next('Scene Bingding');
  // Neither device has keys for scenes, so there is nothing to bind, and 'Done' must work all the
  // same.
  await ben.sees('No scene controller device');
  const faults = `accounts/${app.guest.telephone}/faults`;
  // The fault hits the upload of a template and is used up by one request. The first 'Done' is
  // therefore refused, and the second sends the same work again with success.
  await app.cloud.control('POST', faults, { operation: `POST ${TEMPLATES}`, code: 400 });
  await ben.tap('Done');
  await ben.sees('Fail to upload');
  await ben.tap('Done');
  await ben.isAt('My Templates');
  // One entry means that the refused attempt has left neither a second template nor a draft of
  // that name.
  await expect(page.getByText('Flat')).toHaveCount(1);
  expect((await ben.saved()).devices).toMatchObject([
    { iconDevice: [{ name: 'Worktop' }] },
    { type: 'SwitchGateway' },
  ]);
});
