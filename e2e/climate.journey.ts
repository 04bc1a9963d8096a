/*
 * Works the panels of single devices, a thermostat, floor heating, curtains, a switch and the hub,
 * and checks both what the panel shows and what the device holds. `inHouse` reads the device's
 * side, while direct calls to `app.cloud.control` play the part of someone at the wall or of a hub
 * that drops out. Panel and device move at their own pace, so the checks wait, and where a moment
 * can be missed the whole step is tried again.
 */
import { type App, expect, journey } from './support/journey.ts';
import { expectGoodLook } from './support/look.ts';

/**
 * Gives back an expectation, not a result: the caller adds the matcher and awaits it. The device
 * is fetched anew at each try.
 */
const inHouse = (app: App, name: string) =>
  expect.poll(() => app.device(name).then(({ payload }) => payload));

for (const road of ['through the cloud', 'on the local network']) {
  journey(`sets a thermostat’s part while it reports piecemeal, ${road}`, async ({ open }) => {
    const app = await open({ home: 'demo', phone: 'android' });
    const panel = app.page.locator('app-panel-air-conditioner');
    const key = (name: string) => panel.getByRole('button', { name });
    const dial = panel.getByRole('slider');
    const { path } = await app.device('Bedroom climate');
    const atTheWall = (change: object) => app.cloud.control('POST', `${path}/operate`, change);
    // Has to be set before the panel opens, so that already its first reports come in pieces.
    await app.cloud.control('PUT', `homes/${app.guest.homeId}/faults`, { piecemeal: true });
    await app.openPanel('Bedroom', 'Bedroom air');
    if (road === 'on the local network') {
      await app.changePhone({ internet: false });
      // The hidden key is the sign that the panel has noticed the missing internet; only then does
      // the rest run on the local road.
      await expect(key('Favorites')).toBeHidden();
    }
    // What the wall tells before the road is open is lost.
    await expect(async () => {
      await atTheWall({ temperature: '27.00' });
      // Waits only briefly, so that a lost report soon leads to another attempt with a new change
      // at the wall.
      await expect(panel).toContainText('IndoorTemp 27℃', { timeout: 500 });
    }).toPass();

    await panel.getByRole('switch').click();
    // The clicks come without a pause for reports in between, and all three have to count towards
    // the 24.5 expected below.
    await key('Cooler').click({ clickCount: 3 });
    // Changes the room's temperature, the fan and the fresh air, but not the target. A report
    // about these parts mustn't set back the target just chosen.
    await atTheWall({
      temperature: '28.00',
      AirCondition: { fanMode: 3 },
      FreshAir: { status: 0 },
    });
    // Shows that the report from the wall has arrived. Checked before it, the dial's 24.5 would
    // prove little.
    await expect(key('Fan Mode')).toContainText('3rd Gear');
    await expect(dial).toHaveValue('24.5');
    // The device keeps the target as text with two decimals: 24.5 on the dial is “24.50” here.
    await inHouse(app, 'Bedroom climate').toMatchObject({
      AirCondition: { status: 1, workMode: 3, targetTemperature: '24.50' },
    });

    await key('Child Lock').click();
    await expect(app.page.getByText('Child lock opened').first()).toBeVisible();
    await key('Child Lock').click();
    await expect(app.page.getByText('Child lock closed').first()).toBeVisible();
    // Locking and unlocking bring reports of their own, which must leave the power and the mode as
    // they were.
    await expect(panel.getByRole('switch')).toBeChecked();
    await expect(key('Mode Refrigeration')).toBeVisible();
  });
}

journey('turns the floor heating’s dial with a finger', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'ios' });
  await app.openPanel('Bathroom', 'Floor heating');
  await expectGoodLook(app.page, 'the floor heating');
  const knob = app.page.locator('app-dial .knob');
  // Hovering scrolls the knob into view and waits until it stands still, so that the box measured
  // next is where the finger will find it.
  await knob.hover();
  const { x, y, width, height } = (await knob.boundingBox())!;
  await app.swipe(x + width / 2, y + height / 2, { x: 115, y: 140 });
  await expect(app.page.getByRole('slider')).toHaveValue('31');
  await inHouse(app, 'Floor heating').toMatchObject({ targetTemperature: '31.00' });
});

journey('stops a curtain half-way', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  await app.openPanel('Living room', 'Curtains');
  await expectGoodLook(app.page, 'the curtain');
  const panel = app.page.locator('app-curtain-controller');
  const slider = panel.getByRole('slider');
  const press = (name: string) => panel.getByRole('button', { name, exact: true }).click();

  // The motor doesn't wait for a busy machine. Who comes too late opens the curtain again.
  await expect(async () => {
    await press('On');
    await expect(slider).toHaveValue('100');
    await press('Off');
    await expect(slider).not.toHaveValue('100');
    await press('Stop');
    // Only a device that has taken the stop is worth reading: its level no longer changes between
    // here and the slider's check.
    await inHouse(app, 'Curtains').toMatchObject({ status: { 1: 2 } });
    const { payload } = await app.device('Curtains');
    const { Level } = (payload as { Mode: { 1: { Level: string } } }).Mode[1];
    // At 0 or 100 the curtain had already reached an end, so the attempt fails and starts again
    // from open.
    expect(['20', '40', '60', '80']).toContain(Level);
    await expect(slider).toHaveValue(Level);
  }).toPass();

  // 90 lies between the levels at which the motor was stopped above, so the device must have taken
  // the slider's own value.
  await slider.fill('90');
  await inHouse(app, 'Curtains').toMatchObject({ Mode: { 1: { Level: '90' } } });
});

journey('binds a motor to a key that has none, and gets its buttons', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  const { page } = app;
  await app.openPanel('Garage', 'Gate switch');
  await page.getByRole('button', { name: 'Not Bind' }).click();
  const motors = page.locator('app-curtain-motor-bind');
  await motors.locator('label').first().click();
  await motors.getByRole('button', { name: 'Save' }).click();
  await expect(motors).toBeHidden();
  // The controller has a Stop button only if the binding has reached the panel behind the closed
  // dialog.
  await expect(
    page.locator('app-curtain-controller').getByRole('button', { name: 'Stop' }),
  ).toBeVisible();
});

journey('sees the hub go offline, and come back', async ({ open }) => {
  const app = await open({ home: 'demo', phone: 'android' });
  await app.openPanel('Utility room', 'Home hub');
  const state = app.page.locator('app-gateway-panel').getByRole('status');
  const home = `homes/${app.guest.homeId}`;
  const { rooms } = await app.cloud.control('GET', home);
  // The room's first device is taken for the hub, so the demo home has to keep it in that place.
  const [hub] = rooms.find(({ roomName }: { roomName: string }) =>
    /Utility/.test(roomName),
  ).deviceIds;
  // Online has to be seen first, so that the next check shows a change and not the state of a
  // panel still loading.
  await expect(state).toHaveText('ONLINE');
  await app.cloud.control('PUT', `${home}/devices/${hub}`, { alive: 0 });
  await expect(state).toHaveText('Offline');
  await app.cloud.control('PUT', `${home}/devices/${hub}`, { alive: 1 });
  await expect(state).toHaveText('ONLINE');
});
