/*
 * Reads a gateway's stored reply by way of a map in memory, and strips four lists from it on
 * demand. Clearing goes through the same read, edits the object it gets and writes it back under
 * the same key. The map fills as replies are found, and is emptied on 'signed_out'.
 */
import { Injectable, inject } from '@angular/core';
import { EventBusService } from './event/event-bus.service';
import { LogService } from './log.service';
import { StorageService } from './storage.service';

interface ShadowReply {
  body?: { state?: { reported?: Record<string, unknown> } };
}

/** The cached state of a gateway, as the cloud's reply left it. */
@Injectable({ providedIn: 'root' })
export class OfflineCacheService {
  private readonly storage = inject(StorageService);
  private readonly log = inject(LogService);
  private readonly replies = new Map<string, ShadowReply>();

  constructor() {
    inject(EventBusService).subscribe('signed_out', () => this.replies.clear());
  }

  async getLocalStorage(gatewayName: string): Promise<ShadowReply | null> {
    const key = this.key(gatewayName);
    const reply = this.replies.get(key) ?? (await this.storage.getItem<ShadowReply>(key));
    // A miss isn't kept, so a reply stored later is still found by the next call.
    if (reply) this.replies.set(key, reply);
    return reply;
  }

  /** Forgets the gateway's devices, rooms, scenes and automations. */
  async clearOnlineCache(gatewayName: string): Promise<void> {
    const reply = await this.getLocalStorage(gatewayName);
    const reported = reply?.body?.state?.reported;
    if (!reported) {
      this.log.log('OfflineCacheService getLocalStorage Cache data loss');
      return;
    }
    // This edits the object in the map itself, so later reads from memory lack the lists, too.
    for (const field of ['devices', 'room', 'scene', 'automation']) delete reported[field];
    await this.storage.setItem(this.key(gatewayName), reply);
  }

  /** The key under which the HTTP layer keeps the reply. */
  private key(gatewayName: string): string {
    const userId = this.storage.getLocalStorageItem('userId');
    return `${userId}_thing-management/assembly-thing-service_${JSON.stringify({ gatewayName })}`;
  }
}
