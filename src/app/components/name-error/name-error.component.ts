import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';

/** An `appNameInput`, or a component around one. */
interface NameField {
  error(): string;
  errorId(): string;
}

/** What is wrong with the name in a field, where the page wants it to stand: `<p [appNameError]="field"></p>`. */
@Component({
  selector: '[appNameError]',
  template: '{{ field().error() | translate }}',
  host: { class: 'field-error', role: 'alert', '[id]': 'field().errorId()' },
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NameErrorComponent {
  readonly field = input.required<NameField>({
    alias: 'appNameError',
  });
}
