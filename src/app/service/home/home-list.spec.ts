import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import { MessageService } from '../helper/message.service';
import type { HomeRecord } from '../model/home';
import type { Result } from '../model/result';
import { UserInfoService } from '../user/user-info.service';
import { HomeList, getCurrentHome } from './home-list';
import { HomeStore } from './home-store';

const home = (homeId: string, isDefault = false) => ({ homeId, default: isDefault }) as HomeRecord;

describe('the current home', () => {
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
  const done = () => heard.push('done');
  const fail = () => heard.push('fail');

  beforeEach(() => {
    replies = new Subject();
    TestBed.configureTestingModule({
      providers: [{ provide: HttpApiService, useValue: { getHomeList: () => replies } }],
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

  it.each([
    ['the same home', [home('a'), home('b')], 'a', ['done']],
    ['another home', [home('b')], 'b', ['change_home', 'done']],
    ['no home', [], null, ['change_home', 'done']],
  ])('goes on with %s', (_, body, current, expected) => {
    list.initCurrentHome(done, fail);
    replies.next({ code: 200, body });

    expect(heard).toEqual(expected);
    expect(store.getHomeId()).toBe(current);
    expect(store.getHomeListFromStorage()).toEqual(body);
  });

  it.each([
    ['a refusal', () => replies.next({ code: 500, body: [] })],
    ['no reply', () => replies.next(null)],
  ])('forgets the homes on %s, and tells the caller or else everybody', (_, answer) => {
    list.initCurrentHome();
    list.initCurrentHome(done, fail);
    answer();

    expect(heard).toEqual(['home_error', 'fail']);
    expect(store.getHomeId()).toBeNull();
    expect(store.getHomeListFromStorage()).toEqual([]);
  });

  it('drops the homes of a user who has left', () => {
    list.initCurrentHome(done, fail);
    TestBed.inject(UserInfoService).setUserId('next');
    replies.next({ code: 200, body: [home('b')] });

    expect(heard).toEqual([]);
    expect(store.getHomeId()).toBe('a');
  });

  it('starts with what the phone has kept', () => {
    list.initHomeListFromCache(done, fail);
    store.setHomeList([]);
    list.initHomeListFromCache(done, fail);
    expect(heard).toEqual(['done', 'fail']);
  });
});
