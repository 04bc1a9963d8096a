/*
 * Passes a completed code to the check function of the parent and emits the body of a successful
 * reply through accepted. It knows nothing of what the code is for: the type parameter lets each
 * page bring its own question and result. While a reply is awaited, buttonDisable shows the
 * spinner. A failure hides it again and leaves the field ready for another code.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type OnDestroy,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import type { Subscription } from 'rxjs';
import { SpinnerComponent } from '../../../../components/spinner/spinner.component';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { LogService } from '../../../../service/log.service';
import type { Result } from '../../../../service/model/result';
import type { Visit } from '../../../../utils/visit';
import { VerificationCodeInputComponent } from '../../../../components/verification-code-input/verification-code-input.component';
import type { Reply } from './replies';
import { showFailure } from '../../../share/show-failure';

const WRONG_CODE = 604;

/** Asks for the code that was sent by SMS, and the cloud what it thinks of it. */
@Component({
  selector: 'app-sms-code-step',
  template: `
    <verification-code-input
      inputContent="verificationCode"
      [inputTips]="inputTips()"
      (enterComplete)="verificationCodeComplete($event)"
    />
    @if (buttonDisable()) {
      <app-spinner />
    }
  `,
  styles: `
    :host {
      display: block;
      padding-top: 28px;
    }
    app-spinner {
      display: block;
      margin: var(--space-4) auto;
      color: var(--link);
    }
  `,
  imports: [SpinnerComponent, VerificationCodeInputComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SmsCodeStepComponent<T> implements OnDestroy {
  /** The page's own question about the code. */
  readonly check = input.required<(code: string) => Reply<T>>();
  /**
   * Closing it ends the question, even if this component is still there.
   */
  readonly visit = input.required<Visit>();
  /** What the cloud gives for the right code. */
  readonly accepted = output<T>();

  private readonly log = inject(LogService);
  private readonly toast = inject(CustomToastService);
  private question?: Subscription;

  protected readonly inputTips = signal('enter_verification_code');
  protected readonly buttonDisable = signal(false);

  ngOnDestroy(): void {
    this.question?.unsubscribe();
  }

  /** The answer to an earlier code no longer counts. */
  protected verificationCodeComplete(code: string): void {
    // Without this, a late reply to the first code could sign in or show an error while the second
    // is being checked.
    this.question?.unsubscribe();
    this.inputTips.set('enter_verification_code');
    this.buttonDisable.set(true);
    // The first pair of brackets reads the input signal, the second calls the function found in
    // it.
    this.question = this.check()(code).subscribe((reply) => this.onReply(reply));
    this.visit().add(this.question);
  }

  private onReply(reply: Result<T> | null): void {
    this.log.log('SmsCodeStepComponent reply', reply?.code);
    // The spinner is left on after a success, since the parent goes on from here, perhaps with
    // further calls.
    if (reply?.code === 200) {
      this.accepted.emit(reply.body);
      return;
    }
    this.buttonDisable.set(false);
    // A 604 changes the text at the field. Anything else, a null included, says nothing about the
    // code and becomes a notice.
    if (reply?.code === WRONG_CODE) this.inputTips.set('verification_code_error');
    else showFailure(this.toast, reply);
  }
}
