import { Injectable, type Signal, computed, inject, signal } from '@angular/core';
import { EMPTY, Subscription, debounceTime, distinctUntilChanged, filter, map, merge } from 'rxjs';
import { isEqual } from '../../utils/is-equal';
import { Visit } from '../../utils/visit';
import { CustomToastService } from '../custom-toast.service';
import { EventBusService } from '../event/event-bus.service';
import { GlobalUpdateService } from '../global-update.service';
import { type AppMessage, MessageService } from '../helper/message.service';
import { ConfirmCommandService, type RoadError } from './confirm-command.service';

const PATIENCE_MS = 5000;
/** As long as a notice is on the screen. */
const NOTICE_MS = 3000;

export interface ControlOptions<T> {
  /** The value as the home has it, in the form in which it is set: `Number(payload.targetTemperature)`. */
  told(): T;
  /** False when no transport took the command. It is then sent again once the road is open, for 3 s at most. */
  send(value: NonNullable<T>): boolean;
  /** Whose value it is, to know a refusal by. */
  deviceId(): string | undefined;
  /** Asked at each touch; tells the user why, if not. */
  allowed?(): boolean;
  /** A burst of taps becomes one command, this long after the last. */
  gatherMs?: number;
  /** Each touch holds for this long, also when the device has confirmed it: see `hold`. */
  holdMs?: number;
  /** How long the device may take; 5 s when missing. */
  patienceMs?: number;
  /** For one that reports on its way: where it then stays for this long is its answer. */
  restMs?: number;
  /** The device has confirmed what was set last. */
  done?(value: NonNullable<T>): void;
  /** For an on and off that stands in several places, as on a card and its panel: `switchOf(id, command)`. */
  switch?(): string;
}

/** @param command that switches it on */
export const switchOf = (id: string, command: object): string => `${id} ${JSON.stringify(command)}`;

/** A command that sets no value on the screen. */
export interface Order {
  /** One that still waits for the road gives way to the next of the same control. */
  control: string;
  /** False when no transport took it. */
  send(): boolean;
  left?(): void;
  /** Runs after the user has heard why it didn't leave. */
  failed?(): void;
}

/** A value of a device that the finger sets. Called, it gives what the screen is to show. */
export interface Control<T> extends Signal<T> {
  /** False when it is known at once that nothing comes of it. The user has then heard why. */
  set(value: NonNullable<T>): boolean;
  /** What is shown stays for this long, whatever is reported; 0 ends that. A failure ends it, too. */
  hold(ms: number): void;
  /** Another command has taken the place of what was set: the device's own value shows, without a word. */
  giveUp(): void;
  /** The command hasn't left yet: the road is being opened. */
  readonly isQueued: Signal<boolean>;
}

/**
 * The one rule for all that a finger sets on cards and panels: it shows at once, and what was not sent, was
 * refused or was not confirmed in time springs back, with a word why. docs/panels.md has examples.
 */
