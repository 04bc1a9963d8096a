import { ChangeDetectionStrategy, Component, booleanAttribute, input, output } from '@angular/core';
import { CodeBoxesComponent } from './code-boxes.component';

/** Four boxes for a code or a PIN: `<app-verification-code (inputChange)="code = $event" />`. */
@Component({
  selector: 'app-verification-code',
  template: `
    <app-code-boxes
      [digits]="4"
      [showPassword]="showPassword()"
      [label]="label()"
      (codeChange)="onCodeChange($event)"
    />
  `,
  imports: [CodeBoxesComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VerificationCodeComponent {
  /** Otherwise each digit shows as "*". */
  readonly showPassword = input(true, { transform: booleanAttribute });
  /** What a screen reader calls the field; needed where a page has two of them. */
  readonly label = input<string>();
  /** The digits typed so far. The same complete code is not sent twice in a row. */
  readonly inputChange = output<string>();

  private lastCode = '';

  protected onCodeChange(code: string): void {
    if (code.length === 4 && code === this.lastCode) return;
    if (code.length >= 3) this.lastCode = code;
    this.inputChange.emit(code);
  }
}
