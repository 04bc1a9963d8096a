import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  Injector,
  type OnChanges,
  type SimpleChanges,
  afterNextRender,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, of } from 'rxjs';
import { CodeBoxesComponent } from '../verification-code/code-boxes.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { CustomToastService } from '../../service/custom-toast.service';
import { LogService } from '../../service/log.service';
import type { Result } from '../../service/model/result';
import { UserService } from '../../service/user.service';

const WAIT = 60;

/**
 * Asks for the code that the cloud sends by SMS to `phoneNumber` of `UserService`, and sends it for
 * that as soon as `inputContent` becomes "verificationCode". The page checks the code, and says by
 * `inputTips` when it was wrong.
 */
@Component({
  selector: 'verification-code-input',
  templateUrl: './verification-code-input.component.html',
  styleUrl: './verification-code-input.component.scss',
  imports: [CodeBoxesComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VerificationCodeInputComponent implements OnChanges {
  /** The page's step. */
  readonly inputContent = input<string>();
  /** The text under the boxes, a key of the "login" texts. */
  readonly inputTips = input('your_phone_number');
  /** The four digits. */
  readonly enterComplete = output<string>();

  private readonly user = inject(UserService);
  private readonly toast = inject(CustomToastService);
  private readonly log = inject(LogService);
  private readonly injector = inject(Injector);
  private readonly destroyed = inject(DestroyRef);
  private readonly boxes = viewChild.required(CodeBoxesComponent);

  /** The page's tip until the digits change; then the page may give a new one. */
  protected readonly tip = linkedSignal(this.inputTips);
  protected readonly code = signal('');
  protected readonly seconds = signal(WAIT);
  protected readonly canRefreshCode = signal(false);
  private lastCode = '';
  private codeInterval?: ReturnType<typeof setInterval>;

  constructor() {
    this.destroyed.onDestroy(() => clearInterval(this.codeInterval));
  }

  ngOnChanges({ inputContent }: SimpleChanges<VerificationCodeInputComponent>): void {
    if (!inputContent) return;
    this.reEnter();
    if (this.inputContent() === 'verificationCode') this.sendVerificationCode();
  }

  protected onKeyPress(code: string): void {
    this.tip.set('enter_verification_code');
    if (code.length < 3) return;
    const repeated = code === this.lastCode;
    this.lastCode = code;
    if (code.length === 4 && !repeated) this.enterComplete.emit(code);
  }

  protected onRefreshCode(): void {
    this.reEnter();
    this.sendVerificationCode();
  }

  private reEnter(): void {
    clearInterval(this.codeInterval);
    this.tip.set('enter_verification_code');
    this.canRefreshCode.set(false);
    this.seconds.set(WAIT);
    this.code.set('');
    this.lastCode = '';
  }

  private sendVerificationCode(): void {
    // The phone offers the code from the SMS only to the field that it is typing in.
    afterNextRender(() => this.boxes().focus(), { injector: this.injector });
    const end = Date.now() + WAIT * 1000;
    this.codeInterval = setInterval(() => {
      // A phone in the background stops the timer, and that is where people read their SMS.
      const left = Math.ceil((end - Date.now()) / 1000);
      this.seconds.update((shown) => Math.min(shown - 1, left));
      if (this.seconds() <= 0) this.offerAnother();
    }, 1000);
    this.sendCode();
  }

  private offerAnother(): void {
    clearInterval(this.codeInterval);
    this.canRefreshCode.set(true);
    this.seconds.set(WAIT);
  }

  private sendCode(): void {
    const { phoneNumber } = this.user;
    this.log.log('VerificationCodeInputComponent sendCode', !!phoneNumber);
    if (!phoneNumber) return;
    this.user
      .sendCode(phoneNumber)
      .pipe(
        catchError(() => of(null)),
        takeUntilDestroyed(this.destroyed),
      )
      .subscribe((reply) => this.sendCodeHandler(reply));
  }

  private sendCodeHandler(reply: Result | null): void {
    this.log.log('VerificationCodeInputComponent sendCodeHandler', reply?.code);
    if (!reply) {
      // Nobody has to wait for a code that was perhaps never asked for.
      this.toast.showMessageToast('network_error');
      this.offerAnother();
    } else if (Number(reply.code) !== 200) {
      this.toast.showErrorToast(reply.code, reply.message);
    }
  }
}
