import { Injectable, computed, inject, signal } from '@angular/core';
import { HomeService } from '../home.service';
import { IN_ALARM } from '../model/security';
import { GuardState } from './guard-state';
import { HomeGuard } from './home-guard';

interface Alarm {
  /** The armed home has gone off. Otherwise sirens sound that something else has set off. */
  isSecurity: boolean;
  /** The devices that it comes from. */
  sources: readonly string[];
  /** Another alarm has another one. */
  key: string;
}

/** What the user has done with an alarm. */
interface Answer {
  /** "failed": he wanted to stop it, and it goes on. */
  how: 'ignored' | 'stopped' | 'failed';
  homeId: string | null;
  at: number;
  /** The trip that it was about. */
  alarm?: number;
  reason?: string;
  sirens: readonly string[];
}

/** An alarm that was ignored so long ago is told again when the home is looked at anew. */
const IGNORED_MS = 10_000;
/** By then the home has told of its end. After a sleep, the same sensor has tripped anew. */
const STOPPED_MS = 20_000;

/** Whether there is an alarm, out of all that is known of the home, and whether the user has seen to it. */
@Injectable({ providedIn: 'root' })
export class HomeAlarm {
  private readonly home = inject(HomeService);
  private readonly guard = inject(GuardState);
  private readonly known = inject(HomeGuard);
  private readonly answer = signal<Answer | undefined>(undefined);

  private readonly sirens = computed(() => this.home.getAudibleInAlarm().map(({ id }) => id));

  readonly current = computed<Alarm | undefined>(() => {
    const { status, reason = '' } = this.guard.told() ?? {};
    // One from another day is told only when nobody can say whether it has ended.
    if (status === IN_ALARM && (this.guard.isOfNow() || this.known.trouble())) {
      return { isSecurity: true, sources: reason ? [reason] : [], key: `security ${reason}` };
    }
    const sources = this.sirens();
    return sources.length
      ? { isSecurity: false, sources, key: `sirens ${sources.join()}` }
      : undefined;
  });

  /** The one that the user has still to see to. */
  readonly open = computed(() => {
    const alarm = this.current();
    return this.hasFailed() || !this.isAnswered() ? alarm : undefined;
  });
  /** This alarm was to be stopped, and nobody has heard it. */
  readonly hasFailed = computed(() => this.answer()?.how === 'failed' && this.isAnswered());

  ignore = () => this.take('ignored');
  /** Until the home tells that it is over, or `fail` gives that up. */
  stop = () => this.take('stopped');
  fail = () => this.take('failed');
  isStopping = () => !!this.current() && this.answer()?.how === 'stopped';
  reopen = () => this.answer.set(undefined);

  /** The home was looked at anew: this may be another alarm than the one that was ignored. */
  remind(): void {
    const answer = this.answer();
    if (answer?.how === 'ignored' && Date.now() - answer.at > IGNORED_MS) this.reopen();
  }

  private take(how: Answer['how']): void {
    const { alarm, reason } = this.guard.told() ?? {};
    const homeId = this.home.getHomeId();
    this.answer.set({ how, homeId, at: Date.now(), alarm, reason, sirens: this.sirens() });
  }

  private isAnswered(): boolean {
    const [current, answer] = [this.current(), this.answer()];
    return !!current && !!answer && this.isMeant(current, answer);
  }

  private isMeant({ isSecurity, sources }: Alarm, answer: Answer): boolean {
    const { how, homeId, at, alarm, reason, sirens } = answer;
    if (homeId !== this.home.getHomeId()) return false;
    if (!isSecurity) return sources.every((id) => sirens.includes(id));
    const told = this.guard.told();
    // A sensor that trips once more is heard again, but not while the home is being told to stop.
    if (how === 'ignored') return told?.alarm === alarm;
    return told?.reason === reason && (how === 'failed' || Date.now() - at < STOPPED_MS);
  }
}
