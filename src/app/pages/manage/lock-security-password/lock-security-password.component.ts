/*
 * Serves setting, changing and resetting the second password with one page, chosen by the action
 * and by whether a verification has arrived. A reset starts with the SMS code: the right one
 * stores the verification, which turns the page into the form for a new password. The typed digits
 * decide through computed signals whether the form is complete. ensure then sends the matching
 * request, checks with the cloud if no reply came, and hands the outcome to onReply.
 */
import { Component, computed, input, signal } from '@angular/core';
import { Subscription, finalize, map, of, switchMap } from 'rxjs';
import { CodeBoxesComponent } from '../../../components/verification-code/code-boxes.component';
import { EVENT_ID } from '../../../service/analysis.service';
import { type Result, isFresh } from '../../../service/model/result';
import { ShareModule } from '../../share/share.module';
import { showFailure } from '../../share/show-failure';
import { LockSettingsPage } from '../lock-settings/lock-settings-page';

const DIGITS = 4;
const WAIT_SECONDS = 60;
const WRONG_OLD_PASSWORD = 591;

/** Sets the account's second password, changes it, or resets it for who has got the code by SMS. */
@Component({
  selector: 'app-lock-security-password',
  templateUrl: './lock-security-password.component.html',
  styleUrl: './lock-security-password.component.scss',
  imports: [ShareModule, CodeBoxesComponent],
})
export class LockSecurityPasswordComponent extends LockSettingsPage {
  /** "set_new_password", "password_change" or "password_forget". */
  readonly action = input('');

  /** What the cloud gives for the right code, and wants back with the new password. */
  private readonly verification = signal<string | undefined>(undefined);
  /** The lock gate has had the first code sent. */
  private sendTime = Date.now();
  /**
   * The check of the code typed last. A new code ends it, so that the answer to an earlier one
   * can't count.
   */
  private question = Subscription.EMPTY;

  readonly changePassword = computed(() => this.action() === 'password_change');
  /**
   * The verification is compared with undefined, not tested for content, and save makes the same
   * comparison, so form and request agree.
   */
  readonly setPassword = computed(
    () =>
      this.changePassword() ||
      this.action() === 'set_new_password' ||
      this.verification() !== undefined,
  );
  readonly title = computed(() => {
    if (this.changePassword()) return 'device.lock_panel.password_change';
    return this.setPassword()
      ? 'device.lock_panel.password_on'
      : 'device.lock_panel.password_forget';
  });

  readonly oldPassword = signal('');
  readonly password = signal('');
  readonly confirm = signal('');
  /**
   * Says only that both entries are full. notSame builds on it, so a half-typed repetition isn't
   * marked as an error yet.
   */
  private readonly isRepeated = computed(
    () => this.password().length === DIGITS && this.confirm().length === DIGITS,
  );
  readonly notSame = computed(() => this.isRepeated() && this.password() !== this.confirm());
  /**
   * The old password is asked for only in a change. It needs its 4 digits here, but whether it is
   * right is for the cloud to say.
   */
  readonly complete = computed(
    () =>
      this.isRepeated() &&
      !this.notSame() &&
      (!this.changePassword() || this.oldPassword().length === DIGITS),
  );
  readonly isSaving = signal(false);
  readonly isSaved = signal(false);
  /** Until another code may be sent. */
  readonly seconds = signal(WAIT_SECONDS);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // By the clock: a phone in the background stops timers, and that is where people read the code.
    if (!this.setPassword()) this.visit.every(1000, () => this.count());
  }

  /**
   * The wait starts again at once, before the cloud has answered, and isn't shortened if sending
   * fails.
   */
  resend(): void {
    this.sendTime = Date.now();
    this.count();
    this.visit.add(
      this.cloud.getSecondPswVerificationCode().subscribe((reply) => {
        if (reply?.code !== 200) showFailure(this.toast, reply);
      }),
    );
  }

  onCode(code: string): void {
    // An incomplete code isn't sent, and leaves a running check alone.
    if (code.length < DIGITS) return;
    this.question.unsubscribe();
    this.question = this.cloud.verifySecondPswVerificationCode(code).subscribe((reply) => {
      if (reply?.code === 200) this.verification.set(reply.body.verification);
      else this.toast.showErrorToast(reply ? 604 : 'network_error');
    });
    this.visit.add(this.question);
  }

  ensure(): void {
    // Pressing again while a save is under way does nothing.
    if (!this.complete() || this.isSaving()) return;
    this.isSaving.set(true);
    // The flag is cleared in finalize, so it falls after a reply, an error and an unsubscribe
    // alike, and the form can't stay blocked.
    const request = this.save().pipe(
      // Without an answer it may hold all the same, and then the old one opens nothing any more.
      switchMap((reply) => (reply ? of(reply) : this.isInForce(this.password()))),
      finalize(() => this.isSaving.set(false)),
    );
    this.visit.add(this.wayOut.hold(request).subscribe((reply) => this.onReply(reply)));
  }

  /**
   * A change sends the old password as proof, a reset sends the verification, and a first password
   * needs neither.
   */
  private save() {
    const [password, verification] = [this.password(), this.verification()];
    if (this.changePassword()) return this.cloud.changeSecondPsw(password, this.oldPassword());
    return verification === undefined
      ? this.cloud.setSecondPsw(password)
      : this.cloud.forgetSecondPswReset(password, verification);
  }

  /**
   * Asks the cloud whether the new password already counts. A fresh yes stands in for the missing
   * reply and passes through onReply as a success; anything else gives null, which is shown as a
   * failure.
   */
  private isInForce(password: string) {
    return this.cloud
      .checkSecondPsw(password)
      .pipe(map((reply) => (isFresh(reply) && reply.body.correct ? reply : null)));
  }

  /**
   * null means that neither the request nor the check gave a usable answer. A reply with another
   * code shows that code, except for a wrong old password, which has its own text.
   */
  private onReply(reply: Result | null): void {
    const isChange = this.changePassword();
    if (!reply) return this.toast.showErrorToast(isChange ? 2009 : 2019);
    if (reply.code !== 200) {
      const isOldWrong = isChange && reply.code === WRONG_OLD_PASSWORD;
      return this.toast.showErrorToast(isOldWrong ? 'old_security_error' : reply.code);
    }
    const settings = isChange ? 'passwordChange' : 'passwordAdd';
    this.track(EVENT_ID.SETTING_EDIT, { type: 'Lock', settings });
    this.toast.showSuccessMessageToast(isChange ? 'edit' : 'add');
    if (!reply.body) return;
    this.isSaved.set(true);
    this.leadOn(1000);
  }

  private count(): void {
    // Worked out from the time of sending, so a skipped tick does no harm: 12.4 s after it, 60 -
    // 12 leaves 48. From one minute on it stays at 0.
    this.seconds.set(Math.max(0, WAIT_SECONDS - Math.round((Date.now() - this.sendTime) / 1000)));
  }
}
