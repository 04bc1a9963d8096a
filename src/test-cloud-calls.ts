/*
 * Runs the app's own API areas against the simulated cloud within one process. The constructor
 * builds a world, a cloud, an account and its home, opens a session, and turns the HTTP verbs into
 * direct questions to that cloud. The areas' calls then take the place of the parent's canned
 * answers of the same name, so a service under test reaches the simulated households. Faults are
 * kept by telephone number, so the instance remembers it beside the cloud.
 */
import { type Observable, from, timeout } from 'rxjs';
import type { Broker } from '../simulator/broker/broker';
import { Cloud } from '../simulator/cloud/cloud';
import type { Fault } from '../simulator/cloud/faults';
import { World } from '../simulator/home/world';
import { app } from './app/service/api/areas/app';
import { automation } from './app/service/api/areas/automation';
import { Cloud as Calls } from './app/service/api/areas/cloud';
import { lock } from './app/service/api/areas/lock';
import { member } from './app/service/api/areas/member';
import { room } from './app/service/api/areas/room';
import { thing } from './app/service/api/areas/thing';
import { user } from './app/service/api/areas/user';
import type { HttpService } from './app/service/api/http.service';
import type { LogService } from './app/service/log.service';
import { TestHome } from './test-home';

const LIMIT_MS = 20_000;

/** The demo home with the simulated cloud itself before it, faults included, and no network between. */
export class TestHousehold extends TestHome {
  private readonly peer: Cloud;
  private readonly telephone: string;

  constructor() {
    const world = new World();
    const peer = new Cloud(world, {} as Broker);
    const account = peer.accounts.add({ telephone: '13700000001', password: 'corvant1' });
    super(peer.households.create(account, 'demo', { name: 'Maple Street' }).home);
    // The parent's constructor needs the home first, and `this` may not be touched before it has
    // run; until then both are locals.
    [this.peer, this.telephone] = [peer, account.telephone];

    const session = peer.accounts.session(peer.accounts.open(account, 'phone').accessToken);
    // The question goes out when the call is made, not on subscription. Its parameters are cloned,
    // so that changes on one side don't reach the other's objects.
    const call =
      (verb: string) =>
      (path: string, params: object = {}): Observable<unknown> =>
        from(peer.ask(session, `${verb} ${path}`, structuredClone({ ...params }))).pipe(
          timeout(LIMIT_MS),
        );
    const http = {
      get: call('GET'),
      getFresh: call('GET'),
      post: call('POST'),
      put: call('PUT'),
      patch: call('PATCH'),
      delete: call('DELETE'),
    };
    const log = { log: () => undefined, warn: () => undefined, error: () => undefined };
    const calls = new Calls(http as unknown as HttpService, log as unknown as LogService);
    const areas = [app, automation, lock, member, room, thing, user];
    Object.assign(this.cloud, ...areas.map((area) => area(calls)));
  }

  /** The next call of this kind goes wrong. */
  fail(fault: Partial<Fault>): void {
    // Fields that a test gives win over these defaults: `{ times: 3 }` replaces the single time.
    this.peer.faults.add(this.telephone, { operation: '', times: 1, ...fault });
  }

  mend(): void {
    this.peer.faults.clear(this.telephone);
  }

  homes(): string[] {
    const account = this.peer.accounts.byTelephone(this.telephone)!;
    return this.peer.households.of(account).map(({ home }) => home.name);
  }
}
