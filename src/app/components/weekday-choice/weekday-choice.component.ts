import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  inject,
  input,
  model,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import {
  DAYS,
  DAY_PRESETS,
  type DayPreset,
  ONCE,
  dayNames,
  presetOf,
} from '../../service/intelligent/weekdays';
import type { Weekdays } from '../../service/model/scene';
import { TextService } from '../../service/text.service';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';

let lastGroup = 0;

/**
 * On which days: rows for a group, with the dialog for days of one's own choice.
 * `<section class="group"><app-weekday-choice [(days)]="repeat" /></section>`
 */
@Component({
  selector: 'app-weekday-choice',
  templateUrl: './weekday-choice.component.html',
  styleUrl: './weekday-choice.component.scss',
  imports: [BaseDialogComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { role: 'radiogroup' },
})
export class WeekdayChoiceComponent {
  readonly days = model.required<Weekdays>();
  /** For timers: no day at all may be confirmed, and gives `ONCE`. */
  readonly mayBeOnce = input(false, { transform: booleanAttribute });
  /** "Once" has a row of its own. */
  readonly onceRow = input(false, { transform: booleanAttribute });

  /** The dialog was closed without a choice; `days` is as before. */
  readonly dismissed = output();

  private readonly texts = inject(TextService);
  protected readonly group = `weekdays-${++lastGroup}`;
  protected readonly week = DAYS;
  protected readonly presets = Object.keys(DAY_PRESETS) as DayPreset[];
  protected readonly chosen = computed(() =>
    this.days().includes(-1) ? 'once' : (presetOf(this.days()) ?? 'customize'),
  );
  protected readonly customText = computed(() =>
    this.chosen() === 'customize' ? dayNames(this.days(), this.texts) : '',
  );

  protected readonly isOpen = signal(false);
  protected readonly ticks = signal<Weekdays>([]);
  protected readonly isDayChecked = computed(() => this.ticks().includes(1));

  protected choose(choice: DayPreset | 'once'): void {
    this.days.set(choice === 'once' ? ONCE : DAY_PRESETS[choice]);
  }

  /** The row is chosen only once its days are. */
  protected onCustomize(tap: Event): void {
    tap.preventDefault();
    const isCustom = this.chosen() === 'customize';
    this.ticks.set(DAYS.map((_, day) => Number(isCustom && !!this.days()[day])));
    this.isOpen.set(true);
  }

  protected toggle(day: number): void {
    this.ticks.update((ticks) => ticks.with(day, 1 - ticks[day]));
  }

  protected onCircleConfirm(): void {
    this.isOpen.set(false);
    this.days.set(this.isDayChecked() ? this.ticks() : ONCE);
  }

  protected onCircleCancel(): void {
    this.isOpen.set(false);
    this.dismissed.emit();
  }
}
