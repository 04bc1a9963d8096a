import { Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { type Observable, Subscription, merge, take } from 'rxjs';
import { onPause, onResume } from '../../platform/app-life';
import { connectionType } from '../../platform/network';
import { Visit } from '../../utils/visit';
import { CmdService } from '../cmd/cmd.service';
import { CmdNetEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';
import { GlobalUpdateService } from '../global-update.service';
import { HomeService } from '../home.service';
import { SecurityService } from '../security.service';
import { GuardState } from './guard-state';

/** So long a question may be open before the user hears that there is no road. */
const PATIENCE_MS = 5000;
/** The pause between two questions while no report can come. */
const POLL_MS = 5000;
/** A shorter absence breaks no road. */
const LONG_ABSENCE_MS = 10_000;

/**
 * Whether what the home has told of its guard still holds. It does while the gateway can be heard, by the
 * broker or on a local link. Else the cloud is asked, again and again: at a start, after a sleep, and for as
 * long as the broker is away. What neither tells is only the last that is known.
 */
@Injectable({ providedIn: 'root' })
export class HomeGuard {
  private readonly cmd = inject(CmdService);
  private readonly home = inject(HomeService);
  private readonly security = inject(SecurityService);
  private readonly state = inject(GuardState);
  private readonly updates = inject(GlobalUpdateService);

  /** Reports before this one may have been followed by others that nobody has heard. */
  private readonly heardBefore = signal(0);
  /** Whether the cloud has answered the last question; undefined until that is clear. */
  private readonly isAnswered = signal<boolean | undefined>(undefined);
  private readonly isResting = signal(false);
  /** The cloud has told what happened before the road was open. Not every gateway reports by itself then. */
  private readonly isCaughtUp = signal(false);
  private openedAt = 0;
  private pausedAt = 0;
  private asking = new Visit();
  private next = Subscription.EMPTY;
  private watching = Subscription.EMPTY;

  private readonly isGatewayLost = computed(
    () => !this.isLocal() && this.home.getGatewayInfo()?.alive === 0,
  );
  private readonly isHeard = computed(
    () => this.isCaughtUp() || this.security.reports() > this.heardBefore(),
  );
  private readonly isFollowing = computed(() => this.isHeard() && this.cmd.isConnected());

  readonly isKnown = computed(
    () => !this.isGatewayLost() && (this.isFollowing() || !!this.isAnswered()),
  );

  /** Why not, as a key of the texts; empty while the answer may still come. */
  readonly trouble = computed(() => {
    if (this.isKnown()) return '';
    if (connectionType() === 'none') return 'home.banner.no_network';
    if (this.isGatewayLost()) return 'gateway.toast_offline';
    return this.isAnswered() === undefined ? '' : 'home.banner.no_road';
  });

  constructor() {
    const bus = inject(EventBusService);
    bus.subscribe('home_changed', () => this.doubt());
    bus.subscribe(CmdNetEvent.Connected, () => this.hearAnew());
    bus.subscribe(CmdNetEvent.Closed, () => this.onClosed());
    onPause(() => this.onPause());
    onResume(() => this.onResume());
    const hasGateway = computed(() => !!this.home.getGatewayInfo());
    // Nobody reports any more that the home isn't armed.
    effect(() => hasGateway() || untracked(() => this.doubt()));
    const homeId = computed(() => this.home.getHomeId());
    effect(() => {
      const asks = !!homeId() && !this.isFollowing() && !this.isResting();
      untracked(() => (asks ? this.ask() : this.asking.unsubscribe()));
    });
  }

  /** Puts the question to the cloud now, and goes on until the gateway can be heard. */
  ask(): void {
    this.asking.unsubscribe();
    this.watching.unsubscribe();
    this.asking = new Visit();
    this.put(this.asking);
  }

  /** Whether an alarm is over is told once, and that may be lost: the cloud knows it, too. */
  askWhetherOver(): Observable<unknown> {
    return merge(this.security.readConfig().pipe(take(1)), this.updates.renewWatch());
  }

  /** A question that hangs keeps back neither the next one nor, when it is answered after all, its answer. */
  private put(asking: Visit): void {
    // A phone has few connections to one cloud, and others need them, too.
    const patience = this.isAnswered() === false ? 2 * PATIENCE_MS : PATIENCE_MS;
    this.askIn(patience, asking, () => this.isAnswered.set(false));
    const askedAt = Date.now();
    const answer = this.security.readConfig().pipe(take(1));
    asking.add(
      answer.subscribe((isFresh) => {
        this.isAnswered.set(isFresh);
        // The cloud hears of a change a little late.
        if (isFresh && askedAt - this.openedAt >= POLL_MS) this.isCaughtUp.set(true);
        this.askIn(POLL_MS, asking);
      }),
    );
    this.watch();
  }

  /** The settings of the security mode say nothing of sirens that something else has set off. */
  private watch(): void {
    // At a start the whole home is asked for.
    if (!this.watching.closed || !this.security.reports()) return;
    this.watching = this.updates.renewWatch().subscribe();
  }

  private askIn(ms: number, asking: Visit, before?: () => void): void {
    this.next.unsubscribe();
    this.next = asking.after(ms, () => {
      before?.();
      this.put(asking);
    });
  }

  /** What was told may have changed since. */
  private doubt(): void {
    this.hearAnew();
    this.isAnswered.set(undefined);
  }

  private hearAnew(): void {
    this.heardBefore.set(this.security.reports());
    this.isCaughtUp.set(false);
    this.openedAt = Date.now();
  }

  private onClosed(): void {
    if (this.isResting() || !this.isHeard()) return;
    this.state.confirm();
    this.hearAnew();
    this.isAnswered.set(true);
  }

  private onPause(): void {
    if (this.isFollowing()) this.state.confirm();
    this.pausedAt = Date.now();
    this.isResting.set(true);
  }

  private onResume(): void {
    if (Date.now() - this.pausedAt > LONG_ABSENCE_MS) this.doubt();
    this.isResting.set(false);
  }

  private isLocal = () => ['ws', 'wss'].includes(this.cmd.model());
}
