import { Injectable, inject } from '@angular/core';
import { Observable, Subscription, filter, first, interval, map, merge } from 'rxjs';
import { Visit } from '../../utils/visit';
import { CustomToastService, type TextCode } from '../custom-toast.service';
import { CmdMgrEvent, CmdNetEvent, CmdShadowEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';
import type { ReplyEvent } from '../model/reply-event';
import type { Result } from '../model/result';
import { type DeviceReport, deviceReports } from './device-reports';

const POLL_MS = 500;
/** So long a finger waits for the first tap after a sleep to act. Later, nobody expects it any more. */
const ROAD_MS = 3_000;
/** A phone that falls asleep stops all waits. What was asked for before that isn't done when it wakes up. */
const STALE_MS = 5_000;
/** How long the look after a silence may take. */
const LOOK_MS = 4_000;

export interface AwaitedCommand<T> {
  /** False when no transport took the command. A request to the cloud needs none: it is its own `effect`. */
  send?(): boolean | void;
  /** What tells that the command took effect: `reportsOf`, `until`, `accepted`, or a message of `MessageService`. */
  effect: Observable<T>;
  /** The topic of an answer by which the gateway may refuse: "room/del/rsp". */
  reply?: `${string}/${string}`;
  /** How long to wait; 20 s when missing. */
  ms?: number;
  /** When the user asked for it; now when missing. */
  askedAt?: number;
  /**
   * After a silence, reads once how things stand, since the word of it may have been lost: `lookAtHome` of
   * `GlobalUpdateService`. What is done shows in `effect`.
   */
  look?(done: () => void): void;
}

export type Failure = 'unsent' | 'refused' | 'unanswered';
/** Why a command couldn't leave: there is no road, or it is still being opened. */
export type RoadError = 2014 | 2018;
export type Outcome<T> =
  { answer: T; failure?: never; road?: never } | { failure: Failure; road?: RoadError };

export interface ConfirmedCommand<T> extends AwaitedCommand<T> {
  done?(answer: T): void;
  /** Runs after the user has been told: puts the controls back to what the device has. */
  failed?(failure: Failure): void;
  /** What the user hears when it was refused or nothing came: an error, or a notice of the page's own. 2009 "Fail to edit" when missing. */
  error?: TextCode | ((failure: Failure) => void);
  /** A text of "wait" for the waiting notice; false for a page that shows by itself that it waits. */
  notice?: TextCode | false;
  /**
   * The page can't be left before the end, unless this says what becomes of the wait then: it ends without a
   * word, as a question does, or goes on, and `done` and `failed` run over the next page.
   */
  ifLeft?: 'end' | 'go on';
}

/** For commands whose effect must be seen: sends one, waits for what tells of it, and gives up in time. */
@Injectable({ providedIn: 'root' })
export class ConfirmCommandService {
  private readonly bus = inject(EventBusService);
  private readonly toast = inject(CustomToastService);
  private waiting = new Visit();

  /**
   * There is one wait at a time, as there is one notice: a newer command takes over. When that happens, or
   * when a link leads away from the page, the wait ends without a word, and neither `done` nor `failed` runs.
   *
   *     this.commands.confirm(this.visit, {
   *       send: () => this.api.configDevicePayload(id, type, { sensitivity }),
   *       effect: this.commands.reportsOf(id),
   *       done: () => this.toast.showSuccessMessageToast('set'),
   *     });
   */
  confirm<T>(
    visit: Visit,
    { done, failed, error = 2009, notice, ifLeft, ...command }: ConfirmedCommand<T>,
  ): void {
    if (visit.closed) return;
    this.waiting.unsubscribe();
    const waiting = (this.waiting = new Visit());
    if (notice !== false) {
      if (notice === undefined) this.toast.showWaitToast('', { canLeave: !!ifLeft });
      else this.toast.showWaitMessageToast(notice);
    }
    const shown = new Subscription(() => notice !== false && this.toast.hideToast());
    waiting.add(shown);
    const goOn = () => {
      shown.unsubscribe();
      // The next page's command takes over nothing.
      if (this.waiting === waiting) this.waiting = new Visit();
    };
    visit.add(ifLeft === 'go on' ? goOn : waiting);
    this.wait(waiting, command, (outcome) => {
      waiting.unsubscribe();
      if (!outcome.failure) return done?.(outcome.answer);
      const told = outcome.road ?? error;
      if (typeof told === 'function') told(outcome.failure);
      else this.toast.showErrorToast(told);
      failed?.(outcome.failure);
    });
  }

  /** The wait alone: it shows nothing, and any number may run side by side. Tells one outcome, or none after the visit. */
  wait<T>(
    visit: Visit,
    { send, effect, reply, ms = 20_000, askedAt, look }: AwaitedCommand<T>,
    tell: (outcome: Outcome<T>) => void,
  ): void {
    const waiting = new Visit();
    visit.add(waiting);
    if (waiting.closed) return;
    const end = (outcome: Outcome<T>) => {
      if (waiting.closed) return;
      waiting.unsubscribe();
      tell(outcome);
    };
    const refused = () => end({ failure: 'refused' });
    if (reply) {
      waiting.add(this.bus.subscribe(reply, (event: ReplyEvent) => errorIn(event) && refused()));
    }
    waiting.add(effect.subscribe({ next: (answer) => end({ answer }), error: refused }));
    const giveUp = () => end({ failure: 'unanswered' });
    const onSilence = () => {
      if (!look) return giveUp();
      waiting.after(LOOK_MS, giveUp);
      look(giveUp);
    };
    const left = (road?: RoadError) => {
      if (road) end({ failure: 'unsent', road });
      else waiting.after(ms, onSilence);
    };
    this.deliver(waiting, send, left, askedAt);
  }

  /**
   * Sends now, or once, as soon as the road is open that the phone looks for after a sleep. Tells that it
   * has left, or after 3 s why it hasn't; nothing once the visit has ended.
   */
  deliver(
    visit: Visit,
    send: (() => boolean | void) | undefined,
    tell: (error?: RoadError) => void,
    askedAt = Date.now(),
  ): void {
    let isOpening: boolean | undefined;
    const hasLeft = () => {
      isOpening = undefined;
      if (Date.now() - askedAt > STALE_MS) return false;
      const stop = this.bus.subscribe('no_road', (opening) => (isOpening = opening));
      const isSent = send?.() !== false;
      stop();
      return isSent;
    };
    if (hasLeft()) return tell();
    // The road is open, and yet it didn't take the command, or it is too late for it.
    if (isOpening === undefined) return tell(2014);
    const wait = new Visit();
    visit.add(wait);
    const end = (error?: RoadError) => {
      wait.unsubscribe();
      tell(error);
    };
    wait.add(this.bus.subscribe(CmdNetEvent.Connecting, () => (isOpening = true)));
    wait.add(this.bus.subscribe(CmdNetEvent.Closed, () => (isOpening = false)));
    const again = () => {
      if (hasLeft()) end();
      else if (isOpening === undefined) end(2014);
    };
    wait.add(this.bus.subscribe(CmdNetEvent.Connected, again));
    wait.after(ROAD_MS, () => end(isOpening ? 2018 : 2014));
  }

  /** The same for a stream: tells once that it has left, or fails with the `RoadError`. */
  leave(send: () => boolean): Observable<void> {
    return new Observable((receiver) => {
      const visit = new Visit();
      receiver.add(visit);
      this.deliver(visit, send, (road) => {
        if (road) return receiver.error(road);
        receiver.next();
        receiver.complete();
      });
    });
  }

  /** Fails when the gateway refuses a command for this device. All phones of a home hear all answers, so one that names no device says nothing. */
  refusalOf(deviceId: string | undefined): Observable<never> {
    return new Observable((receiver) => {
      for (const topic of [CmdMgrEvent.DeviceCtrlRsp, CmdMgrEvent.DeviceCfgRsp]) {
        const onAnswer = ({ data: { error, id } }: ReplyEvent) => {
          if (error && id && id === deviceId) receiver.error(error);
        };
        receiver.add(this.bus.subscribe(topic, onAnswer));
      }
    });
  }

  /** The gateway's word that this device was configured, for what shows in no report. Some gateways name no device. */
  configured(deviceId: string): Observable<unknown> {
    return new Observable((receiver) =>
      this.bus.subscribe(CmdMgrEvent.DeviceCfgRsp, (event: ReplyEvent) => {
        const { id = deviceId } = event.data;
        if (id !== deviceId) return;
        if (errorIn(event)) receiver.error(errorIn(event));
        else receiver.next(event);
      }),
    );
  }

  /** What this lock answers under the topic; every phone of a home hears all its locks. */
  answersOfLock(serialNo: string, topic: `${string}/${string}`): Observable<ReplyEvent['data']> {
    return new Observable((receiver) =>
      this.bus.subscribe(topic, ({ gateway, data }: ReplyEvent) => {
        if ((gateway ?? data.topic.split('/')[1]) === serialNo) receiver.next(data);
      }),
    );
  }

  /** For an effect that only shows in the home: `until(() => !home.getDeviceById(id))`. */
  until(isDone: () => boolean): Observable<unknown> {
    const news = new Observable<unknown>((receiver) =>
      this.bus.subscribe('updateGlobal', (message) => receiver.next(message)),
    );
    return merge(interval(POLL_MS), news).pipe(filter(isDone));
  }

  /** The cloud's yes to a request. Any other code, and no reply, is a refusal. */
  accepted<Body>(request: Observable<Result<Body> | null>): Observable<Body> {
    return request.pipe(
      first(),
      map((reply) => {
        if (reply?.code !== 200) throw new Error(`The cloud answered ${reply?.code}`);
        return reply.body;
      }),
    );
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
export const errorIn = ({ data }: ReplyEvent): unknown =>
  data['error'] || ((data['data'] as { error?: unknown } | undefined)?.error ?? data['error']);
