/*
 * Asks for one of a list of choices in a bottom dialog and emits the value of the one taken.
 * `show()` sets the place and then makes the dialog visible. The wheel exists only while the
 * dialog is visible, so it starts at that place, and it writes its turns back into it. The cancel
 * button just hides the dialog, and `picked` stays silent.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import type { PickerItem } from '../../service/select-dialog.service';
import { TextService } from '../../service/text.service';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { WheelComponent } from '../wheel/wheel.component';

/**
 * A sheet with one wheel of choices:
 * `<app-wheel-picker #picker label="…" [choices]="LEVELS" (picked)="set($event)" />`, and `picker.show()`.
 */
@Component({
  selector: 'app-wheel-picker',
  template: `
    <base-dialog position="bottom" [(visible)]="visible">
      @if (visible()) {
        <h2 class="dialog-header">{{ label() | translate }}</h2>
        <app-wheel
          [label]="label() | translate"
          [max]="words().length - 1"
          [words]="words()"
          [(value)]="place"
        />
        <div class="dialog-footer">
          <button type="button" (click)="visible.set(false)">{{ 'cancel' | translate }}</button>
          <button type="button" (click)="onDone()">{{ done() | translate }}</button>
        </div>
      }
    </base-dialog>
  `,
  styles: 'app-wheel { flex: none; margin: 0 22px; }',
  imports: [BaseDialogComponent, TranslatePipe, WheelComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WheelPickerComponent<T> {
  private readonly texts = inject(TextService);

  readonly label = input.required<string>();
  readonly choices = input.required<readonly PickerItem<T>[]>();
  readonly done = input('confirm');
  readonly picked = output<T>();

  protected readonly visible = signal(false);
  protected readonly place = signal(0);
  /**
   * Index for index the same as `choices`: the wheel knows only numbers, and `onDone` looks its
   * number up there.
   */
  protected readonly words = computed(() =>
    this.choices().map(({ label }) => this.texts.get(label)),
  );

  /** Opens at this choice, else at the first. */
  show(at?: T): void {
    // When no value matches, `findIndex` gives -1, which lies below the wheel's lowest number; the
    // maximum makes that 0.
    this.place.set(
      Math.max(
        0,
        this.choices().findIndex(({ value }) => value === at),
      ),
    );
    this.visible.set(true);
  }

  protected onDone(): void {
    this.visible.set(false);
    this.picked.emit(this.choices()[this.place()].value);
  }
}
