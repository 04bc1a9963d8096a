/*
 * Runs the infrared service against a simulated home and cloud, from learning keys and storing
 * remotes to the timers, scenes and favourites that use them. A hub's remotes are a list inside
 * its icon text in the room, so most cases compare what the simulated cloud holds with what the
 * app shows. Before each case the home, the service, the visit and the recorded notice are made
 * anew, and the toasts are replaced by functions that only record. A case starts an operation,
 * moves the fake clock with pass, and awaits the answer afterwards, since awaiting first would
 * wait for a clock that stands still.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, type Observable, delay, mergeMap, of, tap, throwError, timeout, timer } from 'rxjs';
import { newDevice } from '../../../simulator/home/device-kinds';
import { TestHome } from '../../test-home';
import { Visit } from '../utils/visit';
import { HttpService } from './api/http.service';
import { CmdApiService } from './cmd/cmd-api.service';
import { CmdService } from './cmd/cmd.service';
import { type AlertButton, CustomToastService } from './custom-toast.service';
import { EventBusService } from './event/event-bus.service';
import { getIRDevices, withRemote } from './home/infrared';
import { InfraredService } from './infrared.service';
import { withKey, withoutKeys } from './infrared/learned-keys';
import { SentStates } from './infrared/sent-states';
import type { DeviceRecord } from './model/device';
import { NavigatorService } from './navigator/navigator.service';

let at: TestHome;
let infrared: InfraredService;
let visit: Visit;
let hubId: string;
/** The notice on the screen: "…" while it waits, empty without one. */
let notice: string;
/**
 * The confirm button of the last alert. Calling its handler plays the user who agrees.
 */
let agree: AlertButton | undefined;

/**
 * The async form lets promise callbacks run between the timers. Without that, chains of requests
 * would stop at their first await.
 */
const pass = (ms = 1000) => vi.advanceTimersByTimeAsync(ms);
/**
 * The app's own view, which can lag behind what stored reads.
 */
const remote = (type: string) => at.home.getDevicesOfType(type)[0];
/**
 * Reads the list from the simulator's room and not from the app, so it proves what was really
 * written. The hub has to be in a room.
 */
const stored = (type: string) => {
  const icon = at.sim.rooms.find(({ icons }) => icons[hubId])!.icons[hubId];
  return getIRDevices({ icon }).find((each) => each.type === type);
};
const keyNames = (of?: { command?: { name: string }[] }) => of?.command?.map(({ name }) => name);

beforeEach(() => {
  vi.useFakeTimers();
  at = new TestHome().open();
  infrared = TestBed.inject(InfraredService);
  [visit, hubId, notice, agree] = [new Visit(), at.idOf('Media remote'), '', undefined];
  const toast = TestBed.inject(CustomToastService);
  // A waiting toast has no text of its own to check, so it is recorded as "…", and any other by
  // its message.
  toast.showToast = ({ type, message = '' }) => void (notice = type === 'wait' ? '…' : message);
  toast.hideToast = () => void (notice = '');
  toast.showAlertDialog = (...[, , yes]) => void (agree = yes);
});
afterEach(() => vi.useRealTimers());

