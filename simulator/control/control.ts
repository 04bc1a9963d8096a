/*
 * Steers and inspects the simulated world over HTTP. `answer` strips the prefix and the query from
 * the URL, finds the first route whose pattern fits method and path, reads the JSON body and runs
 * that route's handler; what the handler returns goes out as JSON. Handlers find their account,
 * home or lock through the helpers at the end, whose `Unknown` error becomes a 404. Apart from the
 * reachable flag and a counter of accounts, state lives in the cloud, its homes and the local
 * links, so an order changes what simulated phones meet next.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { json } from 'node:stream/consumers';
import type { Account } from '../cloud/accounts.ts';
import { newestFirmware, type Firmware } from '../cloud/areas/ota.ts';
import { addDemoTemplate } from '../cloud/areas/template.ts';
import type { Cloud } from '../cloud/cloud.ts';
import type { Clock, Fault } from '../cloud/faults.ts';
import type { Household } from '../cloud/households.ts';
import type { LocalLinks } from '../gateway/local-links.ts';
import type { DoorLock } from '../home/door-lock.ts';
import { GatewaySetUp } from '../home/gateway-set-up.ts';
import type { Faults } from '../home/home-things.ts';
import { SERIAL_PREFIXES } from '../home/new-thing.ts';
import type { DeviceRecord, Payload } from '../home/records.ts';
import type { HomeKind } from '../home/world.ts';

interface Order {
  cloud: Cloud;
  /** What stands in the path where the route has a name with a colon. */
  at: Record<string, string>;
  /**
   * `{}` when the request came without a body, so a handler sees missing fields as undefined and
   * applies its own defaults.
   */
  body: Payload;
}

/** Thrown when an order names something that isn't there. */
class Unknown extends Error {}

/**
 * Shared by all accounts made here; `createAccount` returns it, so a caller need not know it
 * beforehand.
 */
const PASSWORD = 'corvant1';

/** What tests and curious developers can do with the world. README.md shows how. */
export class Control {
  private reachable = true;
  /**
   * Only counts up, since telephone and user name are built from it and must not repeat: the first
   * account gets 13700000001 and guest1.
   */
  private accountsMade = 0;

  constructor(
    private readonly cloud: Cloud,
    private readonly links: LocalLinks,
  ) {}

