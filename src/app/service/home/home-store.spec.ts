import { TestBed } from '@angular/core/testing';
import { keyNames, writeText } from '../../platform/files';
import { simulatedPhone } from '../../platform/simulated/phone';
import { SimulatedTuya } from '../../platform/simulated/tuya';
import type { HomeRecord } from '../model/home';
import { StorageService } from '../storage.service';
import { UserInfoService } from '../user/user-info.service';
import { HomeStore } from './home-store';

const home = { homeId: 'a', homeName: 'Home', isOwner: true } as HomeRecord;

describe('the stored home', () => {
  let store: HomeStore;
  let userInfo: UserInfoService;

  beforeEach(() => {
    store = TestBed.inject(HomeStore);
    userInfo = TestBed.inject(UserInfoService);
    userInfo.setUserId('user');
    store.setHomeList([home]);
    store.setHomeInfo(home);
  });

  it.each([
    [{ homeAreaCode: '310000', homeProvince: 'Shanghai', homeCity: 'Pudong' }, 'ShanghaiPudong'],
    [{ homeAddress: 'Lane 7', homeProvince: 'Shanghai' }, 'Lane 7'],
    [{}, undefined],
  ])('%o lies at %s', (record, address) => {
    store.setHomeInfo(record);
    expect(store.getHomeAddress()).toBe(address);
  });

  it('is renamed in the list, too', () => {
    store.setHomeName('Cottage');
    expect(store.getHomeName()).toBe('Cottage');
    expect(store.getHomeListFromStorage()[0].homeName).toBe('Cottage');
  });

  it('is the user’s as long as the cloud says so, also when he gave it away on another phone', () => {
    store.updateHomeOwner('a', { memberId: 'other', memberName: 'Lin' });
    expect(store.isHomeOwner()).toBe(false);
    store.updateHomeOwner('a', { memberId: 'user', memberName: 'Wu' });
    expect(store.isHomeOwner()).toBe(true);
  });

  it('is not the user’s because its owner bears his name', () => {
    userInfo.setUserName('Wu');
    store.toBeOrdinaryMember();
    store.updateHomeOwner('a', { memberId: 'other', memberName: 'Wu' });
    expect(store.isHomeOwner()).toBe(false);
    expect(store.getHomeListFromStorage()[0]).toMatchObject({ isOwner: false, homeOwner: 'Wu' });
  });

  it('keeps its gateway apart from those of other homes', () => {
    store.setHomeGateway('a', 'GW1');
    store.setHomeInfo({ homeId: 'b' });
    expect(store.getHomeGateway()).toBeUndefined();
    store.setHomeInfo(home);
    expect(store.getHomeGateway()).toEqual({ homeId: 'a', serialNo: 'GW1' });
  });

  it('takes along the way into its gateway when it is none of the user’s any more', async () => {
    simulatedPhone().kind = 'android';
    store.setHomeInfo({ homeId: 'b' });
    store.setHomeGateway('b', 'GW2');
    store.setHomeInfo(home);
    store.setHomeGateway('a', 'GW1');
    // One that another has replaced since is among them.
    for (const file of ['GW0.p12', 'GW1.p12', 'GW1.crt', 'GW2.p12']) await writeText(file, 'key');
    const storage = TestBed.inject(StorageService);
    const logs = ['GW1', 'GW2'].map((serialNo) => `user_log_{"serialNo":"${serialNo}"}`);
    for (const log of logs) await storage.setItem(log, [1]);
    store.setHomeList([home, { ...home, homeId: 'b' }]);
    store.setHomeList([{ ...home, homeId: 'b' }]);
    await vi.waitFor(async () => expect(await keyNames()).toEqual(['GW2.p12']));
    expect(await Promise.all(logs.map((log) => storage.getItem(log)))).toEqual([null, [1]]);
  });

  describe('with a Tuya account that the phone has signed in to', () => {
    beforeEach(() => {
      store.setTuyaUid('uid');
      store.setTuyaPwd('secret');
      store.setTuyaHomeInfo('tuya');
    });

    it.each([
      ['stays signed in when the same home is chosen again', () => store.setHomeInfo(home), true],
      ['forgets the account with the home', () => store.setHomeInfo({ homeId: 'b' }), false],
      ['forgets it with the user', () => userInfo.clearLocalStorage(), false],
    ])('%s', (_, act, signedIn) => {
      act();
      expect(store.getTuyaAccountHasLogin()).toBe(signedIn);
      expect(store.getTuyaPwd()).toBe(signedIn ? 'secret' : null);
    });
  });

  it('leaves the Tuya account with it, before that of another home', async () => {
    const phone = simulatedPhone();
    const other = { ...home, homeId: 'b' };
    const signIns = () =>
      phone.done.flatMap(([what, how]) => (what.startsWith('tuyaLog') ? [how ?? what] : []));
    phone.done.length = 0;
    store.setHomeList([home, other]);
    store.setTuyaUid('of a');
    store.signInToTuya();
    store.setHomeInfo(other);
    await vi.waitFor(() => expect(signIns()).toEqual(['of a']));
    store.setHomeList([other]);
    store.setTuyaUid('of b');
    store.signInToTuya();
    await vi.waitFor(() => expect(signIns()).toEqual(['of a', 'tuyaLogout', 'of b']));
    // He is still on a page of that home when he hears that he has lost it, too.
    store.setHomeList([]);
    store.signInToTuya();
    await vi.waitFor(() => expect(signIns().slice(3)).toEqual(['tuyaLogout']));
  });

  it('leaves the Tuya account that the second of two sign-ins has reached', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    const other = { ...home, homeId: 'b' };
    store.setHomeList([home, other]);
    store.setTuyaUid('of a');
    store.signInToTuya();
    await vi.waitFor(() => expect(store.getTuyaHomeId()).toBe('tuya-of a'));
    store.setHomeInfo(other);
    store.setTuyaUid('of b');
    vi.spyOn(SimulatedTuya.prototype, 'login').mockRejectedValueOnce(new Error('no network'));
    store.signInToTuya();
    store.signInToTuya();
    await vi.waitFor(() => expect(store.getTuyaHomeId()).toBe('tuya-of b'));
    const logout = vi.spyOn(SimulatedTuya.prototype, 'logout');
    store.setHomeList([home]);
    await vi.waitFor(() => expect(logout).toHaveBeenCalledOnce());
  });

  it('has the notices of its Tuya locks sent to this phone', async () => {
    simulatedPhone().kind = 'android';
    vi.spyOn(userInfo, 'getPushToken').mockReturnValue('token');

    store.setTuyaUid('uid');
    store.signInToTuya();

    await vi.waitFor(() =>
      expect(simulatedPhone().done).toContainEqual(['bindTuyaPush', { token: 'token' }]),
    );
  });
});