describe('the list of a hub', () => {
  // Teaches the customize remote one key and lets 15 seconds pass. The result tells whether the
  // change was stored.
  const learn = async (name: string) => {
    const change = withKey(name, name);
    const learning = infrared.remotes.updateIRCommand(visit, remote('customize'), change);
    await pass(15_000);
    return learning;
  };

  it('loses nothing to a second change that comes before the first is stored', async () => {
    const write = at.cloud['setDeviceIconInRoom'];
    // Each write takes 300 ms, so the second change is asked for while the first is still under
    // way.
    at.cloud['setDeviceIconInRoom'] = (...args) => timer(300).pipe(mergeMap(() => write(...args)));
    void infrared.remotes.updateIRCommand(visit, remote('customize'), withKey('Zoom', 'Zoom'));
    void infrared.remotes.updateIRCommand(visit, remote('customize'), withoutKeys(['1']));
    await pass(5_000);
    // The list starts as Power and Lens. The first change adds Zoom, the second takes out key 1,
    // which is Power, and Lens and Zoom are left. A second change built on the old list would have
    // lost Zoom.
    expect([keyNames(stored('customize')), notice]).toEqual([['Lens', 'Zoom'], '']);
  });

  it('shows what was stored although the rooms can’t be read again, and writes nothing unread', async () => {
    const write = at.cloud['setDeviceIconInRoom'];
    // From the first write on, the rooms can't be read. The change that was written counts as done
    // and is shown, while the next one, Focus, has no fresh list to build on and must fail.
    at.cloud['setDeviceIconInRoom'] = (...args) => {
      at.cloud['getRooms'] = () => of(null);
      return write(...args);
    };
    expect([await learn('Zoom'), notice]).toEqual([true, '']);
    expect([await learn('Focus'), notice]).toEqual([false, 'Network request failure']);
    expect(keyNames(remote('customize'))).toEqual(['Power', 'Lens', 'Zoom']);
  });

  it('is not held up by a change that a change of home has overtaken', async () => {
    // The change has begun by the time learn first waits, so the switch of home falls into the
    // middle of it. Its promise must still settle, or later changes would wait behind it.
    const lost = learn('Zoom');
    at.home.setHomeInfo({ homeId: 'other' });
    expect(await lost).toBe(false);
  });

  it('does not bring back a remote that another phone has deleted', async () => {
    // Empties the list in the cloud only. The app still shows the remote, so the change has to be
    // checked against the list as it is read then.
    at.sim.renameDevice(hubId, undefined, '{"rooms":[{"irDevices":[]}]}');
    expect([await learn('Zoom'), notice]).toEqual([false, 'Fail to edit']);
  });

  it('is not called changed when the request was lost', async () => {
    // A null reply stands for a request that got no answer.
    at.cloud['setDeviceIconInRoom'] = () => of(null);
    expect([await learn('Zoom'), notice]).toEqual([false, 'Fail to edit']);
  });

  it.each([
    ['once', 1, undefined, ['theirs', 'mine']],
    ['each time', 9, 2009, ['theirs']],
  ])(
    'takes a new remote again when another phone has read it before, and writes after: %s',
    async (_, times, fault, added) => {
      // Their list is made from the state before ours is added, so writing it wipes out ours.
      const fan = remote('fan');
      const write = at.cloud['setDeviceIconInRoom'];
      const theirs = withRemote(at.home.getDeviceById(hubId)!, { ...fan, rid: 'theirs', id: '' });
      at.cloud['setDeviceIconInRoom'] = (...args) => {
        // Runs right after our write and before the app can read the rooms again. With times at 1
        // only the first write is undone and the second one lasts. With 9 each attempt is undone,
        // and store answers 2009.
        const overwrite = () => times-- > 0 && at.sim.renameDevice(hubId, undefined, theirs);
        return write(...args).pipe(tap(overwrite));
      };
      const storing = infrared.store({ ...fan, rid: 'mine', id: `mine-${fan.roomId}` });
      await pass(5_000);
      expect(await storing).toBe(fault);
      const fans = at.home.getDevicesOfType('fan').map(({ rid }) => rid);
      expect(fans).toEqual([fan.rid, ...added]);
    },
  );
});

describe('new codes for a remote', () => {
  it('keep its name, and open its panel anew', async () => {
    const reopen = vi.spyOn(TestBed.inject(NavigatorService), 'freshCurrtentPage');
    const { id, roomId } = remote('tv');
    const read = at.cloud['getRooms'];
    // The slow reading leaves a gap in which the cloud has the new remote and the app still shows
    // the old one.
    at.cloud['getRooms'] = () => read().pipe(delay(1000));
    // The favourites never arrive. The panel must open anew all the same, as replace doesn't wait
    // for them to be renumbered.
    at.cloud['getRawDataService'] = () => NEVER;
    infrared.addIRDevices(visit, { type: 'tv', rid: '9', irDeviceId: hubId }, id);
    await vi.waitUntil(() => stored('tv')?.rid === '9', 5_000);
    // The panel shows the old one until it is opened anew.
    expect(remote('tv').id).toBe(id);
    await pass();
    // The new remote was given no name. It takes the name and icon of the one it replaces.
    expect(stored('tv')).toMatchObject({ rid: '9', name: 'Television', icon: 'tv' });
    expect(reopen).toHaveBeenCalledWith('', { isTestRC: false, deviceId: `9-${roomId}` });
  });

  it('overwrite another remote only after a warning', async () => {
    // The TV is to get the codes that the fan has, which makes the fan its twin in the same hub.
    const rid = remote('fan').rid!;
    infrared.addIRDevices(visit, { type: 'tv', rid, irDeviceId: hubId }, remote('tv').id);
    await pass();
    expect(stored('fan')).toBeDefined();
    // Nothing is stored until the user confirms. Then the fan's entry gives way and the TV carries
    // its rid.
    agree!.handler!();
    await pass(5_000);
    expect([stored('fan'), stored('tv')?.rid]).toEqual([undefined, rid]);
  });
});