@Injectable({ providedIn: 'root' })
export class ControlService {
  private readonly bus = inject(EventBusService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly news = inject(MessageService).getMessage();
  private readonly toast = inject(CustomToastService);
  private readonly updates = inject(GlobalUpdateService);
  /** A wait outlives its page: who switches the light off and leaves must hear that it is still on. */
  private stay = new Visit();
  /** What was set in one place shows in the others, too, until the device has answered. */
  private readonly switched = signal<readonly Switched[]>([]);
  private lastWord?: { code: string | number; at: number };
  private readonly orders = new Map<string, Visit>();

  constructor() {
    // What still waits for the road must not take that to another home.
    for (const event of ['home_changed', 'signed_out'] as const) {
      this.bus.subscribe(event, () => {
        this.stay.unsubscribe();
        this.stay = new Visit();
        this.switched.set([]);
      });
    }
  }

  create<T>(options: ControlOptions<T>): Control<T> {
    const {
      told,
      send,
      allowed,
      gatherMs,
      holdMs,
      restMs,
      patienceMs = PATIENCE_MS,
      done,
    } = options;
    /** Shown in place of what the home has, while one of the three below lasts. */
    const own = signal<{ value: T } | undefined>(undefined);
    const setAnywhere = () => {
      const name = this.switched().length ? options.switch?.() : undefined;
      const found = name && this.switched().find((each) => each.name === name);
      if (!found) return undefined;
      // A card counts in 0 and 1.
      return { value: (typeof told() === 'number' ? Number(found.isOn) : found.isOn) as T };
    };
    const shown = computed(() => (setAnywhere() ?? own() ?? { value: told() }).value);
    let switched: Switched | undefined;
    const isQueued = signal(false);
    let [gathering, waiting, holding] = [
      Subscription.EMPTY,
      Subscription.EMPTY,
      Subscription.EMPTY,
    ];
    let orders: Orders<T>;

    const settle = () => {
      if (switched && gathering.closed && waiting.closed) {
        this.switched.update((all) => all.filter((each) => each !== switched));
        switched = undefined;
      }
      if (gathering.closed && waiting.closed && holding.closed) own.set(undefined);
    };
    const hold = (ms: number) => {
      holding.unsubscribe();
      own.set({ value: shown() });
      if (ms) holding = this.after(ms, settle);
      settle();
    };
    const transmit = (value: NonNullable<T>, touchedAt: number): void => {
      if (waiting.closed) orders = new Orders(told);
      waiting.unsubscribe();
      const wait = (waiting = new Visit());
      this.stay.add(wait);
      let isSent = false;
      const sendOnce = () => {
        isSent = send(value);
        isQueued.set(!isSent);
        if (isSent) orders.add(value);
        return isSent;
      };
      wait.add(() => isQueued.set(false));
      const onItsWay = this.news.pipe(
        filter(() => isSent && orders.isAnswered()),
        map(told),
        distinctUntilChanged(isEqual),
      );
      const effect = merge(
        this.news.pipe(
          filter((news) => orders.areConfirmed(tellsOf(options.deviceId(), news)) && isSent),
        ),
        restMs ? onItsWay.pipe(debounceTime(restMs)) : EMPTY,
        this.commands.refusalOf(options.deviceId()),
      );
      const { lookAtHome: look } = this.updates;
      const command = { send: sendOnce, effect, ms: patienceMs, askedAt: touchedAt, look };
      this.commands.wait(wait, command, ({ failure, road }) => {
        wait.unsubscribe();
        if (failure) holding.unsubscribe();
        settle();
        if (road) this.say(road, touchedAt);
        else if (failure && !orders.isAnswered()) this.say('control_failed', touchedAt);
        else if (isEqual(told(), value)) done?.(value);
      });
    };
    const set = (value: NonNullable<T>): boolean => {
      if (allowed && !allowed()) return false;
      const touchedAt = Date.now();
      if (holdMs) hold(holdMs);
      own.set({ value });
      if (options.switch) {
        const name = options.switch();
        const before = this.switched().find((each) => each.name === name);
        if (before !== switched) before?.giveWay();
        const now = (switched = { name, isOn: !!value, giveWay: giveUp });
        this.switched.update((all) => [...all.filter((each) => each.name !== name), now]);
      }
      gathering.unsubscribe();
      if (gatherMs) gathering = this.after(gatherMs, () => transmit(value, touchedAt));
      else transmit(value, touchedAt);
      return !!own();
    };
    const giveUp = () => {
      gathering.unsubscribe();
      waiting.unsubscribe();
      hold(0);
    };
    return Object.assign(shown, { set, hold, giveUp, isQueued: isQueued.asReadonly() });
  }

  /** "Stop", "silence": goes out like a value that is set, and tells the user if it can't. False when it failed at once. */
  send({ control, send, left, failed }: Order): boolean {
    const touchedAt = Date.now();
    let hasFailed = false;
    this.orders.get(control)?.unsubscribe();
    const order = new Visit();
    this.orders.set(control, order);
    this.stay.add(order);
    this.commands.deliver(order, send, (error) => {
      hasFailed = !!error;
      if (error) this.say(error, touchedAt);
      (error ? failed : left)?.();
    });
    return !hasFailed;
  }

  /** Once for a row of taps: not while the word stands, and not for a tap that was made before it. */
  private say(code: RoadError | 'control_failed', touchedAt: number): void {
    const last = this.lastWord;
    const now = Date.now();
    const isOfRow = !!last && touchedAt < last.at;
    if (last?.code === code && now - last.at < (isOfRow ? PATIENCE_MS : NOTICE_MS)) return;
    this.lastWord = { code, at: now };
    this.toast.showErrorToast(code);
  }

  /** The wait is closed by the time that the work runs. */
  private after(ms: number, work: () => void): Subscription {
    const wait = this.stay.after(ms, () => {
      wait.unsubscribe();
      work();
    });
    return wait;
  }
}

const tellsOf = (deviceId: string | undefined, { action, device }: AppMessage) =>
  action === 'things_update' || (action === 'update_device' && device?.id === deviceId);

interface Switched {
  name: string;
  isOn: boolean;
  /** Another place has a newer order, which is waited for instead. */
  giveWay(): void;
}

/** What a device was asked for and hasn't reported yet, oldest first: the echo of one tap doesn't end the next. */
class Orders<T> {
  private open: T[] = [];
  private last?: T;
  private heard: T;
  /** Since the last order, it has gone to a value that nobody asked for. */
  private hasOwnWay = false;
  /** Since the last order, its state has been told. */
  private wasTold = false;

  constructor(private readonly told: () => T) {
    this.heard = told();
  }

  add(value: T): void {
    this.last = value;
    this.hasOwnWay = false;
    this.wasTold = false;
    // What is so already needs no echo.
    if (!isEqual(value, this.open.length ? this.open.at(-1) : this.heard)) this.open.push(value);
  }

  /** Takes in what the home has now. */
  areConfirmed(isToldNow: boolean): boolean {
    this.wasTold ||= isToldNow;
    const told = this.told();
    if (!isEqual(told, this.heard)) {
      this.heard = told;
      const place = this.open.findIndex((value) => isEqual(value, told));
      this.hasOwnWay = place < 0;
      this.open = this.open.slice(place + 1);
    }
    return !this.open.length;
  }

  /**
   * A device that rounds 33 to 32, or stops half-way, has not failed. Silence after "off, on" is no answer:
   * the first tap may have come through.
   */
  isAnswered(): boolean {
    return (
      this.hasOwnWay || ((this.wasTold || !this.open.length) && isEqual(this.told(), this.last))
    );
  }
}
