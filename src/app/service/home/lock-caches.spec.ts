/*
 * Checks what the app keeps of a lock's users, keys and temporary passwords, and when it refuses a
 * reply. The cloud is replaced by a stub that returns whatever observable the test has put into
 * answer, while heard collects "done" or the failure code of each sync. A test sets answer first,
 * then syncs, then reads the getters of the home. The last test goes through the simulated phone's
 * Tuya plug-in instead, where replies come later.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, NEVER, of, throwError } from 'rxjs';
import { simulatedPhone } from '../../platform/simulated/phone';
import { CloudClock } from '../api/cloud-clock';
import { HttpApiService } from '../api/http-api.service';
import { HomeService } from '../home.service';

/**
 * The id is made of user and source, such as "Emma-1", unless the caller gives one.
 */
const key = (lockUserName: string, source: string, id = `${lockUserName}-${source}`) => ({
  id,
  lockUserName,
  source,
});
/**
 * Emma has three keys, with one password and one face among them. The key of "others" counts among
 * the lock's passwords but makes no user.
 */
const KEYS = [
  key('Emma', '1'),
  key('Liam', '8'),
  key('others', '2'),
  key('Emma', '3'),
  key('Emma', '34'),
  key('', '5'),
];

describe('what the app knows of a lock', () => {
  let home: HomeService;
  let answer: Observable<unknown>;
  let heard: unknown[];
  const done = () => heard.push('done');
  const fail = (code: string | number) => heard.push(code);

  beforeEach(() => {
    heard = [];
    answer = NEVER;
    // Reads answer when it is called, so a test can set another reply between two syncs.
    const ask = () => answer;
    const api = {
      getLockUserList: ask,
      getLockUnlockModeList: ask,
      getTemporaryPasswordList: ask,
    };
    TestBed.configureTestingModule({ providers: [{ provide: HttpApiService, useValue: api }] });
    vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    home = TestBed.inject(HomeService);
  });

  it('is nothing at first', () => {
    expect([home.getLockUsers('L'), home.getLockKeys('L'), home.getLockTempKeys('L')]).toEqual([
      [],
      {},
      [],
    ]);
    expect(home.getLockKeysByType('L', 'hand')).toEqual([]);
  });

  it('are its users with their keys, and all keys by their kind', () => {
    answer = of({ code: 200, body: JSON.stringify(KEYS) });
    home.syncLockUsersFromCloud('L', 'home', done, fail);
    home.syncLockKeysFromCloud('L', 'home', done, fail);

    expect(heard).toEqual(['done', 'done']);
    const [emma, liam, ...more] = home.getLockUsers('L');
    expect(more).toEqual([]);
    expect([emma.id, emma.children?.length, emma.passwords.length, emma.faceIds.length]).toEqual([
      'Emma-1',
      3,
      1,
      1,
    ]);
    expect(liam.fingers).toEqual([KEYS[1]]);
    expect(home.getLockKeysByType('L', 'password')).toEqual([KEYS[0], KEYS[2]]);
    // The cast lets in a word that is no kind, as a page's address may; it finds an empty list
    // instead of failing.
    expect(home.getLockKeysByType('L', 'iris' as 'hand')).toEqual([]);
    expect(home.getLockKeysByType('L', 'hand')).toEqual([]);
  });

  // Each row gives the reply to a second sync and the code it must fail with. The kept reply has
  // code 200 but isn't fresh, so "network_error" stands in for its code; 1204 is passed on as it
  // is; "{}" is fresh but no list, which gives "500".
  it.each<[string, Observable<unknown>, unknown]>([
    ['no answer', of(null), 'network_error'],
    ['a failure', throwError(() => new Error()), 'network_error'],
    ['a kept reply', of({ code: 200, message: 'offline', body: '[]' }), 'network_error'],
    ['a refusal', of({ code: 1204, body: '' }), 1204],
    ['a record in place of a list', of({ code: 200, body: '{}' }), '500'],
  ])('stays on %s', (_, next, expected) => {
    answer = of({ code: 200, body: JSON.stringify(KEYS) });
    home.syncLockKeysFromCloud('L', 'home', done, fail);
    answer = next;
    home.syncLockKeysFromCloud('L', 'home', done, fail);

    expect(heard).toEqual(['done', expected]);
    // Both passwords are from the first sync: a failed one returns before it stores anything.
    expect(home.getLockKeysByType('L', 'password')).toHaveLength(2);
  });

  it('are its temporary passwords, until their time is over', () => {
    vi.useFakeTimers({ now: Date.UTC(2026, 0, 2, 12) });
    // It is noon in UTC. The first two ended a second ago, with the date in either spelling. The
    // third looks half an hour away, but its offset makes it 04:30 UTC.
    const over = ['2026-01-02 11:59:59', '2026/01/02 11:59:59', '2026-01-02T12:30:00+08:00'];
    const valid = ['2026-01-02 12:00:01', '2026/01/02 12:00:01', ''];
    const body = [...over, ...valid].map((end_time) => ({ id: end_time, end_time }));
    answer = of({ code: 200, body });
    home.syncTempLockKeysFromCloud('L', 'home', done, fail);
    expect(home.getLockTempKeys('L').map(({ id }) => id)).toEqual(valid);
  });

  it('are also those that a phone whose clock is ahead takes for expired', () => {
    // A minute from now, cut to whole seconds and without a zone, so isExpired reads it as UTC.
    const end_time = new Date(Date.now() + 60_000).toISOString().slice(0, 19);
    // Puts the cloud's time an hour back, which leaves the password about 61 minutes.
    TestBed.inject(CloudClock).hear(new Date(Date.now() - 3_600_000).toUTCString());
    answer = of({ code: 200, body: [{ id: '1', end_time: end_time.replace('T', ' ') }] });
    home.syncTempLockKeysFromCloud('L', 'home', done, fail);
    expect(home.getLockTempKeys('L')).toHaveLength(1);
    // Now the cloud is an hour ahead and the end about 59 minutes past. It takes no new sync,
    // because getLockTempKeys filters at each reading.
    TestBed.inject(CloudClock).hear(new Date(Date.now() + 3_600_000).toUTCString());
    expect(home.getLockTempKeys('L')).toHaveLength(0);
  });

  it('comes from the Tuya platform for locks that are built on it', async () => {
    simulatedPhone().kind = 'android';
    // The lock must be known before its keys are asked for: syncTuyaLockKeys looks up the type,
    // and calls getUnlockModes for this one but getOnlineUnlockModes for others.
    home.addDevice({ id: 'L', type: 'Lock_K591' });
    home.syncTuyaLockUsers('L', 'iot', done, fail);
    home.syncTuyaLockKeys('L', 'iot', done, fail);
    // The plug-in answers with promises, so nothing has been heard yet when the two calls return.
    await vi.waitFor(() => expect(heard).toEqual(['done', 'done']));

    expect(
      home.getLockUsers('L').map(({ lockUserName, hands }) => [lockUserName, hands?.length]),
    ).toEqual([
      ['Emma', 1],
      ['Liam', 0],
    ]);
    expect(home.getLockKeysByType('L', 'password')).toHaveLength(2);
  });
});
