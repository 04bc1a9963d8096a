import { Directive, inject, signal } from '@angular/core';
import { type Observable, Subscription } from 'rxjs';
import type { Setting } from '../../../components/setting-rows/setting';
import { HttpApiService } from '../../../service/api/http-api.service';
import { setInCloud } from '../../../service/api/set-in-cloud';
import { type Result, isFresh } from '../../../service/model/result';
import { showFailure } from '../../share/show-failure';
import { SettingsPage } from '../settings-frame/settings-page';

/** Too many alarms were raised: the cloud calls nobody until next month. */
const LOCKED = 1204;

/** The settings of an alarm for which the cloud calls people, and which it keeps and switches. */
@Directive()
export abstract class CallingAlarmPage<Alarm> extends SettingsPage {
  protected readonly cloud = inject(HttpApiService);
  /** Nothing until the cloud has told. */
  protected readonly isOn = signal<boolean | undefined>(undefined);
  private switching = Subscription.EMPTY;

  readonly loading = signal(true);
  /** A read of this visit has failed: what is shown is old, or missing. */
  readonly isUnread = signal(false);
  readonly areContactsKnown = signal(false);
  readonly duressAlarmDisable = signal(false);
  /** It moves only on the cloud's word: nobody must rely on an alarm that isn't there. */
  readonly alertSwitch: Setting<boolean> = Object.assign(() => this.isOn(), {
    set: (on: boolean) => this.onChange(on),
  });

  onRetry(): void {
    this.onEnter();
  }

  protected abstract readAlarm(): Observable<Result<Alarm> | null>;

  /**
   * A reply that was kept comes only to a page that has nothing else to show.
   * @param isQuiet nothing is asked because of it
   */
  protected abstract onLoaded(alarm: Alarm, isQuiet: boolean): void;

  protected abstract saveSwitch(on: boolean): Observable<Result<Alarm> | null>;

  protected abstract onSwitched(on: boolean, answer: Alarm): void;

  protected override onEnter(): void {
    this.isUnread.set(false);
    this.visit.add(
      this.toast.waitFor(this.readAlarm(), { canLeave: true }).subscribe((reply) => {
        const isNew: boolean = isFresh(reply);
        const isFirst = !this.areContactsKnown();
        if (reply?.code === 200 && (isNew || isFirst)) this.onLoaded(reply.body, !isNew);
        if (!isNew) this.onFailure(reply);
        if (!isNew && reply?.code !== LOCKED) this.isUnread.set(true);
        this.loading.set(false);
      }),
    );
  }

  protected override onReload(): void {
    const { switching } = this;
    this.visit.add(
      this.readAlarm().subscribe((reply) => {
        // It may have been asked for before the user switched.
        if (!isFresh(reply) || !switching.closed || switching !== this.switching) return;
        this.isUnread.set(false);
        this.onLoaded(reply.body, true);
      }),
    );
  }

  /** Its failure is told also after the page was left. */
  private onChange(on: boolean): void {
    // Until the cloud has answered, the switch stands still, and another tap would ask for the same.
    if (this.duressAlarmDisable() || !this.switching.closed) return;
    this.switching = setInCloud(() => this.saveSwitch(on)).subscribe((reply) => {
      if (reply?.code === 200) this.onSwitched(on, reply.body);
      else this.onFailure(reply);
    });
  }

  private onFailure(reply: Result | null): void {
    const isLocked = reply?.code === LOCKED;
    if (isLocked) this.duressAlarmDisable.set(true);
    // The page says so itself. A reply that was kept stands for a cloud that didn't answer.
    if (!isLocked || this.visit.closed) showFailure(this.toast, reply?.code === 200 ? null : reply);
  }
}
