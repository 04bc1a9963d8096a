import { Injectable, inject } from '@angular/core';
import { clear, createStore, del, delMany, get, keys, set } from 'idb-keyval';
import { environment } from '../../environments/environment';
import { moveKeysOutOfBackups } from '../platform/files';
import { ChangesByKey } from '../utils/live';
import { parseJson } from '../utils/parse-json';
import { decryptText, encryptAside, encryptText, isEncryptedText } from '../utils/salted-text';
import { LogService } from './log.service';
import { deviceOf, dispensable, homeOf } from './storage/home-copies';

const MIGRATED = 'storage_encrypted';
const KEYS_REMOVED = 'gateway_keys_removed';
const OPENED_HOMES = 'openedHomes';
/** Earlier versions kept these for whoever signs in on the phone. */
const PERSONAL = ['finger_on', 'faceid_on', 'roomBgCacheList'];

interface KnownText {
  stored: string | null;
  text: string | null;
  /** Still being encrypted: nowhere else does it exist. */
  isOnItsWay?: boolean;
}

/**
 * All that the app keeps on the phone, encrypted: texts that are written and read at once, and
 * JSON values that may take their time. Nobody else touches the two stores below.
 */
@Injectable({ providedIn: 'root' })
export class StorageService {
  private readonly log = inject(LogService);
  private readonly values = createStore('corvant', 'values');
  /** Each text as it was last read or written. It holds while the store has what it had then. */
  private readonly known = new Map<string, KnownText>();
  /** Texts are live: a screen follows the current home and the user's settings. */
  private readonly texts = new ChangesByKey();
  /** The last change of a value. Each waits for the one before, as a short one is encrypted sooner than a long one. */
  private lastChange: Promise<unknown> = Promise.resolve();

  /** Brings what earlier versions of the app have kept into today's form. Runs before anything is read. */
  init(): void {
    this.log.log('StorageService init');
    this.encryptAll();
    this.assignToUser();
    void this.mendKeys();
  }

  /** Never fails. Copies of homes make room for it; a text that still doesn't fit lasts for this run. */
  setLocalStorageItem(key: string, content: string | null): void {
    this.write(key, content ? this.encrypt(content) : String(content), String(content));
    this.texts.tell(key);
  }

  /** For large texts: they hold at once, and reach the store some frames later. One that is the same as before is none. */
  renewLocalStorageItem(key: string, content: string): void {
    if (content === this.getLocalStorageItem(key)) return;
    const renewed = { stored: localStorage.getItem(key), text: content, isOnItsWay: true };
    this.known.set(key, renewed);
    this.texts.tell(key);
    void encryptAside(content, environment.AES_KEY).then((stored) => {
      if (this.known.get(key) === renewed) this.write(key, stored, content);
    });
  }

  /** Null for an absent key, the empty text for a value that can't be read. */
  getLocalStorageItem(key: string): string | null {
    this.texts.track(key);
    const stored = localStorage.getItem(key);
    const known = this.known.get(key);
    if (known?.stored === stored) return known.text;
    const text = stored && stored !== 'null' ? this.decrypt(stored) : stored;
    this.known.set(key, { stored, text });
    return text;
  }

  /** Where a text lies that waits for the user until he signs in again, and that no other gets. */
  ownKey(key: string): string {
    return `${this.getLocalStorageItem('userId') || null}_${key}`;
  }

  removeLocalStorageItem(key: string): void {
    localStorage.removeItem(key);
    this.known.delete(key);
    this.texts.tell(key);
  }

  /** The copies of this home are the last to go when a store is full. */
  noteOpenHome(homeId: string): void {
    const opened = this.openedHomes();
    if (opened.at(-1) === homeId) return;
    // Large texts, which nobody reads until their home is opened again.
    for (const [key, { isOnItsWay }] of this.known) {
      if (homeOf(key) && !isOnItsWay) this.known.delete(key);
    }
    this.setOpenedHomes([...opened.filter((other) => other !== homeId), homeId]);
  }

  /** Removes all that both stores keep of the homes that are gone. */
  forgetHomes(isGone: (homeId: string) => boolean): void {
    const isOfGone = (key: string) => [homeOf(key)].some((homeId) => homeId && isGone(homeId));
    for (const key of [...Object.keys(localStorage), ...this.known.keys()].filter(isOfGone)) {
      this.removeLocalStorageItem(key);
    }
    const opened = this.openedHomes();
    if (opened.some(isGone)) this.setOpenedHomes(opened.filter((homeId) => !isGone(homeId)));
    this.removeValues(isOfGone).catch((error: unknown) =>
      this.log.error('StorageService error', error),
    );
  }

  /** Removes the kept replies that name a device, but not its home, which may be gone. */
  forgetDevices(kept: readonly string[] = []): Promise<void> {
    return this.removeValues((key) => {
      const device = deviceOf(key);
      return !!device && !homeOf(key) && !kept.includes(device);
    });
  }

