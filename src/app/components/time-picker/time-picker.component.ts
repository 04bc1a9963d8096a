/*
 * Asks for two numbers on a bottom sheet and hands them back as one text. `show` splits the old
 * time over two signals, keeps the callback and opens the sheet; the wheels read and write these
 * signals. Done joins them again and Clear gives the empty text, both by way of `pick`, while
 * Cancel only hides the sheet. Each `show` replaces the numbers and the callback, so one picker
 * serves one question at a time.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, input, signal } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { WheelComponent } from '../wheel/wheel.component';

/**
 * `max` ends the first wheel only, and gives way to the input of that name; the second wheel runs
 * to 59 in both kinds.
 */
const KINDS = {
  clock: { max: 23, labels: ['scene.hour', 'scene.minute'] },
  duration: { max: 59, labels: ['scene.minute', 'scene.seconds'] },
} as const;

/**
 * A sheet that asks for "HH:mm", or as `kind="duration"` for "mm:ss". A page places one and calls
 * `picker.show('scene.start_time', start(), start.set)`.
 */
@Component({
  selector: 'app-time-picker',
  template: `
    <base-dialog position="bottom" [(visible)]="visible">
      @if (visible()) {
        @let labels = kinds[kind()].labels;
        <h2 class="dialog-header">{{ title() | translate }}</h2>
        <div class="wheels">
          <app-wheel
            [label]="labels[0] | translate"
            [max]="max() ?? kinds[kind()].max"
            [digits]="2"
            [(value)]="first"
          />
          <b aria-hidden="true">:</b>
          <app-wheel [label]="labels[1] | translate" [max]="59" [digits]="2" [(value)]="second" />
        </div>
        <div class="dialog-footer">
          <button type="button" (click)="visible.set(false)">
            {{ 'common.cancel' | translate }}
          </button>
          @if (mayClear()) {
            <button type="button" (click)="pick('')">{{ 'alert.clear' | translate }}</button>
          }
          <button type="button" (click)="onDone()">
            {{ doneLabel() | translate }}
          </button>
        </div>
      }
    </base-dialog>
  `,
  styles: `
    .wheels {
      display: flex;
      padding: 0 22px;
    }

    b {
      display: flex;
      align-items: center;
      align-self: center;
      height: var(--touch);
      background: var(--paper);
      font: var(--text-title);
    }
  `,
  imports: [BaseDialogComponent, TranslatePipe, WheelComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TimePickerComponent {
  readonly kind = input<keyof typeof KINDS>('clock');
  /** The most hours, or minutes of a duration. */
  readonly max = input<number>();
  readonly doneLabel = input('common.complete');
  /** Offers to have no time at all, which is picked as the empty text. */
  readonly mayClear = input(false, { transform: booleanAttribute });

  protected readonly kinds = KINDS;
  protected readonly visible = signal(false);
  protected readonly title = signal('');
  protected readonly first = signal(0);
  protected readonly second = signal(0);
  private onPicked?: (time: string) => void;

  /** @param onPicked isn't called when the user cancels */
  show(title: string, time: string, onPicked: (time: string) => void): void {
    // "07:30" gives 7 and 30. A missing part is undefined and one that is no number is NaN; both
    // become 0 below. A third part is dropped.
    const [first, second] = time.split(':').map(Number);
    this.title.set(title);
    this.first.set(first || 0);
    this.second.set(second || 0);
    this.onPicked = onPicked;
    this.visible.set(true);
  }

  protected onDone(): void {
    const parts = [this.first(), this.second()];
    // 7 and 5 become "07:05".
    this.pick(parts.map((part) => String(part).padStart(2, '0')).join(':'));
  }

  protected pick(time: string): void {
    // The sheet closes first, so that a callback may call `show` for a next question without
    // having that one closed again.
    this.visible.set(false);
    this.onPicked?.(time);
  }
}
