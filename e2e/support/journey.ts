import { setTimeout } from 'node:timers/promises';
import {
  type BrowserContext,
  type Locator,
  type Page,
  type Request,
  expect,
  test,
} from '@playwright/test';
import { TestClient } from '../../simulator/test-client.ts';
import type { PhoneState, SimulatedPhone } from '../../src/app/platform/simulated/phone.ts';
import { build } from '../../src/environments/build.ts';
import { encryptText } from '../../src/app/utils/salted-text.ts';

export { expect };

export interface Setting {
  /** Without one, the app runs in a plain browser. */
  phone?: 'android' | 'ios';
  /** The phone's language. */
  language?: 'en' | 'zh';
  landscape?: boolean;
  /** The phone's time zone, such as "Asia/Kolkata"; the machine's when missing. */
  zone?: string;
  /** Where the app starts. */
  path?: string;
  /** The journey turns the phone's clock: `page.clock` can't stop the timers of an app that runs already. */
  clock?: boolean;
  /** Signs somebody in who has a home of this kind, and nobody else in it. */
  home?: 'demo' | 'empty' | 'large';
  /** How many a large home has. */
  devices?: number;
  /** How many scenes it has, and as many automations. */
  scenes?: number;
  /** Signs in somebody who has another phone already. */
  guest?: Guest;
}

export interface Guest {
  telephone: string;
  userName: string;
  password: string;
  userId: string;
  homeId: string;
}

interface House {
  rooms: { deviceNames: Record<string, string> }[];
  things: Record<string, { devices?: Record<string, { payload?: object }> }>;
}

/** The first byte of the broker's yes to a subscription. */
const SUBACK = 0x90;
/** That of its answer to a ping. */
const PINGRESP = 0xd0;

/**
 * What fails without a sign on the screen: exceptions that only Angular caught, rejections that nobody did,
 * and what the page's policy blocks. Once a journey has taken the clock, the app can't stop a timer that it
 * began before.
 */
const FATAL =
  /^(?!.*executing a cancelled action)(ERROR |\w*Error: |Unhandled Promise rejection)|Content Security Policy/;

/** The app on a phone of its own, with nothing stored yet. */
export class App {
  private isSubscribed = false;
  private signsOfLife = 0;
  private readonly unanswered = new Set<Request>();

  constructor(
    readonly page: Page,
    readonly address: string,
    /** The cloud as the user's other phone sees it, and the control of the simulated world. */
    readonly cloud: TestClient,
    private readonly signedIn?: Guest,
  ) {
    page.on('websocket', (socket) =>
      socket.on('framereceived', ({ payload: [kind] }) => {
        this.isSubscribed ||= kind === SUBACK;
        if (kind === SUBACK || kind === PINGRESP) this.signsOfLife++;
      }),
    );
    page.on('request', (call) => this.unanswered.add(call));
    page.on('requestfinished', (call) => this.unanswered.delete(call));
    page.on('requestfailed', (call) => this.unanswered.delete(call));
  }

  /** A home shows before its road is open, and a command until then springs back: wait before the first. */
  async reachesHome(): Promise<void> {
    const message = 'the broker lets the app in';
    await expect.poll(() => this.isSubscribed, { message, intervals: [50] }).toBe(true);
  }

  /** To a phone whose clock was hurried the road seems dead, until the broker is heard again. */
  async hearsBroker(): Promise<void> {
    const before = this.signsOfLife;
    const message = 'the broker answers';
    // A road that was given up meanwhile is opened by a check every 30 s at the latest.
    const patience = { message, intervals: [50], timeout: 45_000 };
    await expect.poll(() => this.signsOfLife, patience).toBeGreaterThan(before);
  }

  /** The phone's time goes forward, but not while it waits for the cloud, which isn't any quicker then. */
  async hurry(ms: number): Promise<void> {
    await expect.poll(() => this.unanswered.size, { message: 'the cloud answers' }).toBe(0);
    await this.page.clock.runFor(ms);
  }

