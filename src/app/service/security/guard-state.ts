import { Injectable, inject, signal } from '@angular/core';
import { parseJson } from '../../utils/parse-json';
import { type Shaped, isRecord, number, optional, record, text } from '../../utils/shape';
import { EventBusService } from '../event/event-bus.service';
import { IN_ALARM } from '../model/security';
import { copyKey } from '../storage/home-copies';
import { StorageService } from '../storage.service';
import { UserInfoService } from '../user/user-info.service';

const toldState = record({
  /** 0 disarmed, 1 armed, 2 in alarm. */
  status: number,
  /** The armed range; 999 is the whole house. */
  rangeId: optional(number),
  /** The device that has set off the alarm. */
  reason: optional(text),
  /** When this was known to be so, in ms; 0 when nobody can say. */
  at: number,
  /** Counts the alarms, and each time that a sensor trips again in one. */
  alarm: number,
});
export type ToldState = Shaped<typeof toldState>;

/** What one telling holds: a report may leave out what hasn't changed. */
export type Telling = Partial<Pick<ToldState, 'status' | 'rangeId' | 'reason'>>;

/**
 * How the home is guarded, as it has told last, by whichever road: all screens and the alarm read this one
 * record. The phone keeps it for each home, for a start without a road. Whether it still holds, `HomeGuard` knows.
 */
@Injectable({ providedIn: 'root' })
export class GuardState {
  private readonly storage = inject(StorageService);
  private readonly userInfo = inject(UserInfoService);

  /** In this run, the home has told it. Before that, it is what the phone has kept. */
  readonly isOfNow = signal(false);

  constructor() {
    const bus = inject(EventBusService);
    bus.subscribe('signed_out', () => this.storage.removeLocalStorageItem(this.key()));
    bus.subscribe('home_changed', () => this.isOfNow.set(false));
  }

  /** Undefined for a home that has never told anything. */
  told(): ToldState | undefined {
    const kept = parseJson(this.storage.getLocalStorageItem(this.key()));
    return isRecord(kept) ? toldState(kept) : undefined;
  }

  /** @param isTrip a sensor has tripped just now */
  tell(told: Telling, isTrip = false): void {
    const before = this.told();
    const status = told.status ?? before?.status ?? 0;
    const isAlarm = status === IN_ALARM;
    const isOther = status !== before?.status;
    // A range or a sensor of last time is named no more.
    const hasGone = told.status !== undefined && !isAlarm;
    const reason = told.reason || (hasGone ? undefined : before?.reason);
    const rangeId =
      told.rangeId ?? (isOther && !(status && before?.status) ? undefined : before?.rangeId);
    const isNewAlarm =
      isAlarm && (isTrip || isOther || (!!before.reason && reason !== before.reason));
    this.keep({
      status,
      rangeId,
      reason,
      at: Date.now(),
      alarm: (before?.alarm ?? 0) + Number(isNewAlarm),
    });
    this.isOfNow.set(true);
  }

  /** What was kept of an earlier answer says something only where nothing newer is known. */
  recall({ status = 0, rangeId, reason }: Telling): void {
    if (!this.told()) this.keep({ status, rangeId, reason, at: 0, alarm: 0 });
  }

  /** It was so until now. */
  confirm(): void {
    const told = this.told();
    if (told) this.keep({ ...told, at: Date.now() });
  }

  private keep(state: ToldState): void {
    this.storage.setLocalStorageItem(this.key(), JSON.stringify(state));
  }

  private key = () => copyKey(this.userInfo.getHomeId(), 'guard');
}
