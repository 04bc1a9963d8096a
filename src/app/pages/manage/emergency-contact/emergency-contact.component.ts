import { Component, DestroyRef, computed, inject, input, signal } from '@angular/core';
import { mdiAlert, mdiPhone, mdiPhoneHangup } from '@mdi/js';
import { Subscription, interval } from 'rxjs';
import { CodeBoxesComponent } from '../../../components/verification-code/code-boxes.component';
import { HttpApiService } from '../../../service/api/http-api.service';
import { isPhoneNumber, tidyPhoneField } from '../../../utils/phone-number';
import { ShareModule } from '../../share/share.module';
import { showFailure } from '../../share/show-failure';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

const WAIT_SECONDS = 90;

/**
 * The first step to a new alarm contact: a code by SMS proves that the number can be reached.
 * Without an `id` the contact is one of the armed home.
 */
@Component({
  selector: 'app-emergency-contact',
  templateUrl: './emergency-contact.component.html',
  styleUrl: './emergency-contact.component.scss',
  imports: [ShareModule, SettingsFrameComponent, CodeBoxesComponent],
})
export class EmergencyContactComponent extends SettingsPage {
  private readonly cloud = inject(HttpApiService);
  protected override readonly trackedAs = 'lockEmergencyContact';
  protected readonly SIGNS = { alert: mdiAlert, take: mdiPhone, refuse: mdiPhoneHangup };
  /** It goes on while the next page is shown. */
  private countdown = Subscription.EMPTY;
  private question = Subscription.EMPTY;

  /** For a lock: the key that raises the alarm, and whose it is. */
  readonly key_id = input<string>();
  readonly key_name = input<string>();

  readonly phone = signal('');
  readonly code = signal('');
  /** Until another code may be sent. */
  readonly seconds = signal(0);
  readonly isComplete = computed(() => this.phone().length === 11 && this.code().length === 4);

  constructor() {
    super();
    inject(DestroyRef).onDestroy(() => this.countdown.unsubscribe());
  }

  sendCode(): void {
    if (this.seconds() > 0 || !this.checkPhone()) return;
    // By the clock: a phone in the background stops timers, and that is where people ask for the code.
    const end = Date.now() + WAIT_SECONDS * 1000;
    this.countdown = interval(1000).subscribe(() =>
      this.count(Math.round((end - Date.now()) / 1000)),
    );
    this.count(WAIT_SECONDS);
    this.visit.add(
      this.cloud.sendCode(this.phone()).subscribe((reply) => {
        if (reply?.code === 200) return;
        this.count(0);
        showFailure(this.toast, reply);
      }),
    );
  }

  onNext(): void {
    if (!this.isComplete() || !this.checkPhone()) return;
    const { id, type } = this.device();
    const phone = this.phone();
    const key = this.key_id() ? { key_id: this.key_id(), key_name: this.key_name() } : {};
    this.question.unsubscribe();
    this.question = this.toast
      .waitFor(this.cloud.verifyCode(phone, this.code()), { canLeave: true })
      .subscribe((reply) => {
        if (reply?.code !== 200) this.toast.showErrorToast(reply ? 604 : 'network_error');
        else if (!this.id()) this.navigator.navigateForward('/security/alarm-info', { phone });
        else this.navigator.open('/manage/hijack-alarm-info', { id, ...key, phone, type });
      });
    this.visit.add(this.question);
  }

  protected onPhone(field: HTMLInputElement): void {
    this.phone.set(tidyPhoneField(field));
  }

  private count(seconds: number): void {
    this.seconds.set(Math.max(0, seconds));
    if (seconds <= 0) this.countdown.unsubscribe();
  }

  private checkPhone(): boolean {
    const isValid = isPhoneNumber(this.phone());
    if (!isValid) this.toast.showErrorToast('phone_invalid');
    return isValid;
  }
}