  /**
   * Keys are matched segment by segment by `match`, in the order written here, and the first fit
   * wins. A handler may return a value, a promise or nothing; nothing is answered as `{}`.
   */
  private readonly routes: Record<string, (order: Order) => unknown> = {
    'GET reachable': () => 'ok',
    'PUT reachable': ({ body }) => void (this.reachable = !!body['reachable']),

    'POST accounts': ({ body }) => this.createAccount(body),
    'GET accounts/:telephone/requests': (order) =>
      order.cloud.received.get(accountOf(order).telephone) ?? [],
    'POST accounts/:telephone/faults': (order) => {
      // The body is spread last, so its fields win over the defaults: `{ "times": 3 }` fails three
      // times, a body without `times` once.
      const fault = { operation: '', times: 1, ...order.body } as unknown as Fault;
      order.cloud.faults.add(accountOf(order).telephone, fault);
    },
    'DELETE accounts/:telephone/faults': (order) =>
      order.cloud.faults.clear(accountOf(order).telephone),
    'PUT accounts/:telephone/clock': (order) =>
      void order.cloud.faults.clocks.set(accountOf(order).telephone, order.body as Clock),
    'POST accounts/:telephone/expire': (order) =>
      order.cloud.accounts.expireTokens(accountOf(order)),
    'POST accounts/:telephone/throw-out': (order) =>
      order.cloud.accounts.throwOut(accountOf(order)),
    'POST accounts/:telephone/templates': (order) => addDemoTemplate(order.cloud, accountOf(order)),
    'GET sms/:telephone': ({ cloud, at }) => ({ code: cloud.sms.read(at['telephone']) ?? null }),

    'GET homes/:homeId': (order) => {
      const { home } = householdOf(order);
      const { homeId, name, rooms, scenes, security, notices } = home;
      return { homeId, name, rooms, scenes, security, notices, things: home.state() };
    },
    'GET homes/:homeId/commands': (order) => householdOf(order).home.received,
    // What a simulated phone finds when it looks around in the local network.
    'GET homes/:homeId/gateways': ({ at }) => this.links.discover(at['homeId']),
    // … and what its Bluetooth hears.
    'GET homes/:homeId/mesh': (order) =>
      householdOf(order)
        .home.devices()
        .filter(({ mac, alive }) => mac && alive)
        .map(({ id, version }) => ({ id, version })),
    'POST homes/:homeId/gateways': (order) => {
      const { home } = householdOf(order);
      const serialNo = home.nextSerial(SERIAL_PREFIXES['HalvoGateway_KQ4']);
      // `discover` lists unbound serials beside the gateways already in the home, so the next look
      // around the network opens a link for this one.
      home.unbound.add(serialNo);
      return { serialNo };
    },
    'GET homes/:homeId/hotspots': ({ at }) => this.links.hotspots(at['homeId']),
    'DELETE homes/:homeId/hotspots/links': ({ at }) => this.links.leaveHotspots(at['homeId']),
    'POST homes/:homeId/hotspots': (order) => {
      const { home } = householdOf(order);
      // Whatever is left of the body after `type` and `serialNo` is handed to the set-up as its
      // faults.
      const { type = 'Gateway', serialNo, ...faults } = order.body;
      const serial = String(serialNo ?? home.nextSerial(SERIAL_PREFIXES[String(type)]));
      const setUp = new GatewaySetUp(home, serial, faults);
      // A second order with the same serial replaces the earlier set-up. The local links are kept
      // by set-up object, not by serial, so the new one gets a link of its own.
      home.setUps.set(serial, setUp);
      return { serialNo: serial, ssid: setUp.ssid };
    },
    'PUT homes/:homeId/faults': (order) => {
      // Replaces the whole set instead of merging: a fault left out of the body is gone, and an
      // empty body leaves none.
      householdOf(order).home.faults = order.body as Faults;
    },
    'PUT homes/:homeId/firmware/:type': (order) => {
      const firmware = {
        forceUpgrade: false,
        noticeContent: {},
        ...order.body,
      } as unknown as Firmware;
      newestFirmware(householdOf(order))[order.at['type']] = firmware;
    },
    'POST homes/:homeId/nearby': (order) => {
      const { home } = householdOf(order);
      const id = String(order.body['id'] ?? home.nextZigbeeId());
      // Forget the result of an earlier order for the same id first; otherwise a new order without
      // `result` would still join with the old one.
      home.joinResults.delete(id);
      home.nearby.set(id, String(order.body['type']));
      const { result } = order.body;
      // Other values are dropped without an error: the number 3 is stored, the string "3" is not.
      if (result === 'never' || typeof result === 'number') home.joinResults.set(id, result);
      return { id };
    },
    'GET homes/:homeId/site': (order) => householdOf(order).home.site.mounted,
    'PUT homes/:homeId/site/:place': (order) => {
      const { site } = householdOf(order).home;
      // `swapped` wins, and `powered` is then not looked at. Without either, `powered` counts as
      // false.
      if (order.body['swapped']) site.swap(order.at['place']);
      else site.power(order.at['place'], !!order.body['powered']);
    },
    'POST homes/:homeId/clock': (order) => {
      const { clock } = householdOf(order).home;
      // The fields take effect in the order below, so one body can set a time and then go on from
      // it with `seconds`.
      const { zone, set, reach, seconds } = order.body;
      // The order gives hours, the clock keeps milliseconds: 8 becomes 28,800,000.
      if (typeof zone === 'number') clock.zone = zone * 3_600_000;
      if (typeof set === 'string') clock.set(Date.parse(set));
      if (typeof reach === 'string') clock.reach(reach);
      // Relative to the time the steps above have left: 90 moves the clock on by 90,000 ms.
      if (typeof seconds === 'number') clock.goTo(clock.now + seconds * 1000);
      return { now: new Date(clock.now) };
    },
    'POST homes/:homeId/alarm': (order) => {
      // The device id comes in the body here, so it is copied into `at`, where `householdOf`
      // checks that the home has such a device.
      const id = String(order.body['id']);
      householdOf({ ...order, at: { ...order.at, id } }).home.raiseAlarm(id);
    },
    'POST homes/:homeId/devices/:id/operate': (order) =>
      householdOf(order).home.operate(order.at['id'], order.body),
    'POST homes/:homeId/devices/:id/keys': (order) =>
      householdOf(order).home.addLockKey(order.at['id'], String(order.body['source'])),
    'DELETE homes/:homeId/devices/:id/keys/:key': (order) =>
      householdOf(order).home.removeLockKey(order.at['id'], order.at['key']),
    'PUT homes/:homeId/devices/:id': (order) =>
      householdOf(order).home.change(order.at['id'], order.body as DeviceRecord),

    'GET homes/:homeId/infrared': (order) => {
      const { home } = householdOf(order);
      const hubs = home.devices().filter(({ type }) => type === 'IRControl');
      return Object.fromEntries(hubs.map(({ id }) => [id, home.infrared(id!)]));
    },

    'POST homes/:homeId/doors/:id/ring': (order) => doorOf(order).ring(),
    'PUT homes/:homeId/doors/:id': (order) =>
      void Object.assign(doorOf(order), { fault: order.body['fault'] }),
    'GET homes/:homeId/doors/:id/camera': (order) => doorOf(order).camera?.state,
    'DELETE homes/:homeId/doors/:id/camera': (order) => doorOf(order).camera?.close(),

    'POST homes/:homeId/broker/cut': ({ cloud, at }) => cloud.broker.cutConnections(at['homeId']),
    'POST homes/:homeId/broker/deaden': ({ cloud, at }) =>
      cloud.broker.deadenConnections(at['homeId']),
    'PUT homes/:homeId/broker': ({ cloud: { broker }, at: { homeId }, body }) => {
      // Opening again only lifts the ban; connections cut earlier are not restored. A body without
      // `reachable` closes the broker to the home.
      if (body['reachable']) return void broker.closedTo.delete(homeId);
      // Entered before the cut, so that a client reconnecting at once already finds the home
      // closed.
      broker.closedTo.add(homeId);
      broker.cutConnections(homeId);
    },
    'POST broker/cut': ({ cloud }) => cloud.broker.cutConnections(),
  };