  /** The phone's waits pass quickly, step by step until this shows: many begin only after somebody's real answer. */
  async hurryTo(shown: Locator, step = 1_000): Promise<void> {
    await expect(async () => {
      await this.hurry(step);
      await expect(shown.first()).toBeVisible({ timeout: 400 });
    }).toPass({ intervals: [0], timeout: 45_000 });
  }

  /** Who is signed in, when the journey began in a home. */
  get guest(): Guest {
    if (!this.signedIn) throw new Error('Nobody is signed in: open({ home }) does that.');
    return this.signedIn;
  }

  /** A device as it is in the house, by the name that its people gave it. */
  async device(name: string): Promise<{ id: string; path: string; payload?: object }> {
    const home = `homes/${this.guest.homeId}`;
    const { rooms, things } = (await this.cloud.control('GET', home)) as House;
    const [id] = rooms
      .flatMap(({ deviceNames }) => Object.entries(deviceNames))
      .find(([, each]) => each === name)!;
    const payload = Object.values(things).find(({ devices }) => devices?.[id])?.devices?.[id]
      ?.payload;
    return { id, path: `${home}/devices/${id}`, payload };
  }

  /** Opens a device's panel from its card on the home page. */
  async openPanel(room: string, card: string): Promise<void> {
    await this.reachesHome();
    const { page } = this;
    await page.getByRole('navigation').getByRole('button', { name: room, exact: true }).click();
    // A card may tell a value after its name.
    const name = page.getByText(card, { exact: true });
    await page.locator('equip-card').getByRole('button').filter({ has: name }).first().click();
    await expect(page.getByRole('heading', { name: card })).toBeVisible();
  }

  /** The home's clock goes forward: to "HH:mm" in UTC, "sunrise" or "sunset", or by so many seconds. */
  async passTime(to: string | number): Promise<void> {
    const order = typeof to === 'string' ? { reach: to } : { seconds: to };
    await this.cloud.control('POST', `homes/${this.guest.homeId}/clock`, order);
  }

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

