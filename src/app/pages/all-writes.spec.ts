/*
 * Runs the app's writes against a simulated household whose cloud can be told to fail, and checks
 * that the result, the error toasts and the stored records agree. Each sort of record is wrapped
 * in the same small interface, so the same tests for adding and deleting run over them all. The
 * clock is fake: a write is started, time is moved on, and only then is its result looked at. The
 * tests at the end cover rules of single kinds, such as duress keys, contacts and homes.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of } from 'rxjs';
import { TestHousehold } from '../../test-cloud-calls';
import { HttpApiService } from '../service/api/http-api.service';
import { CustomToastService } from '../service/custom-toast.service';
import { GlobalUpdateService } from '../service/global-update.service';
import { CloudHomes, type NewHome } from '../service/home/cloud-homes';
import { CloudRemoval } from '../service/home/cloud-removal';
import { CloudRooms } from '../service/home/cloud-rooms';
import { IntelligentService } from '../service/intelligent.service';
import type { EditingScene } from '../service/model/scene';
import { KNOWN_BY, type Records } from '../service/writes/records';
import { GuardRecords } from '../service/security/guard-records';
import { Writes } from '../service/writes/writes';
import { isEqual } from '../utils/is-equal';
import { Visit } from '../utils/visit';
import { contactsOf, duressKeysOf } from './manage/contact-alarm/contact-records';
import { SceneStore } from './scene/detail/scene-store';

/** One kind of write to the cloud, as its page makes it. */
interface Kind {
  add(): Promise<unknown>;
  /**
   * Missing for a home, which is therefore left out of the tests for deleting.
   */
  delete?(): Promise<unknown>;
  /** The names that the cloud keeps. */
  names(): string[] | Promise<string[]>;
}