  /** Keeps a record, list or other JSON value, or the JSON text of one. A record's `message` reads back as "offline". */
  async setItem(key: string, value: unknown): Promise<void> {
    const text = toText(value);
    try {
      await this.change(async () => {
        const stored = await encryptAside(text, environment.AES_KEY);
        await set(key, stored, this.values).catch((error: unknown) =>
          this.setInPlaceOfCopies(key, stored, error),
        );
      });
    } catch (error) {
      this.log.error('StorageService error', error);
      throw error;
    }
  }

  /** Null for an absent key; fails for a value that can't be read. */
  async getItem<T>(key: string): Promise<T | null> {
    let stored: string | undefined;
    try {
      await this.lastChange;
      stored = await get<string>(key, this.values);
    } catch (error) {
      this.log.error('StorageService error', error);
      throw error;
    }
    return stored === undefined ? null : (JSON.parse(this.decrypt(stored)) as T);
  }

  removeItem(key: string): Promise<void> {
    return this.change(() => del(key, this.values));
  }

  /** Empties the store of JSON values; the texts stay. */
  clear(): Promise<void> {
    return this.change(() => clear(this.values));
  }

  encrypt(text: string): string {
    return text && encryptText(text, environment.AES_KEY);
  }

  /** The empty text for whatever can't be read. */
  decrypt(text: string): string {
    return decryptText(text, environment.AES_KEY) ?? '';
  }

  /** Earlier versions wrote in plain. */
  private encryptAll(): void {
    if (this.getLocalStorageItem(MIGRATED)) return;
    const keys = Object.keys(localStorage);
    for (const key of keys) {
      const raw = localStorage.getItem(key);
      // A value that another passphrase encrypted stays: a second coat would make it unreadable for good.
      if (raw && !isEncryptedText(raw)) this.setLocalStorageItem(key, raw);
    }
    this.log.log('StorageService localStorage emcrypted item length', keys.length);
    this.clear().catch((error: unknown) => this.log.error('StorageService error', error));
    this.setLocalStorageItem(MIGRATED, 'encrypted');
  }

  private assignToUser(): void {
    for (const key of PERSONAL) {
      const text = this.getLocalStorageItem(key);
      if (text && this.getLocalStorageItem('userId')) {
        this.setLocalStorageItem(this.ownKey(key), text);
      }
      if (text !== null) this.removeLocalStorageItem(key);
    }
  }

  /** Earlier versions left gateways' keys to backups, and among the cloud's replies, also those of homes that are gone. */
  private async mendKeys(): Promise<void> {
    if (this.getLocalStorageItem(KEYS_REMOVED)) return;
    try {
      await moveKeysOutOfBackups();
      await this.forgetDevices();
      this.setLocalStorageItem(KEYS_REMOVED, 'removed');
    } catch (error) {
      this.log.error('StorageService mendKeys', error);
    }
  }

  private write(key: string, stored: string, text: string): void {
    const isWritten = write(key, stored) || this.writeInPlaceOfCopies(key, stored);
    if (!isWritten) this.log.warn('StorageService has no room for', key);
    this.known.set(key, { stored: isWritten ? stored : localStorage.getItem(key), text });
  }

  private writeInPlaceOfCopies(key: string, stored: string): boolean {
    return dispensable(Object.keys(localStorage), this.openedHomes(), key).some((copy) => {
      this.removeLocalStorageItem(copy);
      return write(key, stored);
    });
  }

  private async setInPlaceOfCopies(key: string, stored: string, error: unknown): Promise<void> {
    if (!(error instanceof DOMException && error.name === 'QuotaExceededError')) throw error;
    const [copy] = dispensable(await keys<string>(this.values), this.openedHomes(), key);
    if (!copy) throw error;
    await del(copy, this.values);
    await set(key, stored, this.values).catch((again: unknown) =>
      this.setInPlaceOfCopies(key, stored, again),
    );
  }

  private removeValues(isMeant: (key: string) => boolean): Promise<void> {
    return this.change(async () =>
      delMany((await keys<string>(this.values)).filter(isMeant), this.values),
    );
  }

  private change(work: () => Promise<void>): Promise<void> {
    const done = this.lastChange.then(work);
    this.lastChange = done.catch(() => undefined);
    return done;
  }

  private openedHomes(): string[] {
    const opened = parseJson(this.getLocalStorageItem(OPENED_HOMES));
    return Array.isArray(opened) ? opened : [];
  }

  private setOpenedHomes(opened: string[]): void {
    if (opened.length) this.setLocalStorageItem(OPENED_HOMES, JSON.stringify(opened));
    else this.removeLocalStorageItem(OPENED_HOMES);
  }
}

/** False when the store is full. */
function write(key: string, stored: string): boolean {
  try {
    localStorage.setItem(key, stored);
    return true;
  } catch {
    return false;
  }
}

function toText(value: unknown): string {
  if (typeof value === 'string') return value;
  const answered = typeof value === 'object' && value !== null && 'message' in value;
  // What is read from here was not answered by the cloud just now, and callers must see that.
  return JSON.stringify(answered && value.message ? { ...value, message: 'offline' } : value);
}
