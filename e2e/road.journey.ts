/*
 * Checks how the app keeps in touch with a home when connections fail, on a playground page that
 * prints its road, the messages it hears and its alerts. Every journey starts with connect, which
 * makes an account, puts itself between page and broker, and returns a Road to act and look
 * through. Road keeps the sockets that the page opened, so a journey can cut one and count how
 * many followed.
 */
import type { WebSocketRoute } from '@playwright/test';
import { type App, type Setting, expect, journey } from './support/journey.ts';

/** A guest with a home of their own, and the road to it. */
class Road {
  /** The app's connections to the broker, the latest last. */
  readonly connections: WebSocketRoute[] = [];

  constructor(
    readonly app: App,
    private readonly homeId: string,
  ) {}

  async leads(road: string): Promise<void> {
    await expect(this.app.page.getByRole('heading')).toHaveText(road);
  }

  press(name: string): Promise<void> {
    return this.app.page.getByRole('button', { name }).click();
  }

  /** The home's main gateway goes offline, or comes back, and the app hears of it. */
  async gateway(alive: 0 | 1): Promise<void> {
    const { things } = await control(this.app, `homes/${this.homeId}`, 'GET');
    const hub = Object.keys(things).find((id) => things[id].devices?.['0000000000000000']);
    await control(this.app, `homes/${this.homeId}/devices/${hub}`, 'PUT', { alive });
    // The page prints messages as JSON. Waiting here means that the app knows of the change before
    // the journey goes on.
    await expect(this.app.page.getByText(`"gateway":{"alive":${alive}`)).toBeVisible();
  }

  /** Presses the button; the switch takes its new status, and the app hears of it. */
  async switches(status: 0 | 1): Promise<void> {
    // The button toggles, and status is merely what is expected afterwards. Calls therefore have
    // to alternate: the first press gives 1, the next 0, then 1 again.
    await this.press('switch');
    const states = this.app.page.getByRole('listitem').filter({ hasText: '{"1":' });
    await expect(states.last()).toContainText(`{"1":${status}}`);
  }
}

async function control(app: App, path: string, method: string, body?: object) {
  // Without a body, the field stays undefined and fetch sends none.
  const order = { method, body: body && JSON.stringify(body) };
  return (await fetch(`${app.address}/simulator/${path}`, order)).json();
}

async function connect(
  open: (setting: Setting) => Promise<App>,
  phone?: Setting['phone'],
  prepare?: (road: Road) => Promise<unknown>,
): Promise<Road> {
  // A plain JSON file is opened first: it gives the page the app's address while no app runs yet,
  // so that sockets and clock can be prepared before the playground loads.
  const app = await open({ phone, path: '/assets/i18n/en.json' });
  const guest = await control(app, 'accounts', 'POST', { home: 'demo' });
  const road = new Road(app, guest.homeId);
  // Only sockets opened after this call are caught. Messages pass through unchanged in both
  // directions.
  await app.page.routeWebSocket(/\/mqtt\?/, (socket) => {
    road.connections.push(socket);
    socket.connectToServer();
  });
  // The app's time can be hurried, but not its date: the broker refuses what was signed at another.
  await app.page.context().addInitScript(() => Object.assign(window, { RealDate: Date }));
  await app.page.clock.install();
  await app.page.goto(`/playground/road${phone ? `?phone=${phone}` : ''}`);
  // Installing the clock replaced Date together with the timers. The date alone is put back, and
  // only after loading, because the clock takes hold in the page anew with each navigation.
  await app.page.evaluate(() => Object.assign(window, { Date: Reflect.get(window, 'RealDate') }));
  // Runs before connect is pressed, so that a route set here is in place for the first attempt.
  await prepare?.(road);
  await app.page.getByLabel('User').fill(guest.userName);
  await road.press('connect');
  return road;
}

journey('reaches the home without the internet, and through the cloud again', async ({ open }) => {
  const road = await connect(open, 'android');
  await road.leads('mqtt connected');
  await road.switches(1);

  await road.app.changePhone({ internet: false });
  // Without internet the heading must change to the other road, and a press must still arrive.
  await road.leads('wss connected');
  await road.switches(0);

  await road.app.changePhone({ internet: true });
  await road.leads('mqtt connected');
  await road.switches(1);
});

journey('is back at once after the cloud hung up', async ({ open }) => {
  const road = await connect(open);
  await road.leads('mqtt connected');
  // This press turns the switch on, which is why the one after the reconnection is expected to
  // give 0.
  await road.press('switch');
  await road.connections[0].close();
  await expect.poll(() => road.connections).toHaveLength(2);
  await road.leads('mqtt connected');
  await road.switches(0);
});

journey('is back after the phone has slept for an hour', async ({ open }) => {
  const road = await connect(open, 'ios');
  await road.leads('mqtt connected');
  // Timers that fall due within the hour fire at most once, as on a device that wakes up.
  await road.app.page.clock.fastForward('01:00:00');
  await road.connections[0].close();
  await expect.poll(() => road.connections).toHaveLength(2);
  await road.leads('mqtt connected');
  await road.switches(1);
  // It holds: the broker hangs up on a phone that doesn't ping in time.
  await road.app.hearsBroker();
  expect(road.connections).toHaveLength(2);
});

journey('asks for new credentials when the broker refuses the old', async ({ open }) => {
  const road = await connect(open, undefined, ({ app }) =>
    app.page.route(
      /generate-iot-token/,
      async (route) => {
        const reply = await (await route.fetch()).json();
        // The reply is genuine but for its session token. Since the route serves one request, the
        // second gets real credentials.
        await route.fulfill({
          json: { ...reply, body: { ...reply.body, sessionToken: 'expired' } },
        });
      },
      { times: 1 },
    ),
  );
  await road.leads('mqtt connected');
  // One connection was refused with the spoilt token, and one was made with the new.
  expect(road.connections).toHaveLength(2);
  await road.switches(1);
});

journey(
  'tells the user that the gateway is lost, and sends again once it is back',
  async ({ open }) => {
    const road = await connect(open);
    await road.leads('mqtt connected');
    await road.gateway(0);
    // Pressed without switches(), which would wait for a status that can't come while the gateway
    // is away.
    await road.press('switch');
    await expect(road.app.page.getByRole('alert')).toHaveText(
      'Fail to communicate to gateway, please check',
    );
    await road.app.shot('road');

    await road.gateway(1);
    await road.switches(1);
  },
);
