import { Injectable, inject } from '@angular/core';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { environment } from '../../../environments/environment';
import { idle } from '../../utils/idle';
import { LogService } from '../log.service';
import { StorageService } from '../storage.service';
import { UserInfoService } from '../user/user-info.service';

const SECRETS = ['securityPassword', 'verificationCode', 'verifyCode', 'authCode'];

const hasCode = (reply: unknown): reply is { code: unknown } =>
  typeof reply === 'object' && reply !== null && 'code' in reply;

/** The last good replies of each user, for the time without a network. */
@Injectable({ providedIn: 'root' })
export class ReplyCache {
  private readonly storage = inject(StorageService);
  private readonly userInfo = inject(UserInfoService);
  private readonly log = inject(LogService);
  /** Encrypting the state of a large home takes longer than showing it, so that comes first. As JSON: the quickest copy. */
  private readonly waiting = new Map<string, string>();

  key(endpoint: string, params?: object): string {
    const json = params ? JSON.stringify(params) : '';
    return (
      this.prefix(endpoint) +
      (SECRETS.some((field) => params && field in params) ? digest(json) : json)
    );
  }

  async loadLocalData(key: string): Promise<unknown> {
    const json = this.waiting.get(key);
    const reply: unknown = json ? JSON.parse(json) : await this.storage.getItem<unknown>(key);
    this.log.log('ReplyCache get data from cache', reply !== null);
    return hasCode(reply) ? { ...reply, message: 'offline' } : reply;
  }

  /** A refusal doesn't take the place of a good reply. */
  saveHttpCache(reply: unknown, key: string): void {
    if (hasCode(reply) && Number(reply.code) !== 200) return;
    const isFirst = !this.waiting.has(key);
    this.waiting.set(key, JSON.stringify(reply));
    if (isFirst) void idle().then(() => this.store(key));
  }

  /** Drops the replies of all users. */
  forgetAll(): void {
    this.waiting.clear();
    this.storage.clear().catch((error: unknown) => this.log.error('ReplyCache forgetAll', error));
  }

  private store(key: string): void {
    const json = this.waiting.get(key);
    this.waiting.delete(key);
    if (!json) return;
    this.storage
      .setItem(key, json)
      .catch((error: unknown) => this.log.error('ReplyCache save error', error));
  }

  private prefix(endpoint: string): string {
    return `${this.userInfo.getUserId()}_${endpoint}_`;
  }
}

/** Keys are stored in plain, so they must not tell a password or code. */
const digest = (text: string): string =>
  bytesToHex(hmac(sha256, utf8ToBytes(environment.AES_KEY), utf8ToBytes(text)));
