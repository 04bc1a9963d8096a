/*
 * Builds a timer trigger from a clock time or a sun event with an offset, and from the days on
 * which it repeats. The signals hold the choices; `moment` turns them into the payload that both
 * the wording and the final step use. That step either puts the trigger into the record being
 * edited or carries it on to the choice of a first action.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { TimePickerComponent } from '../../../components/time-picker/time-picker.component';
import { WeekdayChoiceComponent } from '../../../components/weekday-choice/weekday-choice.component';
import { timeText } from '../../../service/intelligent/clock-time';
import { DAY_PRESETS, ONCE } from '../../../service/intelligent/weekdays';
import type { StepPayload, Weekdays } from '../../../service/model/scene';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { EditorPage } from '../editor-page';

const TYPES = [
  { type: 'time', text: 'scene_condition.specific_time' },
  { type: 'sunrise', text: 'scene_condition.sunrise_option' },
  { type: 'sunset', text: 'scene_condition.sunset_option' },
] as const;
type TriggerType = (typeof TYPES)[number]['type'];

/** Minutes from sunrise or sunset. */
const OFFSETS = [0, -15, -30, -45, 15, 30, 45];

/** A trigger at a time of the phone's clock, or of the sun; once, or on some days of the week. */
@Component({
  selector: 'app-condition-timer',
  templateUrl: './condition-timer.component.html',
  styleUrl: './condition-timer.component.scss',
  imports: [ShareModule, ChoiceSheetComponent, TimePickerComponent, WeekdayChoiceComponent],
})
export class ConditionTimerComponent extends EditorPage {
  private readonly texts = inject(TextService);
  private readonly sheet = viewChild.required(ChoiceSheetComponent);

  protected readonly types = TYPES;
  protected readonly triggerType = signal<TriggerType>('time');
  protected readonly time = signal('12:00');
  protected readonly offset = signal(0);
  protected readonly repeat = signal(false);
  /**
   * Kept apart from `repeat`, so switching the repetition off and on again brings back the same
   * days.
   */
  protected readonly days = signal<Weekdays>(DAY_PRESETS.every_day);

  /**
   * A clock time carries no offset. For the sun the event takes the place of the time, as in `{
   * time: 'sunset', offsetMinute: -15 }`.
   */
  private readonly moment = computed<StepPayload>(() => {
    const time = this.triggerType();
    return time === 'time' ? { time: this.time() } : { time, offsetMinute: this.offset() };
  });
  protected readonly text = computed(() => timeText(this.moment(), this.texts));
  /** How many minutes the sun is under the horizon. */
  protected readonly sunk = computed(
    () => this.offset() * (this.triggerType() === 'sunset' ? 1 : -1),
  );

  protected onTriggerTypeChange(type: TriggerType): void {
    // Choosing the same type again keeps the offset; a real change starts from 0.
    if (type !== this.triggerType()) this.offset.set(0);
    this.triggerType.set(type);
  }

  protected openSunOffsetPicker(): void {
    // Each label is worded with its own offset laid over the present one, so the sheet reads just
    // as the page will after the choice.
    const choices = OFFSETS.map((value) => ({
      value,
      label: timeText({ ...this.moment(), offsetMinute: value }, this.texts),
    }));
    this.sheet().show(
      { title: 'scene_condition.select_offset', choices, value: this.offset(), hasCancel: true },
      this.offset.set,
    );
  }

  /** No day at all means once. */
  protected onDays(days: Weekdays = DAY_PRESETS.every_day): void {
    // A chosen day is a 1 in the list. With none, `days` keeps its last value and only the
    // repetition ends. A call without days means every day.
    if (days.includes(1)) this.days.set(days);
    else this.repeat.set(false);
  }

  protected onNextStep(): void {
    const repeat = this.repeat() ? this.days() : ONCE;
    // `oneTime` and `repeat` have to agree. Untouched, the page gives time "12:00" with `oneTime`
    // 1 and `ONCE`; with repetition on, it gives 0 and the chosen days.
    const payload = { ...this.moment(), oneTime: Number(!this.repeat()), repeat };
    const timer = { type: 'timer', payload };
    // A motion with a type means that a record is already being edited, so the trigger goes
    // straight into it.
    if (this.intelligent.getMotion().type) return this.finish(() => this.putCondition(timer));
    // A new automation gets it with its first action.
    this.intelligent.setCondition(timer);
    this.navigator.navigateForward('/scene/action');
  }
}
