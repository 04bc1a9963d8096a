import { Injectable, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { Visit } from '../../utils/visit';
import { CustomToastService, type TextCode } from '../custom-toast.service';
import { CmdMgrEvent, CmdShadowEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';
import type { ReplyEvent } from '../model/reply-event';
import { type DeviceReport, deviceReports } from './device-reports';

export interface ConfirmedCommand<T> {
  /** False when no transport took the command, which the user then hears at once. */
  send(): boolean | void;
  /** What tells that the command took effect: `reportsOf` a device, or a message of `MessageService`. */
  effect: Observable<T>;
  /** The topic of an answer by which the gateway may refuse: "room/del/rsp". */
  reply?: `${string}/${string}`;
  done?(answer: T): void;
  /** Runs after the user has been told: puts the controls back to what the device has. */
  failed?(): void;
  /** How long to wait; 20 s when missing. */
  ms?: number;
  /** What the user hears when nothing came: an error, or a notice of the page's own. 2009 "Fail to edit" when missing. */
  error?: TextCode | (() => void);
  /** A text of "wait" for the waiting notice; false for a page that shows by itself that it waits. */
  notice?: TextCode | false;
}

/** For commands whose effect must be seen: sends one, waits for what tells of it, and gives up in time. */
@Injectable({ providedIn: 'root' })
export class ConfirmCommandService {
  private readonly bus = inject(EventBusService);
  private readonly toast = inject(CustomToastService);
  private waiting = new Visit();

  /**
   * There is one wait at a time, as there is one notice: a newer command takes over. When that happens,
   * or when the page is left, the wait ends without a word, and neither `done` nor `failed` runs.
   *
   *     this.commands.confirm(this.visit, {
   *       send: () => this.api.configDevicePayload(id, type, { sensitivity }),
   *       effect: this.commands.reportsOf(id),
   *       done: () => this.toast.showSuccessMessageToast('set'),
   *     });
   */
  confirm<T>(
    visit: Visit,
    { send, effect, reply, done, failed, ms = 20_000, error = 2009, notice }: ConfirmedCommand<T>,
  ): void {
    if (visit.closed) return;
    this.waiting.unsubscribe();
    const waiting = (this.waiting = new Visit());
    visit.add(waiting);
    if (notice !== false) {
      if (notice === undefined) this.toast.showWaitToast();
      else this.toast.showWaitMessageToast(notice);
      waiting.add(() => this.toast.hideToast());
    }

    const fail = (told = error) => {
      waiting.unsubscribe();
      if (typeof told === 'function') told();
      else this.toast.showErrorToast(told);
      failed?.();
    };
    if (reply) {
      waiting.add(this.bus.subscribe(reply, (event: ReplyEvent) => errorIn(event) && fail()));
    }
    waiting.add(
      effect.subscribe({
        next: (answer) => {
          waiting.unsubscribe();
          done?.(answer);
        },
        error: () => fail(),
      }),
    );
    if (send() === false) fail(2014);
    waiting.after(ms, () => fail());
  }

  /**
   * What this device itself reports, by whichever road; the home has taken it in before. Reports hold
   * only what changed, so `filter(({ volume }) => volume !== undefined)` waits for the one that is meant.
   */
  reportsOf(deviceId: string): Observable<NonNullable<DeviceReport>> {
    return new Observable((receiver) => {
      const onEvent = (event: ReplyEvent) => {
        const report = deviceReports(event)[deviceId];
        if (!report) return;
        const error = errorIn(event);
        if (error) receiver.error(error);
        else receiver.next(report);
      };
      for (const topic of [CmdShadowEvent.UpdateAccepted, CmdMgrEvent.DeviceReport]) {
        receiver.add(this.bus.subscribe(topic, onEvent));
      }
    });
  }
}

/** 0 or nothing is success. Some things tell it one level deeper. */
const errorIn = ({ data }: ReplyEvent): unknown =>
  data['error'] ?? (data['data'] as { error?: unknown } | undefined)?.error;