it('a hub that has left the room takes its remotes’ ids along before the next one there gets the same', async () => {
  const { id, rid, ...fan } = remote('fan');
  const favourites = (deviceId: string) => ({
    info: { [at.sim.homeId]: { commonDevice: [{ deviceId, switchIndex: 0 }] } },
  });
  at.cloud['getRawDataService'] = () => at.reply(() => favourites(id));
  const save = (at.cloud['setRawDataService'] = vi.fn(() => at.reply(() => undefined)));
  const old = at.sim.rooms.find(({ deviceIds }) => deviceIds.includes(hubId))!;
  const [other] = at.sim.rooms.filter((room) => room !== old);
  // The hub moves with its list unchanged, so its fan still has the id made from the old room.
  at.sim.placeDevice(other, hubId, 'Moved', old.icons[hubId]);
  at.sim.addDevice(at.sim.mainGateway!, newDevice('next', 'IRControl'));
  at.sim.placeDevice(old, 'next', 'Next', 'IRControl');
  at.updates.getThingShadowByHttp();
  at.home.updateRoomsFromCloud(at.sim.homeId);

  // Has the very id that the moved hub's fan still holds. That makes store call followHub for the
  // other hub before it writes this one.
  const twin = { ...fan, id, rid, irDeviceId: 'next' };
  const fault = infrared.store(twin);
  await pass(5_000);
  expect(await fault).toBeUndefined();
  const fans = at.home.getDevicesOfType('fan').map((each) => [each.id, each.irDeviceId]);
  expect(fans).toEqual(
    expect.arrayContaining([
      [`${rid}-${other.roomId}`, hubId],
      [id, 'next'],
    ]),
  );
  // All of the hub's remotes at once.
  expect(save.mock.calls).toEqual([[favourites(`${rid}-${other.roomId}`)]]);
});

it('a hub that moves gives none of its remotes an id that another one has, and loses none', async () => {
  const { id, rid, roomId: before = '', ...fan } = remote('fan');
  const old = at.sim.rooms.find(({ deviceIds }) => deviceIds.includes(hubId))!;
  const [other, third] = at.sim.rooms.filter((room) => room !== old);
  // Its remotes couldn't follow it.
  at.sim.placeDevice(other, hubId, 'Moved', old.icons[hubId]);
  // Two remotes with the same codes, told apart by room and, for the check below, by a name equal
  // to that room.
  const fans = [other, third].map(({ roomId }) => ({ ...fan, rid, roomId, name: roomId }));
  const list = JSON.stringify({ rooms: [{ irDevices: fans }] });
  at.sim.addDevice(at.sim.mainGateway!, newDevice('next', 'IRControl'));
  at.sim.placeDevice(old, 'next', 'Next', list);
  at.updates.getThingShadowByHttp();
  at.home.updateRoomsFromCloud(at.sim.homeId);
  const states = TestBed.inject(SentStates);
  const sent = {
    isOn: true,
    state: { mode: 'r', fan: 's0', degrees: 26, u: '', l: '', sleep: '' },
  };
  // Kept under the old id of the second remote, to see whether it goes along to the new one.
  states.keep(`${rid}-${third.roomId}`, sent);

  const following = infrared.followHub('next');
  await pass(5_000);
  expect(await following).toBeUndefined();
  const now = at.home.getDevicesOfType('fan');
  // The plain id for this room is still held by the hub that moved out, so the two get the endings
  // -2 and -3 in the order of the list.
  const ids = [`${before}-2`, `${before}-3`].map((place) => `${rid}-${place}`);
  expect(now.map((each) => each.id).sort()).toEqual([id, ...ids]);
  expect(now.map(({ name }) => name)).toEqual(expect.arrayContaining(fans.map(({ name }) => name)));
  // The next remote there begins anew.
  expect([`${rid}-${third.roomId}`, ids[1]].map((each) => states.of(each))).toEqual([
    undefined,
    sent,
  ]);
});

