/*
 * Exercises the store of encrypted texts in localStorage and of encrypted JSON values in
 * IndexedDB: their format, the upkeep done by init, the order of changes and what goes when there
 * is no room. Many tests write to localStorage or IndexedDB directly to stage a state, then read
 * it through the service, which compares the stored text with the one it remembers. Texts are
 * checked at once; JSON values pass through a queue, so reading one also waits for the changes
 * begun before it.
 */
import { TestBed } from '@angular/core/testing';
import type { Directory } from '@capacitor/filesystem';
import { fileNames, keyNames, readBase64, writeBase64 } from '../platform/files';
import { SimulatedFiles } from '../platform/simulated/files';
import { simulatedPhone } from '../platform/simulated/phone';
import { createStore, set } from 'idb-keyval';
import { passwordOf } from './adding/remembered-wifi';
import { BiometricsService } from './biometrics/biometrics.service';
import { EngmodeService } from './engmode.service';
import { HomeService } from './home.service';
import { SentStates } from './infrared/sent-states';
import { LogService } from './log.service';
import { StorageService } from './storage.service';
import { UserService } from './user.service';
import { UserInfoService } from './user/user-info.service';

// Written by: printf '{"name":"客厅"}' | openssl enc -aes-256-cbc -md md5 -base64 -A -k developmentstore
const BY_OPENSSL = 'U2FsdGVkX198JuYtu7STEWB73OSS7scD50z5IiA+eIPd5KX7TR/DwP8qQY2eE1fu';

