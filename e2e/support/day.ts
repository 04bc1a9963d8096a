import { type App, type Setting, expect } from './journey.ts';

const HOUR_MS = 3_600_000;

/** Somebody in the kitchen of the demo home, and what can go wrong between the phone and the light. */
export class Day {
  private slept = 0;

  constructor(
    readonly app: App,
    private readonly homeId = app.guest.homeId,
  ) {}

  static async begin(open: (setting: Setting) => Promise<App>, setting?: Setting): Promise<Day> {
    const day = new Day(await open({ phone: 'android', home: 'demo', ...setting }));
    await day.enterKitchen();
    return day;
  }

  get light() {
    return this.app.page.locator('app-dashboard').getByRole('switch', { name: 'Kitchen light' });
  }

  get banner() {
    return this.app.page.locator('app-home .banner');
  }

  /** Changes the world of this account alone. */
  account(method: string, path: string, body?: object) {
    return this.app.cloud.control(method, `accounts/${this.app.guest.telephone}/${path}`, body);
  }

  home(method: string, path: string, body?: object) {
    return this.app.cloud.control(method, `homes/${this.homeId}/${path}`, body);
  }

  press(name: string): Promise<void> {
    return this.app.page.getByRole('button', { name, exact: true }).click();
  }

  async enterKitchen(): Promise<void> {
    await this.press('Kitchen');
    await expect(this.light).toBeVisible();
  }

  /** As it is in the house. */
  async isLightOn(): Promise<boolean> {
    const { payload } = await this.app.device('Kitchen switch');
    return (payload as { status: Record<number, number> }).status[1] === 1;
  }

  async switchAtTheWall(): Promise<void> {
    const { path } = await this.app.device('Kitchen switch');
    const status = { 1: Number(!(await this.isLightOn())) };
    await this.app.cloud.control('POST', `${path}/operate`, { status });
  }

  /** A card shows a tap before the light has reported it. After this, no report is on its way. */
  async hearsTheHouse(): Promise<void> {
    await this.app.reachesHome();
    await this.switchAtTheWall();
    await this.showsTheTruth();
  }

  async showsTheTruth(): Promise<void> {
    await expect(this.light).toBeChecked({ checked: await this.isLightOn() });
  }

  /** Taps once, and waits until the light in the house has changed; answers how long that took. */
  async switchLight(): Promise<number> {
    const before = await this.isLightOn();
    await expect(this.light).toBeChecked({ checked: before });
    const start = performance.now();
    // A notice may lie over it.
    await this.light.dispatchEvent('click');
    await expect.poll(() => this.isLightOn(), { intervals: [20] }).toBe(!before);
    const taken = performance.now() - start;
    await this.showsTheTruth();
    return taken;
  }

  /** An hour passes in which the app does nothing: its socket dies without a word, its token runs out. */
  async sleep(meanwhile?: () => Promise<unknown>): Promise<void> {
    await this.app.emit('pause');
    await this.home('POST', 'broker/deaden');
    await this.account('POST', 'expire');
    await meanwhile?.();
    await this.account('PUT', 'clock', { ahead: (this.slept += HOUR_MS) });
    // Only the date moves on: the timers of a sleeping app stand still.
    await this.app.page.evaluate((hour) => {
      const now = Date.now;
      Date.now = () => now() + hour;
    }, HOUR_MS);
    await this.app.emit('resume');
  }
}