  /**
   * Rejects when a handler fails for a reason other than a bad order, so the caller has to deal
   * with that.
   */
  async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // The `g` flag lets one call strip both ends: `/simulator/homes/H1?x=1` becomes `homes/H1`.
    const path = (request.url ?? '').replace(/^\/simulator\/|\?.*$/g, '');
    // Phones take any answer at all for a sign of the internet.
    if (path === 'reachable' && request.method === 'GET' && !this.reachable) {
      // Even an error status would count as an answer, so the connection is dropped without one.
      // Only GET ends here; the PUT that restores reachability still gets through.
      request.socket.destroy();
      return;
    }
    const reply = (status: number, body: unknown) =>
      response
        .writeHead(status, { 'Content-Type': 'application/json' })
        .end(JSON.stringify(body, null, 2));
    for (const [route, run] of Object.entries(this.routes)) {
      const at = match(route, `${request.method} ${path}`);
      if (!at) continue;
      try {
        // Parsing an empty stream would throw a SyntaxError and turn every order without a body
        // into a 400. A body counts only if its length is declared in the header.
        const hasBody = Number(request.headers['content-length'] ?? 0) > 0;
        const body = hasBody ? ((await json(request)) as Payload) : {};
        // Without `{}` for handlers that return nothing, the answer would have no JSON for the
        // caller to parse.
        return void reply(200, (await run({ cloud: this.cloud, at, body })) ?? {});
      } catch (error) {
        // An unknown name and malformed JSON are the caller's mistakes; anything else is passed on
        // instead of being dressed up as one.
        if (!(error instanceof Unknown || error instanceof SyntaxError)) throw error;
        return void reply(error instanceof Unknown ? 404 : 400, { message: error.message });
      }
    }
    reply(404, { message: 'No such order', orders: Object.keys(this.routes) });
  }

  /** A newcomer with a phone number that nobody else has, and with a home or without. */
  private createAccount(asked: Payload): object {
    const { accounts, households } = this.cloud;
    const number = ++this.accountsMade;
    const account = accounts.add({
      telephone: `137${String(number).padStart(8, '0')}`,
      userName: `guest${number}`,
      password: PASSWORD,
    });
    // Without `home` no household is made and `homeId` is answered as null. With it, the defaults
    // are the name Home, 500 devices and no scenes, and any language but `zh` becomes `en`.
    const kind = asked['home'] as HomeKind | undefined;
    const household =
      kind &&
      households.create(account, kind, {
        name: String(asked['name'] ?? 'Home'),
        size: Number(asked['devices'] ?? 500),
        scenes: Number(asked['scenes'] ?? 0),
        language: asked['language'] === 'zh' ? 'zh' : 'en',
      });
    // No timer of a test's home fires by chance.
    household?.home.clock.stop();
    const { telephone, userName, userId } = account;
    return {
      telephone,
      userName,
      password: PASSWORD,
      userId,
      homeId: household?.home.homeId ?? null,
    };
  }
}

/**
 * The method is part of the first segment, so it is compared too. `GET homes/:homeId/mesh` against
 * `GET homes/H1/mesh` gives `{ homeId: 'H1' }`; a route without names gives `{}`, which still
 * counts as a match, unlike null.
 */
function match(route: string, asked: string): Record<string, string> | null {
  const names = route.split('/');
  const parts = asked.split('/');
  if (names.length !== parts.length) return null;
  const at: Record<string, string> = {};
  for (const [index, name] of names.entries()) {
    // Decoded after the split, so an encoded slash stays inside its value.
    if (name.startsWith(':')) at[name.slice(1)] = decodeURIComponent(parts[index]);
    else if (name !== parts[index]) return null;
  }
  return at;
}

function accountOf({ cloud, at }: Order): Account {
  const account = cloud.accounts.byTelephone(at['telephone']);
  if (!account) throw new Unknown(`No account has the number ${at['telephone']}`);
  return account;
}

function householdOf({ cloud, at }: Order): Household {
  const household = cloud.households.find(at['homeId']);
  if (!household) throw new Unknown(`There is no home ${at['homeId']}`);
  // Routes with `:id` get their device checked here, so their handlers can use the id straight
  // away.
  if ('id' in at && !household.home.device(at['id'])) {
    throw new Unknown(`The home has no device ${at['id']}`);
  }
  return household;
}

/**
 * Needs a route with `:id`. A missing device already fails in `householdOf`; what fails here is a
 * device that is no lock.
 */
function doorOf(order: Order): DoorLock {
  const door = householdOf(order).home.door(order.at['id']);
  if (!door) throw new Unknown(`${order.at['id']} is no lock`);
  return door;
}
