/*
 * Takes HTTP requests, finds the operation by verb and path, and sends back its result in an
 * envelope. `answer` is the way in from the network: `reply` checks the key, the path and the
 * token and hands over to `run`, which `ask` enters directly. `run` records the request, gives
 * refusals by phone number and then planned faults their turn, and calls the route with a fresh
 * `Call`. A `Refusal` travels inside the envelope under HTTP status 200, while an `HttpError`
 * becomes the status of the response itself.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { json } from 'node:stream/consumers';
import { build } from '../../src/environments/build.ts';
import type { Broker } from '../broker/broker.ts';
import type { World } from '../home/world.ts';
import { Accounts, type Session } from './accounts.ts';
import { appRoutes } from './areas/app.ts';
import { automationRoutes } from './areas/automation.ts';
import { gatewayUiRoutes } from './areas/gateway-ui.ts';
import { gatewayRoutes } from './areas/gateway.ts';
import { iotTokenRoutes } from './areas/iot-token.ts';
import { lockRoutes } from './areas/lock.ts';
import { memberRoutes } from './areas/member.ts';
import { otaRoutes } from './areas/ota.ts';
import { pushRoutes } from './areas/push.ts';
import { roomRoutes } from './areas/room.ts';
import { templateSetupRoutes } from './areas/template-setup.ts';
import { templateRoutes } from './areas/template.ts';
import { thingRoutes } from './areas/thing.ts';
import { userAuthRoutes } from './areas/user-auth.ts';
import { userRoutes } from './areas/user.ts';
import { Bare, Call, type Routes } from './call.ts';
import { Faults } from './faults.ts';
import { Households } from './households.ts';
import { HttpError, Refusal } from './refusal.ts';
import { SmsCodes } from './sms.ts';
import { refuseByNumber } from './trouble-numbers.ts';

/**
 * The areas are spread into one table, so if two of them had the same verb and path, the later one
 * would silently win.
 */
const ROUTES: Routes = {
  ...userRoutes,
  ...userAuthRoutes,
  ...pushRoutes,
  ...appRoutes,
  ...templateRoutes,
  ...templateSetupRoutes,
  ...memberRoutes,
  ...roomRoutes,
  ...automationRoutes,
  ...gatewayRoutes,
  ...gatewayUiRoutes,
  ...thingRoutes,
  ...iotTokenRoutes,
  ...lockRoutes,
  ...otaRoutes,
};

/** What people can do before they are signed in. Everything else needs a token. */
const OPEN = new Set([
  'POST user-management/user-login-service',
  'GET user-management/user-login-service',
  'POST user-management/user-register-service',
  'GET user-management/check-telephone-service',
  'GET user-management/verify-message-service',
  'POST user-management/verify-message-with-token-service',
  'GET user-management/user-wechat-login-service',
  'POST user-management/user-wechat-login-service',
  'POST user-auth-management/refresh-token-service',
  'POST user-auth-management/verification-code-service',
  'POST app-management/upgrade-service',
]);

const REMEMBERED = 200;

/** The brand's cloud: its REST interface over the accounts and homes that it keeps. */
export class Cloud {
  readonly accounts = new Accounts();
  readonly sms = new SmsCodes();
  readonly faults = new Faults();
  readonly households: Households;
  /** The last requests of each phone number. */
  readonly received = new Map<string, { operation: string; params: object }[]>();

  constructor(
    world: World,
    readonly broker: Broker,
  ) {
    this.households = new Households(world);
  }