describe('what sends for a remote', () => {
  // A reply of the code library with a single cooling key. Its src comes back in what is sent: set
  // 1 gives 01COOL, set 2 gives 02COOL.
  const codeSet = (zip: string) => ({
    rid: zip,
    zip,
    rc_command: { off: { src: 'OFF' }, on: { src: 'ON' }, r_s0_26_u0_l0_p0: { src: 'COOL' } },
  });
  // Leads to the key r_s0_26_u0_l0_p0: mode r, fan s0, and 26.00 degrees as 26.
  const state = { status: 1, workMode: 'r', fanMode: 's0', targetTemperature: '26.00' };
  const actionOf = ({ action }: { action?: string }) => JSON.parse(action!)[0];
  // Read from the simulated gateway, so a timer counts only once the gateway has it.
  const timers = () => Object.values(at.sim.things[at.sim.mainGateway!].automation ?? {});
  const own = () => timers().filter(({ action }) => action?.includes(hubId));
  // Queues one reply for each code set. They are used up in order, so the calls of getCodeList
  // must come in the same order as the zips.
  const codes = (...zips: string[]) => {
    for (const zip of zips) {
      vi.spyOn(TestBed.inject(HttpService), 'post').mockReturnValueOnce(of([codeSet(zip)]));
    }
  };
  let cooling: DeviceRecord;

  beforeEach(async () => {
    at.connect();
    // Lets the app's edits of a scene reach the simulator, where the cases read the action back.
    at.cloud['editScene'] = (...args: unknown[]) =>
      at.reply(() => at.sim.editScene(args[3] as string, { action: args[5] }));
    cooling = remote('a_c');
    codes('1', '2');
    await infrared.getCodeList(cooling.id, cooling.rid);
    const { rid, type, irDeviceId, gateway } = cooling;
    // Of before the hub was moved.
    const id = `${rid}-1`;
    const sent = { code: '01COOL' };
    // The scene names its remote by rid and hub, without an id, while the timer below carries an
    // id from an earlier room. Both have to be recognised as users of this remote.
    at.sim.addScene({
      sceneName: 'Film',
      action: [
        { type: 'IRControl', id: hubId, payload: { ...sent, device: { payload: state } } },
      ].map((action) => ({ ...action, device: { type, rid, irDeviceId, gateway } })),
    });
    const action = { type: 'device', id: hubId, payload: sent, delay: 0 };
    const device = { id, rid, irDeviceId, type: 'IRControl', payload: state };
    const trigger = [{ type: 'timer', deviceTimer: 1, payload: { time: '08:00' } }];
    const api = TestBed.inject(CmdApiService);
    api.addAutomation('Device Timer 7', trigger, [{ ...action, device }], {}, 'or', '');
    await pass();
  });

  it('follows to its new codes, with its place among the favourites', async () => {
    const favourites = (deviceId: string) => ({
      info: { [at.sim.homeId]: { commonDevice: [{ deviceId, switchIndex: 0 }] } },
    });
    at.cloud['getRawDataService'] = () => at.reply(() => favourites(cooling.id));
    const save = (at.cloud['setRawDataService'] = vi.fn(() => at.reply(() => undefined)));
    // Fetches the second queued code set, so that the codes for the new rid are known before the
    // remote is changed.
    await infrared.getCodeList(cooling.id, '2');
    infrared.addIRDevices(visit, { type: 'a_c', rid: '2', irDeviceId: hubId }, cooling.id);
    await pass(10_000);
    const { id } = remote('a_c');
    expect(id).toMatch(/^2-/);
    // The state of the air conditioner stays the same and only the code for it is looked up anew,
    // so 01COOL turns into 02COOL.
    expect(own().map(actionOf)).toMatchObject([{ payload: { code: '02COOL' }, device: { id } }]);
    expect(actionOf(at.sim.scenes.at(-1)!)).toMatchObject({
      payload: { code: '02COOL', device: { payload: state } },
      device: { rid: '2' },
    });
    expect(save).toHaveBeenCalledWith(favourites(id));
  });

  it('keeps the remote as it is when its timers can’t follow', async () => {
    await infrared.getCodeList(cooling.id, '2');
    // No command gets out any more, so the timers can't be changed.
    TestBed.inject(CmdService).send = () => false;
    infrared.addIRDevices(visit, { type: 'a_c', rid: '2', irDeviceId: hubId }, cooling.id);
    await pass(30_000);
    expect([stored('a_c')?.rid, notice]).toEqual([cooling.rid, expect.stringContaining('gateway')]);
    // Deleting ends the timers first. As that fails with 2014, the list is not touched and the
    // remote stays.
    const fault = infrared.deleteRemote(cooling);
    await pass(30_000);
    expect([await fault, !!stored('a_c')]).toEqual([2014, true]);
  });

  it('keeps its timers when its new codes can’t be stored', async () => {
    await infrared.getCodeList(cooling.id, '2');
    at.cloud['setDeviceIconInRoom'] = () => of({ code: 400, body: undefined });
    // Taken before the attempt. The timers must match this again after the cloud has refused the
    // new list, or they would send codes of a remote that was never stored.
    const before = own().map(actionOf);
    infrared.addIRDevices(visit, { type: 'a_c', rid: '2', irDeviceId: hubId }, cooling.id);
    await pass(15_000);
    expect([stored('a_c')?.rid, notice]).toEqual([cooling.rid, expect.stringMatching(/./)]);
    expect(own().map(actionOf)).toEqual(before);
  });

  it('gets a key that was learned anew', async () => {
    infrared.keys.repairKey(visit, cooling, 'r_s0_26_u0_l0_p0');
    await pass(10_000);
    // The learned key is stored as a command with its own id. Timers and scenes then send this id
    // as selfcode in place of a library code, and the scene keeps the state beside it.
    const [{ id: selfcode }] = stored('a_c')!.command!;
    const users = [...own(), at.sim.scenes.at(-1)!].map((user) => actionOf(user).payload);
    expect(users).toEqual([{ selfcode }, { selfcode, device: { payload: state } }]);
  });

  it('ends with it, where only its own pages show it', async () => {
    const gone = infrared.deleteRemote(cooling);
    await pass(10_000);
    expect([await gone, own(), stored('a_c')]).toEqual([undefined, [], undefined]);
  });

  it.each([
    ['goes, too, where another phone has just moved its hub', {}, undefined],
    ['takes no other one with the same codes along', { name: 'Gone' }, 'Cinema cooling'],
  ])('%s', async (_, called, left) => {
    // No remote in the list has this id, so deleteRemote looks for the same rid and name.
    // Unchanged, the name fits and the remote goes. With the name Gone nothing fits, and the
    // remote with the same codes stays.
    const gone = infrared.deleteRemote({ ...cooling, ...called, id: `${cooling.rid}-1` });
    await pass(10_000);
    expect([await gone, stored('a_c')?.name]).toEqual([undefined, left]);
  });
});

