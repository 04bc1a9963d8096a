import { ChangeDetectionStrategy, Component, booleanAttribute, input, output } from '@angular/core';
import { CodeBoxesComponent } from '../verification-code/code-boxes.component';

/** Six boxes for the password of a lock. */
@Component({
  selector: 'app-verification-code-six',
  template: `
    <app-code-boxes
      class="six"
      [digits]="6"
      [showPassword]="showPassword()"
      [label]="label()"
      (codeChange)="onCodeChange($event)"
    />
  `,
  imports: [CodeBoxesComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VerificationCodeSixComponent {
  /** Otherwise each digit shows as "*". */
  readonly showPassword = input(true, { transform: booleanAttribute });
  /** What a screen reader calls the field; needed where a page has two of them. */
  readonly label = input<string>();
  /** The digits typed so far, unless they are the ones sent before. */
  readonly inputChange = output<string>();

  private lastCode = '';

  protected onCodeChange(code: string): void {
    if (code) {
      if (code === this.lastCode) return;
      this.lastCode = code;
    }
    this.inputChange.emit(code);
  }
}