  async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      send(response, 200, await inEnvelope(() => this.reply(request, response)));
    } catch (error) {
      // Refusals have already become envelopes in `inEnvelope`, so what arrives here is an
      // `HttpError` or an unexpected error, which is passed on to the caller.
      if (!(error instanceof HttpError)) throw error;
      send(response, error.status, { message: error.message });
    }
  }

  /** The answer to somebody who is signed in, for tests that need no network. An `HttpError` is none. */
  ask(session: Session, name: string, params: Record<string, unknown>): Promise<unknown> {
    // There is no connection here, so the origin is empty and a fault that cuts the line has
    // nothing to destroy; its `HttpError` still comes through.
    return inEnvelope(() => this.run(name, params, session, '', () => undefined));
  }

  private async reply(request: IncomingMessage, response: ServerResponse): Promise<unknown> {
    if (request.headers['x-api-key'] !== build.xApiKey) throw new HttpError(403, 'Forbidden');
    const url = new URL(request.url ?? '', `http://${request.headers.host}`);
    // For example, GET on /SH-App/user-management/language-service becomes "GET
    // user-management/language-service", the form of the keys in `ROUTES`.
    const name = `${request.method} ${url.pathname.replace('/SH-App/', '')}`;
    if (!ROUTES[name]) throw new HttpError(404, 'Not Found');

    // A field in the body wins over one of the same name in the query. Numbers and booleans keep
    // their type only in the body.
    const params = { ...Object.fromEntries(url.searchParams), ...(await bodyOf(request)) };
    const token = request.headers.authorization?.split(' ')[1] ?? '';
    // A token sent with an open operation is ignored. The `Call` then has no session, and a route
    // that asks for one gets a 401.
    const session = OPEN.has(name) ? undefined : this.accounts.session(token);
    // The header is set before the operation runs, so that replies to failed operations carry the
    // account's time too.
    this.tellTime(session?.account.telephone ?? this.telephoneIn(params), response);
    return this.run(name, params, session, url.origin, () => request.socket.destroy());
  }

  private async run(
    name: string,
    params: Record<string, unknown>,
    session: Session | undefined,
    origin: string,
    cut: () => void,
  ): Promise<unknown> {
    const telephone = session?.account.telephone ?? this.telephoneIn(params);
    // Noted before anything can refuse or fail, so `received` also holds the requests that were
    // turned down.
    this.note(telephone, name, params);
    await refuseByNumber(name, telephone);
    // A fault may run the operation twice, first with fields of another phone. Those are laid over
    // a copy of the parameters, so the second run sees the original ones.
    const run = (fields?: object) =>
      ROUTES[name](new Call(this, { ...params, ...fields }, session, origin));
    return this.faults.strike(telephone, name, run, cut);
  }

  /** Whom a request is about before anybody is signed in. */
  private telephoneIn(params: Record<string, unknown>): string {
    // A login by name carries no number, so the account is looked up by that name to get its
    // number. If that fails too, the request counts under the empty text.
    const given = params['telephone'] ?? params['phoneNumber'] ?? params['phone'];
    return String(given ?? this.accounts.byLogin(String(params['userName']))?.telephone ?? '');
  }

  private tellTime(telephone: string, response: ServerResponse): void {
    // Node adds a Date header by itself, so leaving ours out would not be enough; `sendDate` has
    // to be switched off.
    if (this.faults.clocks.get(telephone)?.untold) response.sendDate = false;
    else response.setHeader('Date', new Date(this.faults.timeFor(telephone)).toUTCString());
  }

  private note(telephone: string, operation: string, params: Record<string, unknown>): void {
    const requests = this.received.get(telephone) ?? [];
    // The newest come last. With 200 kept, request 201 pushes out the first.
    this.received.set(telephone, [...requests, { operation, params }].slice(-REMEMBERED));
  }
}

async function inEnvelope(work: () => Promise<unknown>): Promise<unknown> {
  try {
    const reply = await work();
    // An operation that gives back nothing gets `body: null`, because JSON would drop an undefined
    // field altogether.
    return reply instanceof Bare ? reply.value : { code: 200, message: 'OK', body: reply ?? null };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return { code: error.code, message: error.message, body: error.body };
  }
}

function send(response: ServerResponse, status: number, body: unknown): void {
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body));
}

async function bodyOf(request: IncomingMessage): Promise<Record<string, unknown>> {
  if (!request.headers['content-type']?.includes('json')) return {};
  // Broken JSON becomes null, so it ends in the same 400 as a body that is only a number, a text
  // or null.
  const body = await json(request).catch(() => null);
  if (typeof body !== 'object' || !body) throw new Refusal(400);
  return body as Record<string, unknown>;
}