describe('repairing a key', () => {
  // Plays a hub that reports a learned code. Without an id the message doesn't say which hub it is
  // from.
  const hear = (payload: object, id?: string) =>
    TestBed.inject(EventBusService).publish('device/cfg/result', { data: { id, payload } });
  const repair = () => infrared.keys.repairKey(visit, remote('tv'), 'power');

  // Commands seem to be sent but reach no one, so the only answers are those that hear publishes.
  beforeEach(() => void (TestBed.inject(CmdService).send = () => true));

  it('keeps one entry for it, with this hub’s newest code', async () => {
    // The first round names the hub, the second leaves it out, and both must be taken. Code 99 of
    // another hub is ignored, and 6 replaces 5 instead of joining it.
    for (const [Id, named] of [['5', hubId], ['6']]) {
      repair();
      hear({ Id: '99' }, 'another hub');
      hear({ Id }, named);
      await pass();
    }
    expect(stored('tv')?.command).toEqual([{ id: '6', name: 'power', replace_key: 'power' }]);
    // Outlasts the learning time, so a timeout left running after success would show up here.
    await pass(60_000);
    expect(notice).toBe('');
  });

  it('gives up after a minute, and still takes a late code', async () => {
    repair();
    // One second before the limit the notice still waits. The next pass reaches 60 seconds.
    await pass(59_000);
    expect(notice).toBe('…');
    await pass();
    expect(notice).toBe('Learning timeout');
    hear({ Id: '5' });
    await pass();
    expect(keyNames(stored('tv'))).toEqual(['power']);
  });

  it('ends with its page', async () => {
    repair();
    // After the page has closed, a code that arrives is not stored, and no timeout is announced.
    visit.unsubscribe();
    hear({ Id: '5' });
    await pass(60_000);
    expect([stored('tv')?.command, notice]).toEqual([[], '']);
  });
});

