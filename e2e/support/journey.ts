import { type Page, expect, test } from '@playwright/test';
import type { PhoneState, SimulatedPhone } from '../../src/app/platform/simulated/phone.ts';

export { expect };

export interface Setting {
  /** Without one, the app runs in a plain browser. */
  phone?: 'android' | 'ios';
  /** The phone's language. */
  language?: 'en' | 'zh';
  landscape?: boolean;
  /** Where the app starts. */
  path?: string;
}

/** The app on a phone of its own, with nothing stored yet. */
export class App {
  constructor(
    readonly page: Page,
    readonly address: string,
  ) {}

  /** Something happens on the phone: "resume", "pause", "backButton", "openUrl" … */
  async emit(event: string, data?: unknown): Promise<void> {
    await this.page.evaluate(([name, it]) => window.phone!.emit(name as string, it), [event, data]);
  }

  async changePhone(change: Partial<PhoneState>): Promise<void> {
    await this.page.evaluate((it) => window.phone!.change(it), change);
  }

  /** What the app asked the phone to do. */
  asked(): Promise<SimulatedPhone['done']> {
    return this.page.evaluate(() => window.phone!.done);
  }

  /** Writes .local/shots/NAME.png, for people to look at. */
  async shot(name: string): Promise<void> {
    await this.page.screenshot({ path: `.local/shots/${name}.png`, animations: 'disabled' });
  }
}

interface Fixtures {
  open(setting?: Setting): Promise<App>;
}

/** What a user wants to do, done in the app: `journey('signs in', async ({ open }) => { … })`. */
export const journey = test.extend<Fixtures>({
  open: async ({ browser }, use, info) => {
    const address = process.env['APP_ADDRESS']!;
    const errors: string[] = [];

    await use(async ({ phone, language = 'en', landscape = false, path = '/' } = {}) => {
      const [width, height] = landscape ? [844, 390] : [390, 844];
      const context = await browser.newContext({
        baseURL: address,
        viewport: { width, height },
        locale: language === 'zh' ? 'zh-CN' : 'en-US',
        hasTouch: true,
        isMobile: true,
      });
      const page = await context.newPage();
      page.on('pageerror', (error) => errors.push(error.stack ?? error.message));
      page.on('console', (line) => line.type() === 'error' && errors.push(line.text()));
      await page.goto(phone ? `${path}?phone=${phone}` : path);
      return new App(page, address);
    });

    if (info.status !== info.expectedStatus && errors.length) {
      console.log(`The browser's errors during "${info.title}":\n${errors.join('\n')}`);
    }
  },
});
