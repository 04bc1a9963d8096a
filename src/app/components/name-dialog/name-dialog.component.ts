import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  afterRenderEffect,
  booleanAttribute,
  input,
  model,
  output,
  viewChild,
} from '@angular/core';
import { NameInputDirective } from '../../directive/name-input.directive';
import { TranslatePipe } from '../../pipes/translate.pipe';
import type { NameKind } from '../../utils/input-rules';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';

/** Asks for one name. It stays open after "OK": the page closes it once the name is taken. Texts are keys. */
@Component({
  selector: 'app-name-dialog',
  templateUrl: './name-dialog.component.html',
  styles: `
    .field {
      margin: var(--space-3) 22px 0;
      padding: 0 var(--space-3);
      font-size: calc(16 * var(--pt));
    }
    input {
      text-overflow: ellipsis;
    }
  `,
  imports: [BaseDialogComponent, NameInputDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NameDialogComponent {
  readonly visible = model(false);
  readonly name = model('');
  readonly kind = input.required<NameKind>();
  readonly heading = input.required<string>();
  readonly hint = input('');
  readonly placeholder = input('');
  readonly confirmText = input('confirm');
  /** The name is the app's own: typing takes its place. */
  readonly isProposed = input(false, { transform: booleanAttribute });
  readonly confirmed = output();

  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');

  constructor() {
    afterRenderEffect(() => {
      const field = this.field()?.nativeElement;
      // After the dialog's frame has taken the focus for itself.
      if (!field) return;
      queueMicrotask(() => {
        field.focus();
        if (this.isProposed()) field.select();
      });
    });
  }
}
