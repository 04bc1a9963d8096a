import { Day } from '../e2e/support/day.ts';
import { expect } from '../e2e/support/journey.ts';
import { bench } from './support/bench.ts';

/** Each leaves the network healthy, and the app without a road. */
const MISHAPS: Record<string, (day: Day) => Promise<unknown>> = {
  'after an hour of sleep': (day) => day.sleep(),
  'after a cut': (day) => day.home('POST', 'broker/cut'),
  'after a time without network': async (day) => {
    await day.app.changePhone({ connection: 'none' });
    await expect(day.banner).toBeVisible();
    await day.app.changePhone({ connection: 'wifi' });
  },
  'after a broker that was away': async (day) => {
    await day.home('PUT', 'broker', { reachable: false });
    await expect(day.banner).toBeVisible();
    await day.home('PUT', 'broker', { reachable: true });
  },
  'after a socket has died unnoticed': async (day) => {
    await day.home('POST', 'broker/deaden');
    // What is sent into it is lost, and the user hears so: the app has to notice first.
    await day.switchAtTheWall();
    await day.showsTheTruth();
  },
};

bench('from "the network is back" to "a tap works"', async ({ open, measure }) => {
  for (const [name, happen] of Object.entries(MISHAPS)) {
    const anotherDay = async () => {
      const day = await Day.begin(open);
      await day.switchLight();
      await happen(day);
      const taken = await day.switchLight();
      await day.app.page.context().close();
      return taken;
    };
    await measure(name, anotherDay, 1);
  }
});
