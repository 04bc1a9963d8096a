/*
 * Measures the longest task in each step of the wizard that turns a house template into a home,
 * with a template far larger than the demo one. largeHouse builds it, the cloud stores it under a
 * name, and the bench then walks through the steps, each with a trace of its own.
 */
import { enterEngineeringMode } from '../e2e/support/installer.ts';
import { expect } from '../e2e/support/journey.ts';
import { DEMO_TEMPLATE } from '../simulator/cloud/demo-template.ts';
import { bench } from './support/bench.ts';
import { pageWork } from './support/page-work.ts';
import { atRest, silence } from './support/slow-phone.ts';

/** The demo flat's kinds of devices, ten in each of thirty rooms, on four gateways. */
function largeHouse() {
  const { rooms, devices, gateways, ...rest } = DEMO_TEMPLATE.content;
  const id = (place: number) => String(place + 1);
  // These 296 and the four gateways make 300. Their ids run from 3 to 298, which leaves 1, 2, 299
  // and 300 to the gateways.
  const served = Array.from({ length: 296 }, (_, place) => {
    // Skips the first two demo devices and goes round the next six: place 7 takes the one at index
    // 3, and its names end in 7.
    const device = devices[2 + (place % 6)]!;
    const iconDevice = device.iconDevice.map((each) => ({ ...each, name: each.name + place }));
    return {
      ...device,
      id: id(place + 2),
      iconDevice,
      gatewayId: ['1', '2', '299', '300'][place % 4],
    };
  });
  const hubs = ['1', '2', '299', '300'].map((hub, place) => ({
    ...gateways[place % 2]!,
    id: hub,
    devices: served.filter(({ gatewayId }) => gatewayId === hub).map((device) => device.id),
  }));
  // The position in this list decides the room: room 0 gets the places 0, 30, up to 270, ten in
  // all. The gateways come first, so they fall into rooms 0 to 3.
  const all = [...hubs, ...served];
  return {
    ...rest,
    rooms: Array.from({ length: 30 }, (_, room) => ({
      ...rooms[0],
      id: id(room),
      name: `Room ${room}`,
      fullName: `2-Room ${room}`,
      devlists: all.filter((_, place) => place % 30 === room).map((device) => device.id),
    })),
    devices: all,
    gateways: hubs,
    constructedRooms: [{ name: '1F' }],
  };
}

bench('a template of 30 rooms and 300 devices', async ({ open, browser, figure }) => {
  const app = await open({ phone: 'android', home: 'demo' });
  const { page, cloud } = app;
  await page.evaluate(silence);
  const template = { name: 'Manor', content: largeHouse() };
  await cloud.call('POST', 'app-management/house-template-service', template);
  await enterEngineeringMode(app);
  await page.getByText('Manor').click();
  await page.locator('app-template-tabs').waitFor();
  // Otherwise the loading of other pages could fall into a trace and count as work of a step.
  await atRest(page);

  // Found without roles and texts: that search would itself be the longest work.
  const tap = (selector: string) => page.locator(selector).first().click();
  const next = (step: string) => tap(`app-${step} > .dock > :last-child`);
  const works: Record<string, () => Promise<unknown>> = {
    'opening the house': () => tap('app-view-template .dock > .quiet'),
    'ten lamps into a room': async () => {
      await tap('.things > .add');
      for (let taps = 0; taps < 10; taps++) await tap('.kinds > :nth-child(2)');
      await tap('series-devices + .dock > :last-child');
    },
    'on to the names': () => next('create-template'),
    'typing a name': () => page.locator('.channel input').first().pressSequentially('s 2'),
    'on to the gateways': () => next('complete-device-info'),
    'on to the scenes': () => next('improve-gateway-info'),
    'on to the keys': () => next('add-scene'),
    'marking a key': () => tap('app-scene-key-face > button'),
  };
  // The order of the entries is the path through the wizard, as each step starts on the page where
  // the last one ended. The soft check lets the later steps be measured even when one is too slow.
  for (const [name, work] of Object.entries(works)) {
    await browser.startTracing(page, { categories: ['toplevel'] });
    await work();
    // With the writing of the draft, which comes once the fingers rest.
    await page.waitForTimeout(1500);
    const longest = Math.max(...pageWork((await browser.stopTracing()).toString()));
    figure(`full speed: ${name}, longest task`, longest, 'ms');
    expect.soft(longest, name).toBeLessThan(75);
  }
});
