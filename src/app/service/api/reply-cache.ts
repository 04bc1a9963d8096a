import { Injectable, inject } from '@angular/core';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { environment } from '../../../environments/environment';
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

  key(endpoint: string, params?: object): string {
    const json = params ? JSON.stringify(params) : '';
    return (
      this.prefix(endpoint) +
      (SECRETS.some((field) => params && field in params) ? digest(json) : json)
    );
  }

  async loadLocalData(key: string): Promise<unknown> {
    const reply = await this.storage.getItem<unknown>(key);
    this.log.log('HttpService get data from cache', reply !== null);
    return hasCode(reply) ? { ...reply, message: 'offline' } : reply;
  }

  /** A refusal doesn't take the place of a good reply. */
  saveHttpCache(reply: unknown, key: string): void {
    if (hasCode(reply) && Number(reply.code) !== 200) return;
    this.storage
      .setItem(key, reply)
      .catch((error: unknown) => this.log.error('HttpService save error', error));
  }

  /** Drops all replies of the endpoint, whatever was asked. */
  forget(endpoint: string): Promise<void> {
    return this.storage
      .removeItems(this.prefix(endpoint))
      .catch((error: unknown) => this.log.error('HttpService forget error', error));
  }

  private prefix(endpoint: string): string {
    return `${this.userInfo.getUserId()}_${endpoint}_`;
  }
}

/** Keys are stored in plain, so they must not tell a password or code. */
const digest = (text: string): string =>
  bytesToHex(hmac(sha256, utf8ToBytes(environment.AES_KEY), utf8ToBytes(text)));
