/*
 * Edits a working copy of one timer and writes it only on saving. Entering fills the `timer`
 * signal from the current scene, the pickers change it through `set`, and `onSave` turns it into a
 * form for `writes`. What was there at the first entry stays in `opened` and `begun`: the one
 * decides between edit and add, the other whether leaving would lose work.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { TimePickerComponent } from '../../../components/time-picker/time-picker.component';
import { IntelligentService } from '../../../service/intelligent.service';
import { daysOf, repeatOf } from '../../../service/intelligent/device-timer';
import { getRepeatTimeText } from '../../../service/intelligent/weekdays';
import { type TimerForm, timerForm } from '../../../service/security/guard-records';
import { type LocalTimer, NEW_TIMER } from '../../../service/security/timers';
import { isEqual } from '../../../utils/is-equal';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { GuardShieldComponent } from '../parts/guard-shield.component';
import { ScopeDialogComponent } from '../scope-dialog/scope-dialog.component';
import { SecurityScreen } from '../security-screen';

const RETURN_MS = 2000;

/** One timer: when it arms what, when it disarms, and on which days. The list hands it over as the current scene. */
@Component({
  selector: 'app-timer-detail',
  templateUrl: './timer-detail.component.html',
  styleUrls: ['../_screen.scss', './timer-detail.component.scss'],
  imports: [ShareModule, GuardShieldComponent, ScopeDialogComponent, TimePickerComponent],
})
export class TimerDetailComponent extends SecurityScreen {
  private readonly intelligent = inject(IntelligentService);
  /**
   * All of these are functions, so they are read at the time of leaving; `begun` has no value yet
   * when this field is set up. Once `isDone` is set, the page closes without counting as changed.
   */
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => !this.isDone() && !isEqual(this.timer(), this.begun),
    save: () => this.onSave(),
  });
  private readonly picker = viewChild.required(TimePickerComponent);
  private readonly scopeDialog = viewChild.required(ScopeDialogComponent);

  private readonly turn = this.intelligent.turn;
  readonly timer = signal(NEW_TIMER);
  /**
   * The stored form as first found. It stays undefined for a new timer, and then saving adds
   * instead of edits.
   */
  private opened?: TimerForm;
  /** What the user has started with; the days are chosen on another page. */
  private begun?: LocalTimer;
  /** The page is about to close: a second tap would add the timer again. */
  protected readonly isDone = signal(false);
  protected readonly repeatText = computed(() =>
    getRepeatTimeText(repeatOf(this.timer().days), this.texts),
  );
  protected readonly rangeText = computed(() => this.security.getRangeText(this.timer().rangeID));
  protected readonly isRangeGone = computed(() => this.isEmptyRange(this.timer().rangeID));

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.intelligent.resume(this.turn);
    const scene = this.intelligent.getCurrentScene();
    // This runs again on the way back from the page of the days. The times and the range then come
    // from the user's own copy, and only the id, the switch and the days from the scene. A scene
    // without `enable` counts as switched on.
    const values = this.begun ? this.timer() : this.security.getSecurityAutomationDetail(scene);
    this.timer.set({
      ...values,
      timerId: scene.id,
      enable: scene.enable !== 0,
      days: daysOf(scene),
    });
    // Back from the page of the days, the user's own changes are in it already.
    this.opened ??= this.records.timers.list().find(({ id }) => id && id === scene.id);
    // Kept from the first entry only, so days that were changed meanwhile differ from it and count
    // as unsaved.
    this.begun ??= this.timer();
  }

  override onBack(): void {
    this.unsaved.leave(() => super.onBack());
  }

  protected onSelectTime(field: 'securityTime' | 'withdrawTime', title: string): void {
    this.picker().show(title, this.timer()[field] || '12:00', (time) =>
      this.set({ [field]: time }),
    );
  }

  protected onSelectScope(): void {
    const active = Number(this.timer().rangeID);
    void this.scopeDialog().show((rangeID) => this.set({ rangeID }), { active });
  }

  protected onEditRepeatTime(): void {
    this.navigator.navigateForward('/scene/panel_repeat');
  }

  onSave(): void {
    const { securityTime, withdrawTime } = this.timer();
    // Two unset times are equal too, hence the two messages: 22:00 twice gives the first, nothing
    // twice the second. A single unset time passes, for a timer that only arms or only disarms.
    if (securityTime === withdrawTime) {
      return this.toast.showErrorToast(
        securityTime ? 'security_timer_same_time' : 'security_timer_empty_time',
      );
    }
    const { timers } = this.records;
    const now = timerForm(this.timer());
    const { opened } = this;
    void this.save(
      opened ? 'edit' : 'add',
      opened
        ? this.writes.edit(this.visit, timers, { opened, now })
        : this.writes.add(this.visit, timers, now, { draft: this }),
    );
  }

  onDelete(): void {
    void this.save(
      'delete',
      this.writes.delete(this.visit, this.records.timers, this.timer().timerId),
    );
  }

  private set(change: Partial<LocalTimer>): void {
    this.timer.update((timer) => ({ ...timer, ...change }));
  }

  private async save(action: 'add' | 'edit' | 'delete', write: Promise<unknown>): Promise<void> {
    // Without a success the page stays open with the user's values, so that saving can be tried
    // again.
    if (!(await write) || this.visit.closed) return;
    this.isDone.set(true);
    this.toast.showSuccessMessageToast(action);
    this.leadOn(RETURN_MS);
  }
}