describe('the encrypted store', () => {
  let store: StorageService;

  beforeEach(async () => {
    vi.spyOn(TestBed.inject(LogService), 'log').mockReturnValue();
    store = TestBed.inject(StorageService);
    // Empties the JSON values only; texts in localStorage are not touched by this call.
    await store.clear();
  });

  it('keeps texts unreadable, each write with a salt of its own', () => {
    store.setLocalStorageItem('lang', 'encrypted');
    const first = localStorage.getItem('lang')!;
    store.setLocalStorageItem('lang', 'encrypted');

    // The 9 bytes of "encrypted" are padded to a block of 16. With 8 bytes of marker and 8 of salt
    // that makes 32, which base64 writes as 44 characters.
    expect(first).toHaveLength(44);
    expect(atob(first).slice(0, 8)).toBe('Salted__');
    expect(localStorage.getItem('lang')).not.toBe(first);
    expect(store.getLocalStorageItem('lang')).toBe('encrypted');
  });

  it('reads what OpenSSL wrote', () => {
    // Holds only while the environment's AES_KEY is the passphrase of the command above. The
    // Chinese characters also prove that the decrypted bytes are read as UTF-8.
    expect(store.decrypt(BY_OPENSSL)).toBe('{"name":"客厅"}');
  });

  it.each([
    ['an absent key', null, null],
    ['the empty text', '', ''],
    ['null', 'null', 'null'],
    ['a plain value', 'zh', ''],
    ['a value of another passphrase', 'U2FsdGVkX1+dzyQOaiOUJK+eCHwwEbsU6ZJ2AnYn+TA=', ''],
    ['a value cut short', 'U2FsdGVkX18=', ''],
  ])('reads %s', (_, stored, expected) => {
    if (stored !== null) localStorage.setItem('key', stored);
    expect(store.getLocalStorageItem('key')).toBe(expected);
  });

  it('writes no value and the empty text in plain', () => {
    // Null is kept as the text "null", so a caller who stores null reads back that text and not
    // null.
    store.setLocalStorageItem('none', null);
    store.setLocalStorageItem('empty', '');
    expect([localStorage.getItem('none'), localStorage.getItem('empty')]).toEqual(['null', '']);
  });

  it('encrypts the plain values of earlier versions once, and nothing twice', async () => {
    const foreign = 'U2FsdGVkX1+dzyQOaiOUJK+eCHwwEbsU6ZJ2AnYn+TA=';
    localStorage.setItem('lang', 'zh');
    localStorage.setItem('foreign', foreign);
    // Already encrypted when init runs. Encrypted again, it would read back as ciphertext instead
    // of "7".
    store.setLocalStorageItem('userId', '7');
    await store.setItem('reply', {});

    store.init();
    // Written after the first init has set its mark, so the second one leaves it in plain.
    localStorage.setItem('late', 'plain');
    store.init();

    expect(store.getLocalStorageItem('lang')).toBe('zh');
    expect(store.getLocalStorageItem('userId')).toBe('7');
    expect(localStorage.getItem('foreign')).toBe(foreign);
    expect(localStorage.getItem('late')).toBe('plain');
    // The clearing that init begins isn't awaited there, but getItem waits for the last queued
    // change.
    expect(await store.getItem('reply')).toBeNull();
  });

  // Each key as it stands on people's phones, where nobody can change it.
  it.each<[string, string, () => unknown, unknown]>([
    ['user', '{"accessToken":"A"}', () => TestBed.inject(UserInfoService).getAccessToken(), 'A'],
    ['lang', 'zh', () => TestBed.inject(UserService).getCurrentLang(), 'zh'],
    [
      '7_finger_on',
      'enabled',
      () => TestBed.inject(BiometricsService).isFingerprintEnabled(),
      true,
    ],
    ['7_faceid_on', 'enabled', () => TestBed.inject(BiometricsService).isFaceIdEnabled(), true],
    [
      '7_roomBgCacheList',
      '["1.jpg"]',
      () => TestBed.inject(HomeService).getRoomBgCache(),
      ['1.jpg'],
    ],
    [
      'roomBgList',
      '{"H":{"1":{"key":"attic"}}}',
      () => TestBed.inject(HomeService).getRoomBgImage('1').key,
      'attic',
    ],
    [
      'engmode_tmp_7',
      '{"userId":"7","path":"add-scene"}',
      () => TestBed.inject(EngmodeService).getTmpData()?.path,
      'add-scene',
    ],
    [
      'remoteStates',
      '{"r":{"isOn":1,"state":{"degrees":21}}}',
      () => TestBed.inject(SentStates).of('r')?.state.degrees,
      21,
    ],
  ])('finds what an earlier version has kept as "%s"', (key, text, read, expected) => {
    // The rows count on both: several keys start with user 7, and the rooms lie under home H.
    for (const [name, value] of [
      ['userId', '7'],
      ['home', '{"homeId":"H"}'],
      [key, text],
    ]) {
      localStorage.setItem(name, store.encrypt(value));
    }
    // The services are injected only in here, after the entries have been stored, so one that
    // reads them on creation finds them too.
    expect(read()).toEqual(expected);
  });

  it('finds the passwords of the networks that an earlier version has kept', async () => {
    const kept = store.encrypt('[{"ssid":"Attic","password":"secret"}]');
    // Uses the database and store names of the service. Changing them there would leave the values
    // on phones out of reach.
    await set('wifi_cache_key', kept, createStore('corvant', 'values'));
    expect(await passwordOf(store, 'Attic')).toBe('secret');
  });

  it('gives what was the phone’s to the user who is signed in when the app is updated', () => {
    localStorage.setItem('finger_on', 'enabled');
    store.setLocalStorageItem('userId', 'anna');
    // Encrypting has to come before assigning: a plain "enabled" reads as the empty text, and
    // assigning would then drop the entry without giving it to anna.
    store.init();
    expect(store.getLocalStorageItem(store.ownKey('finger_on'))).toBe('enabled');
    store.setLocalStorageItem('userId', 'ben');
    // The first init has removed the entry without an owner, so nothing is left to hand to ben.
    store.init();
    expect(store.getLocalStorageItem(store.ownKey('finger_on'))).toBeNull();
  });

  it('keeps a gateway’s key in its own folder only, also where an earlier version has kept it', async () => {
    simulatedPhone().kind = 'ios';
    const files = new SimulatedFiles();
    const directory = 'DATA' as Directory;
    for (const path of ['GW1.p12', 'GW1.crt', 'GW2.p12', 'room_1']) {
      await files.writeFile({ path, directory, data: 'AAEC' });
    }
    // Renewed meanwhile.
    await writeBase64('GW2.p12', 'AAED');
    // Only the first reply goes: it names a device and no home. The second names a device too, but
    // its home decides.
    const [ofGateway, ofHome] = ['{"serialNo":"GW1"}', '{"serialNo":"L1","homeId":"a"}'];
    for (const key of [ofGateway, ofHome]) await store.setItem(key, 1);
    const replies = () => Promise.all([ofGateway, ofHome].map((key) => store.getItem(key)));

    // With this mark init skips the first encryption, which would also clear all JSON values, the
    // home's reply included.
    store.setLocalStorageItem('storage_encrypted', 'encrypted');
    // What the test before has begun may set the mark at any moment.
    store.removeLocalStorageItem('gateway_keys_removed');
    store.init();
    await vi.waitFor(async () =>
      expect([await fileNames(), await replies()]).toEqual([['room_1'], [null, 1]]),
    );
    // The mark is set last, after the files and the replies are done. The second init below must
    // find it, or it would remove the new reply.
    await vi.waitFor(() => expect(store.getLocalStorageItem('gateway_keys_removed')).toBeTruthy());
    // Without the internet, there is no other way into the home.
    expect((await keyNames()).sort()).toEqual(['GW1.crt', 'GW1.p12', 'GW2.p12']);
    // GW2 keeps the renewed content: the older file outside the folder must not replace it.
    expect(await Promise.all(['GW1.p12', 'GW2.p12'].map(readBase64))).toEqual(['AAEC', 'AAED']);

    await store.setItem(ofGateway, 2);
    store.init();
    expect(await replies()).toEqual([2, 1]);
  });

  it.each([
    [
      { code: 200, message: 'ok', body: [1] },
      { code: 200, message: 'offline', body: [1] },
    ],
    [{ message: '' }, { message: '' }],
    [{ code: 200 }, { code: 200 }],
    [[{ message: 'inner' }], [{ message: 'inner' }]],
    [null, null],
  ])('gives back the JSON value %j', async (value, expected) => {
    // Marking a record as "offline" has to happen on a copy, as the caller goes on using its own
    // object.
    const before = structuredClone(value);
    await store.setItem('key', value);
    expect(await store.getItem('key')).toEqual(expected);
    expect(value).toEqual(before);
  });

  it('holds a long text at once, and stores it unless it is replaced or removed meanwhile', async () => {
    // Reads past the texts that the service remembers, to tell what has really reached the store.
    const stored = (key: string) => store.decrypt(localStorage.getItem(key) ?? '');
    for (const key of ['draft', 'gone']) store.renewLocalStorageItem(key, 'first');
    // Puts a new entry in place of the first. When the first ciphertext arrives, its entry is no
    // longer the current one and it is dropped.
    store.renewLocalStorageItem('draft', 'second');
    store.removeLocalStorageItem('gone');
    store.renewLocalStorageItem('left_rooms', 'rooms');
    // Opening a home makes the service forget remembered copies of homes, but "left_rooms" is
    // still being encrypted. Forgotten now, it would be lost, as it exists nowhere else.
    store.noteOpenHome('other');
    store.renewLocalStorageItem('last', 'text');
    expect([store.getLocalStorageItem('draft'), stored('draft')]).toEqual(['second', '']);
    await vi.waitFor(() => expect(stored('last')).toBe('text'));
    expect(['draft', 'gone', 'left_rooms'].map(stored)).toEqual(['second', '', 'rooms']);
  });

  it('keeps changes of values in their order, also where a long one takes its time', async () => {
    // Without the queue, the short value below would be encrypted first and then overwritten by
    // this one.
    void store.setItem('key', ['x'.repeat(1_000_000)]);
    void store.setItem('key', 1);
    expect(await store.getItem('key')).toBe(1);
    void store.setItem('old', 1);
    await store.clear();
    expect(await store.getItem('old')).toBeNull();
  });

  it('fails to read what is no JSON text', async () => {
    // A string is taken as JSON text and stored unchecked, so the mistake shows only on reading.
    await store.setItem('key', 'abc');
    await expect(store.getItem('key')).rejects.toThrow();
  });

  it('decrypts a text once, until it changes', () => {
    const decrypt = vi.spyOn(store, 'decrypt');
    const read = () => store.getLocalStorageItem('key');
    localStorage.setItem('key', store.encrypt('one'));
    expect([read(), read()]).toEqual(['one', 'one']);
    localStorage.setItem('key', store.encrypt('two'));
    expect([read(), read()]).toEqual(['two', 'two']);
    // Four reads, two ciphertexts: the remembered text holds while the stored one is the same,
    // even if it was replaced behind the service's back.
    expect(decrypt).toHaveBeenCalledTimes(2);
  });

  describe('that is full', () => {
    // In the order in which they are given up for the login: the home that isn't among the opened
    // ones, then a, b, and last the open home, its state before its rooms.
    const copies = ['unknown_rooms', 'a_shadow', 'b_shadow', 'open_shadow', 'open_rooms'];

    /** The write succeeds once so many entries have gone. */
    function fill(needed: number): void {
      // Opening b again moves it behind a, which leaves a, b, open.
      for (const home of ['b', 'a', 'b', 'open']) store.noteOpenHome(home);
      // Stored in reverse, so that the expected order can't come from the order of writing.
      for (const key of ['lang', ...copies.toReversed()]) store.setLocalStorageItem(key, 'old');
      // With 2 needed, the write fails at the full count and after one removal, and succeeds after
      // the second. With 9 it can't succeed, as there are only five copies to remove.
      const most = localStorage.length - needed;
      const { setItem } = Storage.prototype;
      vi.spyOn(TestBed.inject(LogService), 'warn').mockReturnValue();
      vi.spyOn(Storage.prototype, 'setItem').mockImplementation((key, value) => {
        if (localStorage.length > most) throw new DOMException('', 'QuotaExceededError');
        setItem.call(localStorage, key, value);
      });
    }

    it.each([
      ['the homes that were opened longest ago', 'user', 2, copies.slice(2)],
      ['the state of the open home for its rooms', 'open_rooms', 9, ['open_rooms']],
      ['nothing of the open home for its state', 'open_shadow', 9, copies.slice(3)],
      ['all copies for the login', 'user', 9, []],
    ])('gives up %s, and knows the text in any case', (_, key, needed, left) => {
      fill(needed);
      store.setLocalStorageItem(key, 'new');
      expect(copies.filter((copy) => localStorage.getItem(copy))).toEqual(left);
      // Where the write has failed to the end, the new text is only remembered, for as long as the
      // stored entry stays as it is.
      expect(store.getLocalStorageItem(key)).toBe('new');
      expect(store.getLocalStorageItem('lang')).toBe('old');
    });

    it('gives up the kept replies of other homes', async () => {
      const [a, b, open] = ['a', 'b', 'open'].map((home) => `anna_rooms_{"homeId":"${home}"}`);
      // Home b was opened longest ago, so its reply goes, although a comes first by key.
      for (const home of ['b', 'a', 'open']) store.noteOpenHome(home);
      for (const key of [a, b]) await store.setItem(key, 1);
      // Only the first attempt fails, so one removal must be enough and the reply of a must stay.
      vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
        throw new DOMException('', 'QuotaExceededError');
      });
      await store.setItem(open, 1);
      const values = await Promise.all([a, b, open].map((key) => store.getItem(key)));
      expect(values).toEqual([1, null, 1]);
    });
  });

  it('takes the model of a large home', () => {
    const model = 'x'.repeat(300_000);
    // Compared here, so that a failure reports a false and not two texts of 300,000 characters.
    expect(store.decrypt(store.encrypt(model)) === model).toBe(true);
  });
});
