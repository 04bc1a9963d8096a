import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { Observable, merge } from 'rxjs';
import { TimePickerComponent } from '../../../components/time-picker/time-picker.component';
import { CmdMgrEvent, CmdShadowEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { daysOf, repeatOf } from '../../../service/intelligent/device-timer';
import { getRepeatTimeText } from '../../../service/intelligent/weekdays';
import { type ReplyEvent, reportedIn } from '../../../service/model/reply-event';
import type { Result } from '../../../service/model/result';
import { type LocalTimer, NEW_TIMER, storedTimer } from '../../../service/security/timers';
import { ShareModule } from '../../share/share.module';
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
  private readonly bus = inject(EventBusService);
  private readonly intelligent = inject(IntelligentService);
  private readonly picker = viewChild.required(TimePickerComponent);
  private readonly scopeDialog = viewChild.required(ScopeDialogComponent);

  readonly timer = signal(NEW_TIMER);
  /** The page is about to close: a second tap would add the timer again. */
  protected readonly isDone = signal(false);
  protected readonly repeatText = computed(() =>
    getRepeatTimeText(repeatOf(this.timer().days), this.texts),
  );
  protected readonly rangeText = computed(() => this.security.getRangeText(this.timer().rangeID));
  protected readonly isRangeValid = computed(() =>
    this.security.isValidRange(this.timer().rangeID, this.uiData.getRoster()),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const scene = this.intelligent.getCurrentScene();
    const values =
      this.security.getTimerDetail() ?? this.security.getSecurityAutomationDetail(scene);
    this.timer.set({
      ...values,
      timerId: scene.id,
      enable: scene.enable !== 0,
      days: daysOf(scene),
    });
  }

  protected onSelectTime(field: 'securityTime' | 'withdrawTime', title: string): void {
    this.picker().show(title, this.timer()[field] || '12:00', (time) =>
      this.set({ [field]: time }),
    );
  }

  protected onSelectScope(): void {
    const active = Number(this.timer().rangeID);
    this.scopeDialog().show((rangeID) => this.set({ rangeID }), { active });
  }

  protected onEditRepeatTime(): void {
    this.security.setTimerDetail(this.timer());
    this.navigator.navigateForward('/scene/panel_repeat');
  }

  onSave(): void {
    const { timerId, securityTime, withdrawTime } = this.timer();
    if (securityTime === withdrawTime) {
      return this.toast.showErrorToast(
        securityTime ? 'security_timer_same_time' : 'security_timer_empty_time',
      );
    }
    const fields = storedTimer(this.timer(), this.texts);
    if (timerId) this.send('edit', this.cloud.editTimerSecurity(this.homeId, timerId, ...fields));
    else this.send('add', this.cloud.addTimerSecurity(this.homeId, ...fields));
  }

  onDelete(): void {
    this.send('delete', this.cloud.deleteTimerSecurity(this.homeId, this.timer().timerId));
  }

  private set(change: Partial<LocalTimer>): void {
    this.timer.update((timer) => ({ ...timer, ...change }));
  }

  private send(action: 'add' | 'edit' | 'delete', request: Observable<Result | null>): void {
    this.change({
      effect: merge(this.consent(request), this.reports()),
      done: () => {
        this.isDone.set(true);
        this.toast.showSuccessMessageToast(action);
        this.visit.after(RETURN_MS, () => this.onBack());
      },
    });
  }

  /** The gateway tells of its scenes or automations, by whichever road. It has numbers of its own for timers. */
  private reports(): Observable<void> {
    return new Observable((receiver) => {
      const onShadow = ({ data }: ReplyEvent) => {
        const reported = reportedIn(data);
        if (reported['scene'] || reported['automation']) receiver.next();
      };
      receiver.add(this.bus.subscribe(CmdShadowEvent.UpdateAccepted, onShadow));
      receiver.add(this.bus.subscribe(CmdMgrEvent.AutomationReport, () => receiver.next()));
    });
  }
}
