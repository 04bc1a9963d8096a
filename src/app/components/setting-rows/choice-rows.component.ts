import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  type TemplateRef,
  input,
  viewChildren,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import type { SelectDialogItem } from '../../service/select-dialog.service';
import { IconComponent } from '../icon/icon.component';
import type { Setting } from './setting';

export interface Choice<T> extends SelectDialogItem<T> {
  /** Stands on a tile before the words. */
  icon?: string;
}

let groups = 0;

/**
 * A group of rows of which one is marked: `<app-choice-rows label="…" [choices]="LEVELS" [setting]="level" />`.
 */
@Component({
  selector: 'app-choice-rows',
  templateUrl: './choice-rows.component.html',
  styleUrl: './choice-rows.component.scss',
  imports: [NgTemplateOutlet, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChoiceRowsComponent<T> {
  /** What is chosen here, for those who don't see the page. */
  readonly label = input.required<string>();
  readonly choices = input.required<readonly Choice<T>[]>();
  readonly setting = input.required<Setting<T>>();
  /** Drawn before each, for its value: `<ng-template let-value>`. */
  readonly picture = input<TemplateRef<{ $implicit: T }>>();

  protected readonly name = `choice-${++groups}`;
  private readonly marks = viewChildren<ElementRef<HTMLInputElement>>('mark');

  /** Also for the marked row: the setting decides whether that is sent again. */
  protected choose(value: T): void {
    const setting = this.setting();
    setting.set(value);
    // The browser has moved the mark, also when the setting stays as it was.
    this.marks().forEach(({ nativeElement }, index) => {
      nativeElement.checked = this.choices()[index]?.value === setting();
    });
  }
}