describe('every write to the cloud', () => {
  let at: TestHousehold;
  // The codes of the errors shown to the user, in order; empty means that no error was shown.
  let told: unknown[];
  let kinds: Record<string, Kind>;

  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHousehold();
    at.open();
    told = [];
    const toast = TestBed.inject(CustomToastService);
    vi.spyOn(toast, 'showErrorToast').mockImplementation((code) => told.push(code));
    // The `map` loses the types, so the cast has to name the services in the same order as the
    // list.
    const [api, writes, store] = [HttpApiService, Writes, SceneStore].map((each) =>
      TestBed.inject<unknown>(each),
    ) as [HttpApiService, Writes, SceneStore];
    const scenes = TestBed.inject(IntelligentService);
    const visit = new Visit();

    // Scenes and automations go through the page's store, not through `Writes`, and their names
    // are read straight from the simulated cloud.
    const scene = (kind: 'scene' | 'automation', conditions: EditingScene['conditions']): Kind => {
      const form = {
        id: '',
        name: 'Ours',
        icon: '',
        conditions,
        actions: [{ type: 'notification' }],
      };
      // Looked up only when deleting, since the id doesn't exist before the scene was added.
      const own = () => at.sim.scenes.find(({ sceneName }) => sceneName === 'Ours')!.id;
      return {
        add: () => store.save(visit, {}, store.getSceneSaveData(form)),
        delete: () => store.delete(visit, kind, own()),
        names: () => at.sim.scenes.map(({ sceneName }) => sceneName),
      };
    };
    // Wraps records that are written through `Writes`. Without `names` it answers 'Ours' once for
    // each matching record, which also serves the arming timer, whose form has no name.
    const listed = <Form extends { id: string }>(
      records: Records<Form>,
      form: Omit<Form, 'id'> & { id?: string },
      names?: Kind['names'],
    ): Kind => {
      // Renews first, so that it finds what the cloud holds and not what the app remembers.
      const ours = async () => {
        await records.renew();
        // Compares just the fields by which this kind is known; the form has no id that the cloud
        // would give it, so whole records would not match.
        const known = (each: object) => KNOWN_BY[records.kind].map((it) => Reflect.get(each, it));
        return records.list().filter((each) => isEqual(known(each), known(form)));
      };
      // The empty id is overridden by a form that brings its own, as the duress key does with the
      // id of the lock's key.
      return {
        add: () => writes.add(visit, records, { id: '', ...form } as Form),
        delete: async () => writes.delete(visit, records, (await ours())[0].id),
        names: names ?? (async () => (await ours()).map(() => 'Ours')),
      };
    };
    const contacts = contactsOf(api, at.sim.homeId, '');
    const { ranges, timers } = TestBed.inject(GuardRecords);
    const lock = at.idOf('Front door');
    kinds = {
      scene: scene('scene', [{ type: 'manual' }]),
      automation: scene('automation', [{ type: 'timer', payload: { time: 'sunset', oneTime: 1 } }]),
      room: listed(TestBed.inject(CloudRooms), { name: '2-Ours' }, () =>
        at.sim.rooms.map(({ roomName }) => roomName),
      ),
      home: {
        ...listed(TestBed.inject(CloudHomes), { name: 'Ours', address: '' }, () => at.homes()),
        delete: undefined,
      },
      range: listed(ranges, { name: 'Ours', deviceList: [at.idOf('Door contact')] }),
      'arming timer': listed(timers, {
        enable: true,
        days: [1, 1, 1, 1, 1, 0, 0],
        rangeID: 999,
        securityTime: '22:10',
        withdrawTime: '06:50',
      }),
      contact: listed(contacts, { name: 'Ours', phone: '13800138009', address: 'Here' }),
      'duress key': listed(duressKeysOf(api, lock), {
        id: at.sim.lockKeys[lock][0].id,
        name: 'Ours',
        phone: '13800138009',
        address: 'Here',
      }),
    };
    scenes.getSceneListFromCloud(at.sim.homeId);
  });

  // Starts counting after the work has begun, moves the clock on by 30 seconds and gives the
  // result. Work that isn't done by then gives undefined, so the tests see it as no success.
  async function end<T>(work: Promise<T>): Promise<T | undefined> {
    let result: T | undefined;
    void work.then((value) => (result = value));
    await vi.advanceTimersByTimeAsync(30_000);
    return result;
  }
  // Looks for a part of the name, because the room is added as '2-Ours'.
  const ours = async ({ names }: Kind) =>
    (await names()).filter((name) => name.includes('Ours')).length;

  const LISTED = ['scene', 'automation', 'room', 'contact', 'range', 'arming timer', 'duress key'];
  const KINDS = [...LISTED, 'home'];
  // Eight kinds with two faults each make 16 cases.
  it.each(
    KINDS.flatMap(
      (kind) =>
        [
          [kind, { lost: true }],
          [kind, { late: 25_000 }],
        ] as const,
    ),
  )('adds one %s and says so with %j, however often the user taps', async (name, fault) => {
    const kind = kinds[name];
    at.fail({ operation: `POST`, ...fault });
    // Both adds start before either is awaited, so the second tap falls into the first write. Both
    // must report success, though only one record may be there afterwards.
    const [first, second] = [end(kind.add()), end(kind.add())];
    expect([!!(await first), !!(await second), told]).toEqual([true, true, []]);
    expect(await ours(kind)).toBe(1);
  });

  // The answer to the write is lost and the reads that should settle it fail too, so the user has
  // to be told of an error once. The second try must then leave exactly one record, not two.
  it.each(KINDS)('adds one %s when nothing could be read at first', async (name) => {
    const kind = kinds[name];
    at.fail({ operation: 'POST', lost: true });
    at.fail({ operation: 'GET', cut: true, times: 99 });
    await end(kind.add());
    // Where the app holds no list, it adds nothing before it has read which there are.
    expect(told).toEqual([['contact', 'duress key'].includes(name) ? 1109 : 'not_known']);
    at.mend();
    expect([!!(await end(kind.add())), await ours(kind)]).toEqual([true, 1]);
  });

  // Seven kinds with three faults each make 21 cases. The record is added before the fault is set,
  // so only the deleting is disturbed.
  it.each(
    LISTED.flatMap((kind) =>
      [{ lost: true }, { late: 25_000 }, { faster: {} }].map((fault) => [kind, fault] as const),
    ),
  )('deletes a %s and says so with %j', async (name, fault) => {
    const kind = kinds[name];
    await end(kind.add());
    at.fail({ operation: 'DELETE', ...fault });
    expect([await end(kind.delete!()), told, await ours(kind)]).toEqual([true, [], 0]);
  });

  // Both tries are for the same key but with different numbers. If the first one were taken for
  // the second, the key would call a number that the user has since corrected.
  it('has a duress key call the number of the second try only', async () => {
    const lock = at.idOf('Front door');
    const keys = duressKeysOf(TestBed.inject(HttpApiService), lock);
    const [{ id }] = at.sim.lockKeys[lock];
    const add = (phone: string) => {
      const key = { id, name: 'Ours', phone, address: 'Here' };
      return end(TestBed.inject(Writes).add(new Visit(), keys, key));
    };
    at.fail({ operation: 'POST', lost: true });
    at.fail({ operation: 'GET', cut: true, times: 99 });
    await add('13800138009');
    at.mend();
    expect(await add('13800138010')).toMatchObject({ phone: '13800138010' });
    // Reads the list anew, so that the check is on the cloud's number and not on the one just
    // handed in.
    await keys.renew();
    expect(keys.list().map(({ phone }) => phone)).toEqual(['13800138010']);
  });

  it('takes no second contact of one name: the cloud would delete both at once', async () => {
    const api = TestBed.inject(HttpApiService);
    const contacts = contactsOf(api, at.sim.homeId, at.idOf('Emergency button'));
    const add = (phone: string) => {
      const contact = { id: '', name: 'Ours', phone, address: 'Here' };
      return end(TestBed.inject(Writes).add(new Visit(), contacts, contact));
    };
    // Also when it takes long to say which there are.
    at.fail({ operation: 'GET', delay: 5000, times: 99 });
    // The second add starts after the first has ended. It must be refused with one error, and the
    // first number must stay.
    expect([!!(await add('13800138009')), !!(await add('13800138010'))]).toEqual([true, false]);
    expect([told, contacts.list().map(({ phone }) => phone)]).toEqual([
      ['scene_name_repeat'],
      ['13800138009'],
    ]);
  });

  it('places a home under the name that another phone has just given it', async () => {
    const { homeId } = at.sim;
    // Goes to the API directly, past the app's own records, as a change from another phone would.
    await end(firstValueFrom(TestBed.inject(HttpApiService).renameHome(homeId, 'Villa', '')));
    const { places } = TestBed.inject(CloudHomes);
    // The change builds on the home it is given. That the result has 'Villa' in it shows that it
    // was given the new name; a stale one would undo the other phone's renaming.
    const place = () =>
      TestBed.inject(Writes).change(new Visit(), places, homeId, (home) => ({
        ...home,
        areaCode: '110101',
      }));
    at.fail({ operation: 'POST', lost: true });
    expect(await end(place())).toEqual({ id: homeId, name: 'Villa', areaCode: '110101' });
    expect([at.homes(), told]).toEqual([['Villa'], []]);
  });

  it('renames a home, with the names of its place as its address', async () => {
    const { homeId } = at.sim;
    const api = TestBed.inject(HttpApiService);
    // Gives the home a place first, as the address expected below is put together from the names
    // of that place.
    await end(firstValueFrom(api.editHomeAddress(homeId, 'Ours', '110101')));
    const homes = TestBed.inject(CloudHomes);
    const change = (home: NewHome) => ({ ...home, name: 'Villa' });
    await end(TestBed.inject(Writes).change(new Visit(), homes, homeId, change));
    const { homeName, homeAddress, homeProvince, homeCity, homeDistrict } = (await end(
      firstValueFrom(api.getHomeList()),
    ))!.body[0];
    expect([homeName, homeAddress]).toEqual(['Villa', homeProvince + homeCity + homeDistrict]);
    // Three empty names would also equal an empty address, so this makes sure that the comparison
    // above has compared something.
    expect(homeProvince).toBeTruthy();
  });

  it('takes a device for gone only in its own home', async () => {
    const { home } = at;
    const [{ id }] = home.getDevices();
    // Reading anew counts as done without changing anything; whether the device is there is
    // decided by the spies below.
    TestBed.inject(GlobalUpdateService).readThings = async () => true;
    const say = (code: unknown) => void told.push(code);
    const removal = TestBed.inject(CloudRemoval).remove(id, of(null), say);
    // Set only after the removal has begun: the user moves to another home meanwhile. The device
    // is missing there as well, but that proves nothing about its removal, so the result is false
    // and the error says that it isn't known.
    vi.spyOn(home, 'getHomeId').mockReturnValue('next');
    vi.spyOn(home, 'getDeviceById').mockReturnValue(undefined);
    expect([await end(removal), told]).toEqual([false, ['not_known']]);
  });
});
