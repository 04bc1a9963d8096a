/*
 * Fetches a lock's history and gives it as pages of readable lines. The type of the lock decides
 * the road: the cloud answers with one page and the key of the next, which the caller hands back
 * as `next`, while the platform gives the whole span as a single page. An answer without a usable
 * list becomes null, and `read` turns errors into null too, so a caller can tell a failed read
 * from an empty history.
 */
import { Injectable, inject } from '@angular/core';
import { type Observable, catchError, from, map, of, timeout } from 'rxjs';
import { tuya } from '../../../platform/tuya';
import { CloudClock } from '../../../service/api/cloud-clock';
import { HttpApiService } from '../../../service/api/http-api.service';
import { isTuyaLock } from '../../../service/device/type-lists';
import { HomeService } from '../../../service/home.service';
import { LogService } from '../../../service/log.service';
import type { DeviceRecord } from '../../../service/model/device';
import { isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import { parseJson } from '../../../utils/parse-json';
import { anything, givenList, record } from '../../../utils/shape';
import { cloudBounds, defaultSpan, spanOfDay } from './history-days';
import { type LockEvent, cloudEvent, lockAlarm, tuyaEvent, tuyaLockAlarm } from './lock-events';

const PAGE_SIZE = 20;
/**
 * After this wait the call counts as failed, and `read` gives null.
 */
const PLATFORM_PATIENCE_MS = 20_000;

const cloudPage = record({ payload: givenList(cloudEvent), lastEvaluatedKey: anything });

export interface LogPage {
  /**
   * Can be empty although `next` is set, when the page held nothing but events that the history
   * leaves out.
   */
  events: LockEvent[];
  /** What asks for the next page; nothing on the last. */
  next?: string;
}

/** Reads what a lock has noticed: from the cloud page by page, from the Tuya platform all at once. */
@Injectable({ providedIn: 'root' })
export class LockLog {
  private readonly api = inject(HttpApiService);
  /** By a wrong clock, the last days could be missing. */
  private readonly clock = inject(CloudClock);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly texts = inject(TextService);

  /** Null when it could not be read. */
  read(lock: Readonly<DeviceRecord>, day?: string, next = ''): Observable<LogPage | null> {
    const page = isTuyaLock(lock.type) ? this.ofPlatform(lock, day) : this.ofCloud(lock, day, next);
    return page.pipe(
      catchError((error: unknown) => {
        this.log.warn('LockLog read', error);
        return of(null);
      }),
    );
  }

  private ofCloud({ id, type }: Readonly<DeviceRecord>, day: string | undefined, next: string) {
    const homeId = this.home.getHomeId() ?? '';
    const bounds = cloudBounds(day, this.clock.now());
    return this.api.getLockLogList(id, homeId, type, PAGE_SIZE, ...bounds, next).pipe(
      map((reply): LogPage | null => {
        // A kept page would say that nobody has come since.
        if (!isFresh(reply)) return null;
        const { payload, lastEvaluatedKey } = cloudPage(parseJson(reply.body));
        // No list means a failed read; an empty list is a history without events.
        if (!payload) return null;
        // Counts the events as they came, before some are left out. An empty page ends the history
        // even if a key came with it, so that a reader doesn't go on asking for nothing.
        const goesOn = payload.length > 0 && !!lastEvaluatedKey;
        return {
          events: payload.flatMap((event) => lockAlarm(event, this.texts) ?? []),
          next: goesOn ? encodeURI(JSON.stringify(lastEvaluatedKey)) : undefined,
        };
      }),
    );
  }

  private ofPlatform({ iotId = '' }: Readonly<DeviceRecord>, day?: string) {
    const { start, end } = day ? spanOfDay(day) : defaultSpan(this.clock.now());
    return from(tuya.getDeviceLogs({ iotId, start: start.getTime(), end: end.getTime() })).pipe(
      timeout(PLATFORM_PATIENCE_MS),
      map(({ list }): LogPage | null => {
        // As with the cloud, a missing list is a failure and an empty one is not.
        const told = givenList(tuyaEvent)(list);
        return told ? { events: told.flatMap((it) => tuyaLockAlarm(it, this.texts) ?? []) } : null;
      }),
    );
  }
}
