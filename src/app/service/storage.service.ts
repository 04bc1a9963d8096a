import { Injectable, inject } from '@angular/core';
import { clear, createStore, del, delMany, get, keys, set } from 'idb-keyval';
import { environment } from '../../environments/environment';
import { ChangesByKey } from '../utils/live';
import { decryptText, encryptText, isEncryptedText } from '../utils/salted-text';
import { LogService } from './log.service';

const MIGRATED = 'storage_encrypted';

/**
 * All that the app keeps on the phone, encrypted: texts that are written and read at once, and
 * JSON values that may take their time. Nobody else touches the two stores below.
 */
@Injectable({ providedIn: 'root' })
export class StorageService {
  private readonly log = inject(LogService);
  private readonly values = createStore('corvant', 'values');
  /** Texts are live: a screen follows the current home and the user's settings. */
  private readonly texts = new ChangesByKey();

  /** Encrypts, once, what earlier versions of the app wrote in plain. Runs before anything is read. */
  init(): void {
    this.log.log('StorageService init');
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

  setLocalStorageItem(key: string, content: string | null): void {
    localStorage.setItem(key, content ? this.encrypt(content) : String(content));
    this.texts.tell(key);
  }

  /** Null for an absent key, the empty text for a value that can't be read. */
  getLocalStorageItem(key: string): string | null {
    this.texts.track(key);
    const stored = localStorage.getItem(key);
    return stored && stored !== 'null' ? this.decrypt(stored) : stored;
  }

  removeLocalStorageItem(key: string): void {
    localStorage.removeItem(key);
    this.texts.tell(key);
  }

  /** Keeps a record, list or other JSON value. A record's `message` reads back as "offline". */
  async setItem(key: string, value: unknown): Promise<void> {
    try {
      await set(key, this.encrypt(toText(value)), this.values);
    } catch (error) {
      this.log.error('StorageService error', error);
      throw error;
    }
  }

  /** Null for an absent key; fails for a value that can't be read. */
  async getItem<T>(key: string): Promise<T | null> {
    let stored: string | undefined;
    try {
      stored = await get<string>(key, this.values);
    } catch (error) {
      this.log.error('StorageService error', error);
      throw error;
    }
    return stored === undefined ? null : (JSON.parse(this.decrypt(stored)) as T);
  }

  removeItem(key: string): Promise<void> {
    return del(key, this.values);
  }

  /** Removes every JSON value whose key begins so. */
  async removeItems(prefix: string): Promise<void> {
    const stored = await keys<string>(this.values);
    await delMany(
      stored.filter((key) => key.startsWith(prefix)),
      this.values,
    );
  }

  /** Empties the store of JSON values; the texts stay. */
  clear(): Promise<void> {
    return clear(this.values);
  }

  encrypt(text: string): string {
    return text && encryptText(text, environment.AES_KEY);
  }

  /** The empty text for whatever can't be read. */
  decrypt(text: string): string {
    return decryptText(text, environment.AES_KEY) ?? '';
  }
}

function toText(value: unknown): string {
  if (typeof value === 'string') return value;
  const answered = typeof value === 'object' && value !== null && 'message' in value;
  // What is read from here was not answered by the cloud just now, and callers must see that.
  return JSON.stringify(answered && value.message ? { ...value, message: 'offline' } : value);
}