describe('the code library', () => {
  const answer = (reply: Observable<unknown>) =>
    vi.spyOn(TestBed.inject(HttpService), 'post').mockReturnValue(reply);

  it('is asked with a signed form, whose kept reply is not named by the app’s id', async () => {
    // The 400 ms are dropped: the header carries whole seconds, 1700000000.
    vi.setSystemTime(1_700_000_000_400);
    const post = answer(of({ rs: [] }));
    infrared.library.useHub(hubId);
    await infrared.library.getSecControllerList(visit, '12', 'g3', '2');
    const [, , , options, , isKept, key] = post.mock.calls[0];
    // Of the digest of "12MAPLE0001g3none21700000000".
    expect(options?.headers?.['client']).toBe('1700000000_7298a');
    // The key of the reply lists its fields by name, which shows that the app's id is not among
    // them.
    expect([isKept, Object.keys(key!)]).toEqual([false, ['bid', 'c', 'f', 'gid', 'm', 't']]);
  });

  it.each([
    [1, 'KEY'],
    [10011, 'KEY'],
    [10012, undefined],
  ])(
    'is asked for a hub’s activation code after the registration’s %i: %s',
    async (ret_code, key) => {
      // The registration takes the reply that is queued once, and the activation gets the lasting
      // one. After 1 or 10011 the code is asked for, after 10012 there is none.
      answer(of({ ret_code: 1, ret_msg: 'KEY' })).mockReturnValueOnce(of({ ret_code }));
      expect(await infrared.library.getActivatedCode(visit)).toBe(key);
    },
  );

  it('offers four of its types, in the app’s order', async () => {
    const names = { 1: 'STB', 2: 'TV', 6: 'Fan', 7: 'A/C', 10: 'Internet Box', 15: 'Air Purifier' };
    // The null entry must not break the list. Of the six named types, STB and Air Purifier are
    // left out.
    answer(of({ rs: [null, ...Object.entries(names).map(([t, name]) => ({ t, name }))] }));
    const types = await infrared.library.getInfraredDeviceTypeList(visit);
    expect(types.map(({ type }) => type)).toEqual(['a_c', 'tv', 'internet_box', 'fan']);
  });

  // The error body may come as JSON text, as an object, or as text that is no JSON. Code 10006 has
  // its own message, while code 4 and the unreadable body share the general one. Status 0 counts
  // as a network failure.
  it.each([
    [throwError(() => ({ error: '{"code":10006}' })), 'Invalid signature'],
    [throwError(() => ({ error: { code: 4 } })), 'Invalid Code'],
    [throwError(() => ({ error: 'Bad Gateway', status: 502 })), 'Invalid Code'],
    [throwError(() => ({ status: 0 })), 'Network request failure'],
    [NEVER.pipe(timeout(500)), 'Operation timeout'],
  ])('leaves its failure on the screen: %#', async (reply, told) => {
    answer(reply);
    const asked = infrared.library.getControllerList(visit, '12', '2', 'm1');
    await pass();
    expect([await asked, notice]).toEqual([undefined, told]);
  });

  it('says nothing to a page that was left', async () => {
    // The reply comes 500 ms later, when the page is already closed. Even a good answer is then
    // dropped, and the result is undefined.
    answer(of({ rs: [{ bid: 1, name: 'Polar' }] }).pipe(delay(500)));
    const asked = infrared.library.getDeviceAllBrands(visit, '2');
    visit.unsubscribe();
    await pass();
    expect([await asked, notice]).toEqual([undefined, '']);
  });
});
