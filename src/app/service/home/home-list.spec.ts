/*
 * Runs the loading of homes with the real store, model and message service; just the HTTP call is
 * replaced. Requests wait on the shared `replies` subject, each taking a single value, so one
 * `next` answers whatever is pending at that moment. The tests start with homes a and b stored and
 * a open. Callbacks and broadcast messages land together in `heard`, so an expectation on it also
 * fixes their order.
 */
import { TestBed } from '@angular/core/testing';
import { Subject, Subscription, take } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import { MessageService } from '../helper/message.service';
import type { HomeRecord } from '../model/home';
import type { Result } from '../model/result';
import { StorageService } from '../storage.service';
import { UserInfoService } from '../user/user-info.service';
import { HomeList, getCurrentHome } from './home-list';
import { HOME_MODEL } from './home-model.token';
import { HomeStore } from './home-store';

const home = (homeId: string, isDefault = false) => ({ homeId, default: isDefault }) as HomeRecord;

describe('the current home', () => {
  // The rows follow the order of the fallbacks: an id that matches wins even over a default home,
  // then the first of two defaults, then the end of the list.
  it.each([
    ['the one that was open', 'b', [home('a', true), home('b'), home('c')], 'b'],
    ['the first default one', 'gone', [home('a'), home('b', true), home('c', true)], 'b'],
    ['the last one', null, [home('a'), home('b')], 'b'],
    ['none', 'a', [], undefined],
  ])('is %s', (_, before, homes, expected) => {
    expect(getCurrentHome(before, homes)?.homeId).toBe(expected);
  });
});

describe('loading the homes', () => {
  let replies: Subject<Result<HomeRecord[]> | null>;
  let store: HomeStore;
  let list: HomeList;
  let heard: string[];
  const done = (isRemoved?: boolean) => heard.push(isRemoved ? 'removed' : 'done');
  const fail = () => heard.push('fail');

  beforeEach(() => {
    replies = new Subject();
    TestBed.configureTestingModule({
      providers: [
        { provide: HttpApiService, useValue: { getHomeList: () => replies.pipe(take(1)) } },
      ],
    });
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    TestBed.inject(UserInfoService).setUserId('user');
    store = TestBed.inject(HomeStore);
    list = TestBed.inject(HomeList);
    store.setHomeList([home('a'), home('b')]);
    store.setHomeInfo(home('a'));
    heard = [];
    TestBed.inject(MessageService)
      .getMessage()
      .subscribe(({ action }) => heard.push(action));
  });

  // With a open and just b in the reply, b is picked, `change_home` goes out first, and then the
  // callback gets true. If a is still listed, no message is sent.
  it.each([
    ['the same home', [home('a'), home('b')], 'a', ['done']],
    ['another home', [home('b')], 'b', ['change_home', 'removed']],
    ['no home', [], null, ['change_home', 'removed']],
  ])('goes on with %s', (_, body, current, expected) => {
    list.initCurrentHome(done, fail);
    replies.next({ code: 200, body });

    expect(heard).toEqual(expected);
    expect(store.getHomeId()).toBe(current);
    expect(store.getHomeListFromStorage()).toEqual(body);
  });

  it.each([
    ['a refusal', { code: 500, body: [] }],
    ['no reply', null],
    ['a kept reply', { code: 200, message: 'offline', body: [home('b')] }],
  ])('keeps the homes on %s, and tells only the caller', (_, reply) => {
    // This request has no callbacks and is answered by the same reply. It stays silent because a
    // home and a list are stored, so the single `fail` comes from the second request.
    list.initCurrentHome();
    list.initCurrentHome(done, fail);
    replies.next(reply);

    expect(heard).toEqual(['fail']);
    expect(store.getHomeId()).toBe('a');
    expect(store.getHomeListFromStorage()).toHaveLength(2);
  });

  it('forgets the homes of a user whom the cloud no longer knows, and tells everybody', () => {
    list.initCurrentHome();
    // The refusal empties the list and closes the home before the error is handled. With nothing
    // stored and no failure callback, the error path then broadcasts `home_error`.
    replies.next({ code: 652, body: [] });
    expect([heard, store.getHomeId(), store.getHomeListFromStorage()]).toEqual([
      ['home_error'],
      null,
      [],
    ]);
  });

  it('leaves a home alone that is shown already, and tells that it is gone', () => {
    // `Subscription.EMPTY` is closed from the start, which marks the home as shown. The new list
    // is stored, but the method returns before it would open b.
    list.initCurrentHome(undefined, undefined, Subscription.EMPTY);
    replies.next({ code: 200, body: [home('b')] });
    expect([heard, store.getHomeId()]).toEqual([['things_error'], 'a']);
    expect(store.getHomeListFromStorage()).toEqual([home('b')]);
  });

  it('asks again whether a home was lost until the cloud has said so, and drops none before', () => {
    vi.useFakeTimers();
    // Without this flag `askWhetherLeft` returns at once and no request would be waiting for the
    // reply.
    TestBed.inject(HOME_MODEL).hasThings = true;
    list.askWhetherLeft();
    replies.next(null);
    expect(store.isOwnHome('a')).toBe(true);
    // The first request ended with its null reply. The next one can be heard only if a new request
    // was made within this second.
    vi.advanceTimersByTime(1000);
    replies.next({ code: 200, body: [home('b')] });
    expect([heard, store.isOwnHome('a')]).toEqual([['things_error'], false]);
    vi.useRealTimers();
  });

  it('removes the copies of the homes that the user no longer has', () => {
    const storage = TestBed.inject(StorageService);
    const copies = ['a_rooms', 'b_rooms', 'b_shadow'];
    for (const key of copies) storage.setLocalStorageItem(key, '{}');
    list.initCurrentHome();
    replies.next({ code: 200, body: [home('a')] });
    expect(copies.filter((key) => storage.getLocalStorageItem(key))).toEqual(['a_rooms']);
  });

  it('drops the homes of a user who has left', () => {
    list.initCurrentHome(done, fail);
    // The user id is compared when the reply arrives, so a change after the request discards the
    // reply and neither callback runs.
    TestBed.inject(UserInfoService).setUserId('next');
    replies.next({ code: 200, body: [home('b')] });

    expect(heard).toEqual([]);
    expect(store.getHomeId()).toBe('a');
  });

  it('starts with what the phone has kept', () => {
    list.initHomeListFromCache(done, fail);
    // Home a is still the open one here, but an id that the stored list lacks opens nothing, hence
    // `fail`.
    store.setHomeList([]);
    list.initHomeListFromCache(done, fail);
    expect(heard).toEqual(['done', 'fail']);
  });
});
