import { Injectable, inject, signal } from '@angular/core';
import { type Observable, ReplaySubject, filter, from, map, merge } from 'rxjs';
import { connectionType } from '../../../platform/network';
import { tuya } from '../../../platform/tuya';
import { HttpApiService } from '../../../service/api/http-api.service';
import {
  BIOMETRIC_ERRORS,
  BiometricsService,
} from '../../../service/biometrics/biometrics.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { isTuyaLock } from '../../../service/device/type-lists';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { HomeService } from '../../../service/home.service';
import { UnlockRequests } from '../../../service/lock/unlock-requests';
import { LogService } from '../../../service/log.service';
import type { DeviceRecord } from '../../../service/model/device';
import { numberOf } from '../../../utils/number-of';
import { Visit } from '../../../utils/visit';
import { UNLOCKED } from './lock-state';

type Lock = Readonly<DeviceRecord>;

const FAILED = 'remote_unlock_fail';
/** A lock may still answer after its time. Later, somebody else has asked it. */
const LATE_MS = 30_000;
const READING_MS = 6000;

/**
 * Opens a door from afar, for the phone's owner only. That it has opened, the lock says in its own
 * report; only a failure is told here, and when that was wrong. A page provides one of its own.
 */
@Injectable()
export class RemoteUnlock {
  private readonly api = inject(HttpApiService);
  private readonly biometrics = inject(BiometricsService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly requests = inject(UnlockRequests);
  private readonly toast = inject(CustomToastService);
  private readonly busy = signal(false);
  private attempt = new Visit();
  private answering = new Visit();

  /** From the check of the finger to the lock's answer. */
  readonly isBusy = this.busy.asReadonly();

  /**
   * @param ms how long the lock may take
   * @param until when the finger is known later, nobody waits for the door any more
   */
  unlock(visit: Visit, lock: Lock, ms: number, until = Infinity): void {
    const attempt = this.begin(visit, lock);
    this.biometrics.startVerify(
      () => {
        if (attempt.closed) return;
        if (Date.now() >= until) this.fail(attempt, 'remote_unlock_late');
        else if (connectionType() === 'none') this.fail(attempt, 'network_error');
        else if (isTuyaLock(lock.type)) this.answerPlatform(attempt, lock, true, ms);
        else this.askCloud(attempt, lock, ms);
      },
      ({ code }) => {
        if (code === BIOMETRIC_ERRORS.cancelled) return attempt.unsubscribe();
        const hasNoFinger = code === BIOMETRIC_ERRORS.notEnrolled;
        this.fail(attempt, hasNoFinger ? 'remote_unlock_no_finger' : FAILED);
      },
      lock.name,
    );
  }

  /** Tells a lock of the platform that has asked that it stays shut. */
  refuse(visit: Visit, lock: Lock, ms: number): void {
    this.answerPlatform(this.begin(visit, lock), lock, false, ms);
  }

  /** A newer attempt takes over. */
  private begin(visit: Visit, { iotId = '' }: Lock): Visit {
    this.attempt.unsubscribe();
    this.busy.set(true);
    const asked = this.requests.openUntil(iotId);
    this.answering = new Visit(() => {
      // Not before: until the finger is known, another lock that rings would take the page away.
      if (!visit.closed) this.requests.end(iotId, asked);
      this.busy.set(false);
    });
    this.attempt = new Visit();
    this.attempt.add(this.answering);
    visit.add(this.attempt);
    return this.attempt;
  }

  private askCloud(attempt: Visit, { id }: Lock, ms: number): void {
    // The lock may be quicker than the cloud's own reply, which may also get lost.
    const isOpen = new ReplaySubject<boolean>(1);
    const answers = this.commands
      .answersOfLock(id, CmdMgrEvent.LockRemoteCtrlRsp)
      .pipe(map(({ error }) => !Number(error ?? 0)));
    const opened = this.commands.reportsOf(id).pipe(
      filter(({ doorState }) => numberOf(doorState) === UNLOCKED),
      map(() => true),
    );
    attempt.add(merge(answers, opened).subscribe(isOpen));
    this.api.remoteUnlock(id, this.home.getHomeId() ?? '').subscribe((reply) => {
      if (reply && reply.code !== 200) this.fail(attempt, reply.code);
      // A late report only says that somebody has opened the door.
      else this.await(attempt, isOpen, ms, answers);
    });
  }

  private answerPlatform(attempt: Visit, { iotId = '' }: Lock, allow: boolean, ms: number): void {
    const answer = tuya.remoteLock({ iotId, allow }).then(() => {
      // However often he has rung, he is in.
      if (allow) this.requests.end(iotId);
      return true;
    });
    const isDone = from(answer);
    this.await(attempt, isDone, ms, allow ? isDone : undefined);
  }

  /** @param late what tells of a door that opens after its time */
  private await(
    attempt: Visit,
    isDone: Observable<boolean>,
    ms: number,
    late?: Observable<boolean>,
  ): void {
    this.commands.wait(attempt, { effect: isDone, ms }, (outcome) => {
      if (!outcome.failure && outcome.answer) return attempt.unsubscribe();
      this.log.warn('RemoteUnlock', outcome.failure ?? 'refused');
      if (late && outcome.failure === 'unanswered') this.doubt(attempt, late);
      else this.fail(attempt, FAILED);
    });
  }

  /** The lock is silent, and may let the visitor in all the same. */
  private doubt(attempt: Visit, late: Observable<boolean>): void {
    const end = () => attempt.unsubscribe();
    this.toast.showErrorToast('remote_unlock_unanswered', undefined, READING_MS);
    this.answering.unsubscribe();
    attempt.after(LATE_MS, end);
    const next = (isOpen: boolean) => {
      end();
      if (isOpen) this.toast.showSuccessMessageToast('remote_unlock');
    };
    attempt.add(late.subscribe({ next, error: end }));
  }

  private fail(attempt: Visit, code: TextCode): void {
    if (!attempt.closed) this.toast.showErrorToast(code);
    attempt.unsubscribe();
  }
}
