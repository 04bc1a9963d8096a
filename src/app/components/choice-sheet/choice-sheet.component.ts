import { ChangeDetectionStrategy, Component, computed, signal } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import type { PickerItem } from '../../service/select-dialog.service';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';

export interface SheetChoice<T> extends Omit<PickerItem<T>, 'disabled'> {
  /** Stands small before the words. */
  tag?: string;
  /** Stands at the end: what is wrong with it. */
  note?: string;
  /** It takes something away. */
  isDanger?: boolean;
}

/** Its texts are keys of the text tables, or plain texts. */
export interface SheetRequest<T> {
  title?: string;
  /** The title is a name that somebody gave, and shown as it is. */
  isTitleName?: boolean;
  hint?: string;
  choices: readonly SheetChoice<T>[];
  /** The one that is marked. Without this field, the rows have no marks. */
  value?: T;
  hasCancel?: boolean;
}

/**
 * A sheet on which one tap chooses and closes. A page places one, `<app-choice-sheet #sheet />`, and calls
 * `sheet.show({ title, choices, value: mode() }, mode.set)`.
 */
@Component({
  selector: 'app-choice-sheet',
  templateUrl: './choice-sheet.component.html',
  styleUrl: './choice-sheet.component.scss',
  imports: [BaseDialogComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChoiceSheetComponent {
  protected readonly asked = signal<(SheetRequest<unknown> & { hasMarks: boolean }) | null>(null);
  private onPicked?: (value: never) => void;

  /** Where there is only one thing to do, that says what the sheet is for. */
  protected readonly name = computed(() => {
    const request = this.asked();
    return request?.hint ?? request?.choices[0]?.label ?? '';
  });
  readonly isOpen = computed(() => !!this.asked());

  /** @param onPicked isn't called when the user cancels */
  show<T>(request: SheetRequest<T>, onPicked: (value: T) => void): void {
    this.onPicked = onPicked;
    this.asked.set({ ...request, hasMarks: 'value' in request });
  }

  protected choose(value: unknown): void {
    this.asked.set(null);
    this.onPicked?.(value as never);
  }
}