  /**
   * A quick finger goes over the screen by so many pixels, and lets go while it still moves.
   * @param hold how long it rests at both ends, as when it takes something along
   */
  async swipe(x: number, y: number, by: { x?: number; y?: number }, hold = 0): Promise<void> {
    const screen = await this.page.context().newCDPSession(this.page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', way?: number) =>
      screen.send('Input.dispatchTouchEvent', {
        type,
        touchPoints:
          way === undefined ? [] : [{ x: x + (by.x ?? 0) * way, y: y + (by.y ?? 0) * way }],
      });
    await touch('touchStart', 0);
    await this.page.waitForTimeout(hold);
    const moves: Promise<unknown>[] = [];
    for (let step = 1; step <= 8; step++) {
      // What is taken along has to follow.
      await setTimeout(hold ? 40 : 8);
      moves.push(touch('touchMove', step / 8));
    }
    await Promise.all(moves);
    await this.page.waitForTimeout(hold);
    await touch('touchEnd');
    await screen.detach();
  }

  async hears(notice: string, patience = {}): Promise<void> {
    const words = this.page.locator('toast-widget').getByText(notice).first();
    await expect(words).toBeVisible(patience);
    await this.clearNotice();
  }

  /** Most notices take all touches for three seconds. Who has read one taps it away. */
  async clearNotice(): Promise<void> {
    const notice = this.page.locator('toast-widget .layer:not(.through, :has(.wait))');
    await notice.evaluateAll(([layer]) => (layer as HTMLElement | undefined)?.click());
  }

  /** From now on, what the cloud is asked so gets no answer until the returned function is called. */
  async hold(call: RegExp): Promise<() => void> {
    let letThrough = () => undefined as void;
    const opened = new Promise<void>((open) => (letThrough = open));
    await this.page.route(call, (route) => opened.then(() => route.fallback()));
    return letThrough;
  }

  /** Writes .local/shots/NAME.png, for people to look at. */
  async shot(name: string): Promise<void> {
    await this.page.screenshot({ path: `.local/shots/${name}.png`, animations: 'disabled' });
  }
}

interface Fixtures {
  /** Whether pages slide in, as on most phones. Only journeys about movement spend time on it. */
  motion: boolean;
  open(setting?: Setting): Promise<App>;
}

/** What a user wants to do, done in the app: `journey('signs in', async ({ open }) => { … })`. */
export const journey = test.extend<Fixtures>({
  motion: [false, { option: true }],
  open: async ({ browser, motion }, use, info) => {
    const address = process.env['APP_ADDRESS']!;
    /** These explain a failure, the fatal ones are one. */
    const errors: string[] = [];
    const fatal: string[] = [];
    const phones: BrowserContext[] = [];

    await use(
      async ({
        phone,
        language = 'en',
        landscape = false,
        zone,
        path = '/',
        clock,
        home,
        devices,
        scenes,
        ...who
      } = {}) => {
        const cloud = new TestClient({ address });
        const guest: Guest | undefined =
          who.guest ??
          (home && (await cloud.control('POST', 'accounts', { home, devices, scenes, language })));
        const login = guest && (await cloud.signIn(guest.userName, guest.password)).body;
        // The broker throws a phone out when another comes under the same id.
        if (login && who.guest) login.clientId += `-${phones.length}`;
        const [width, height] = landscape ? [844, 390] : [390, 844];
        const context = await browser.newContext({
          baseURL: address,
          viewport: { width, height },
          locale: language === 'zh' ? 'zh-CN' : 'en-US',
          timezoneId: zone,
          hasTouch: true,
          reducedMotion: motion ? 'no-preference' : 'reduce',
          isMobile: true,
          storageState: {
            cookies: [],
            origins: [{ origin: address, localStorage: login ? stored(login) : [] }],
          },
        });
        phones.push(context);
        context.on('weberror', (thrown) => {
          const error = thrown.error();
          fatal.push(error.stack || error.message);
        });
        context.on('console', (line) => {
          if (line.type() !== 'error') return;
          (FATAL.test(line.text()) ? fatal : errors).push(line.text());
        });
        const page = await context.newPage();
        const app = new App(page, address, cloud, guest);
        await page.addInitScript(beBusy);
        if (login) await page.addInitScript(shareLogin, login);
        if (clock) await page.clock.install();
        await page.goto(phone ? `${path}?phone=${phone}` : path);
        return app;
      },
    );

    // Left open, each app would run on beside all later journeys.
    await Promise.all(phones.map((phone) => phone.close()));
    if (info.status !== info.expectedStatus && errors.length) {
      console.log(`The browser's errors during "${info.title}":\n${errors.join('\n')}`);
    }
    expect(fatal, 'no exception goes uncaught, and the policy blocks nothing').toEqual([]);
  },
});

/**
 * On a phone with little time to spare, the app hardly loads pages ahead. Here that would cost a third of
 * the processor, and most of them are never opened.
 */
function beBusy(): void {
  const idle = window.requestIdleCallback.bind(window);
  let next = 0;
  window.requestIdleCallback = (work, options) => {
    const now = performance.now();
    next = Math.max(now, next + 400);
    return window.setTimeout(() => idle(work, options), next - now);
  };
}

/** The home-screen widgets were given the login, too, and may have renewed it since. */
function shareLogin({ accessToken: token, ...login }: Record<string, string>): void {
  const { refreshToken, tokenType } = login;
  // A frame may have no store.
  if (window.top === window)
    sessionStorage['phone.widgets'] ??= JSON.stringify({ token, refreshToken, tokenType });
}

/** Newer than any that the simulated cloud has. */
const accepted = { version: '99.0.0', url: { en: '/en', zh: '/zh' } };

/** What the login page leaves on the phone, with the legal texts accepted. */
function stored(login: Record<'userId' | 'clientId' | 'userName', string>) {
  const { userId, clientId, userName } = login;
  const texts = {
    user: JSON.stringify(login),
    userId,
    clientId,
    userName,
    loginTag: '1',
    termData: JSON.stringify({ agreement: accepted, policy: accepted }),
  };
  return Object.entries(texts).map(([name, text]) => ({
    name,
    value: encryptText(text, build.AES_KEY),
  }));
}
