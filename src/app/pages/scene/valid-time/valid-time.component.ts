/*
 * Edits the current scene's validTime on signals of its own, filled once from the scene when the
 * page is made. A computed puts them back together into one value, and comparing that with a copy
 * taken at the start tells whether there is unsaved work. Back goes through the unsaved-work
 * guard, which saves by the same method as "OK".
 */
import { Component, computed, inject, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { TimePickerComponent } from '../../../components/time-picker/time-picker.component';
import { WeekdayChoiceComponent } from '../../../components/weekday-choice/weekday-choice.component';
import { IntelligentService } from '../../../service/intelligent.service';
import { ALWAYS, compareTime, minutesOf } from '../../../service/intelligent/clock-time';
import { isEqual } from '../../../utils/is-equal';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { VisitedPage } from '../../share/visited-page';

const DAY = 24 * 60;

/** When the automation in the editor may fire, on the phone's clock. Nothing is kept before "OK". */
@Component({
  selector: 'app-valid-time',
  templateUrl: './valid-time.component.html',
  styleUrl: './valid-time.component.scss',
  imports: [ShareModule, FormsModule, TimePickerComponent, WeekdayChoiceComponent],
})
export class ValidTimeComponent extends VisitedPage {
  private readonly intelligent = inject(IntelligentService);
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => !isEqual(this.chosen(), this.opened),
    save: () => this.onConfirm(),
  });
  private readonly turn = this.intelligent.turn;
  private readonly scene = this.intelligent.getCurrentScene();
  /**
   * A whole-day scene fills the two pickers from ALWAYS, so its own start and end are not read.
   */
  private readonly times = this.scene.validTime.wholeDay ? ALWAYS : this.scene.validTime;

  protected readonly icon = this.scene.icon || 'at-home';
  protected readonly wholeDay = signal(!!this.scene.validTime.wholeDay);
  protected readonly start = signal(this.times.start);
  protected readonly end = signal(this.times.end);
  protected readonly repeat = signal(this.scene.validTime.repeat);
  protected readonly isMorrow = computed(() => compareTime(this.start(), this.end()));

  /**
   * While the whole day is chosen, the picked start and end are left out, so turning those alone
   * counts as no change.
   */
  private readonly chosen = computed(() => {
    const times = this.wholeDay() ? ALWAYS : { wholeDay: 0, start: this.start(), end: this.end() };
    return { ...times, repeat: this.repeat() };
  });
  /**
   * A plain snapshot, not a signal. Field initialisers run from top to bottom, so it must stay
   * below the signals and the computed it reads.
   */
  private readonly opened = this.chosen();

  protected readonly hours = Array.from({ length: 24 }, (_, hour) => hour);
  /** The part of the dial that is lit, in minutes. */
  protected readonly lit = computed(() => {
    const from = minutesOf(this.start());
    // Adding a day before the remainder carries the span over midnight: 22:00 to 06:00 gives (360
    // - 1320 + 1440) % 1440 = 480 minutes. Equal times give 0, which becomes the full day.
    const length = (minutesOf(this.end()) - from + DAY) % DAY || DAY;
    return this.wholeDay() ? { from: 0, length: DAY } : { from, length };
  });

  override onBack(): void {
    this.unsaved.leave(() => this.navigator.pop());
  }

  protected onConfirm(): void {
    this.intelligent.resume(this.turn);
    this.intelligent.changeCurrentScene({ validTime: this.chosen() });
    this.navigator.navigateBack('/scene/detail');
  }
}
