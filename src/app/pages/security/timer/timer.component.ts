/*
 * Lists the stored timers and lets the user switch, open or add one. The list is computed from
 * what the service holds, overlaid with the switches in `moved`, so a switch keeps its new
 * position while its write is on the way. Each entry clears the current scene and reads anew, and
 * so does, quietly, each message of the app that a scene was added, updated or deleted.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IntelligentService } from '../../../service/intelligent.service';
import { compareTime } from '../../../service/intelligent/clock-time';
import { repeatOf } from '../../../service/intelligent/device-timer';
import { getRepeatTimeText } from '../../../service/intelligent/weekdays';
import type { TimerForm } from '../../../service/security/guard-records';
import {
  type LocalTimer,
  NEW_TIMER,
  hasConflict,
  localTimer,
  timerScene,
} from '../../../service/security/timers';
import { ShareModule } from '../../share/share.module';
import { showFailure } from '../../share/show-failure';
import { GuardTroubleComponent } from '../parts/guard-trouble.component';
import { SecurityScreen } from '../security-screen';

const MOST_TIMERS = 5;

/** The timers that arm and disarm the home. */
@Component({
  selector: 'app-security-timer',
  templateUrl: './timer.component.html',
  styleUrls: ['../_screen.scss', '../../../../theme/_caution.scss', './timer.component.scss'],
  imports: [ShareModule, GuardTroubleComponent],
})
export class TimerComponent extends SecurityScreen {
  private readonly intelligent = inject(IntelligentService);
  /** The switches that were moved and wait for the cloud, by the id of their timer. */
  private readonly moved = signal<Readonly<Partial<Record<string, boolean>>>>({});

  readonly timers = computed(() => {
    return this.security.getSecurityTimers().map((stored) => {
      const timer = localTimer(stored);
      const { timerId, enable, days, securityTime, withdrawTime } = timer;
      // The overlay is joined with `??`, so a waiting "off" counts as well, and only undefined
      // falls back to the stored value.
      return {
        ...timer,
        enable: this.moved()[timerId] ?? enable,
        displayName: getRepeatTimeText(repeatOf(days), this.texts),
        isRangeGone: !!stored.rangeId && this.isEmptyRange(stored.rangeId),
        endsNextDay: !!securityTime && compareTime(securityTime, withdrawTime),
      };
    });
  });
  /**
   * Works on the overlaid list, so a switch that still waits is already reckoned with. The inner
   * name is the imported function, not this field.
   */
  protected readonly hasConflict = computed(() => hasConflict(this.timers()));
  /**
   * With four timers another may be added, with five no more.
   */
  protected readonly mayAdd = computed(() => this.timers().length < MOST_TIMERS);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.intelligent.cleanScene();
    this.load();
    const changes = this.heard('add_scene', 'update_scene', 'delete_scene');
    this.visit.add(changes.subscribe(() => this.load(true)));
  }

  /** The editor writes a timer whole, so it gets none that may be old. */
  protected onEditTimer(timer: LocalTimer = NEW_TIMER): void {
    if (timer.timerId && this.reading() !== 'fresh') return showFailure(this.toast, null);
    this.intelligent.setCurrentScene(timerScene(timer));
    this.navigator.navigateForward('/security/timer-detail');
  }

  /** One change at a time for each timer. Its failure is told also after the page was left. */
  protected async onToggleAuto({ timerId }: LocalTimer, box: HTMLInputElement): Promise<void> {
    const waiting = this.moved()[timerId];
    if (waiting !== undefined) {
      // The browser has already flipped the box by this tap, so it is put back to the value that
      // is being written.
      box.checked = waiting;
      return;
    }
    const enable = box.checked;
    this.moved.update((moved) => ({ ...moved, [timerId]: enable }));
    const { timerSwitches } = this.records;
    const change = (timer: TimerForm) => ({ ...timer, enable });
    await this.writes.change(this.visit, timerSwitches, timerId, change, { notice: false });
    // Set to undefined whether the write succeeded or not, which hands the switch back to the
    // stored value.
    this.moved.update((moved) => ({ ...moved, [timerId]: undefined }));
    const now = this.timers().find((timer) => timer.timerId === timerId);
    // The box is set by hand, as the tap had changed it outside the list: if a timer was switched
    // on but the list still says off, it goes back to off. If the timer is gone, the tapped value
    // stays.
    box.checked = now?.enable ?? enable;
  }
}
