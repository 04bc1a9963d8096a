/*
 * Takes a phone number through a local check and then a question to the cloud, and tells the
 * parent by the checked event whether an account has it. The number is a two-way model, so the
 * parent sees each change. Faults of the number appear at the field, other failures as a notice.
 * The question ends with the visit or with the component, whichever goes first.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type OnDestroy,
  computed,
  inject,
  input,
  linkedSignal,
  model,
  output,
  signal,
} from '@angular/core';
import { type Subscription, finalize } from 'rxjs';
import { BusyButtonComponent } from '../../../../components/spinner/busy-button.component';
import { TipFieldComponent } from '../../../../components/tip-field/tip-field.component';
import { TranslatePipe } from '../../../../pipes/translate.pipe';
import { CustomToastService } from '../../../../service/custom-toast.service';
import type { Result } from '../../../../service/model/result';
import { UserService } from '../../../../service/user.service';
import { groupDigits, isPhoneNumber, tidyPhoneField } from '../../../../utils/phone-number';
import type { Visit } from '../../../../utils/visit';
import { showFailure } from '../../../share/show-failure';

/**
 * For this question 200, elsewhere the sign of success, says that no account has the number.
 */
const UNREGISTERED = 200;
const REGISTERED = 541;
const INVALID = 599;

/**
 * Asks for a phone number, and the cloud whether an account has it. Codes by SMS go to that number from
 * then on.
 */
@Component({
  selector: 'app-phone-number-step',
  templateUrl: './phone-number-step.component.html',
  styleUrl: './phone-number-step.component.scss',
  imports: [BusyButtonComponent, TipFieldComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PhoneNumberStepComponent implements OnDestroy {
  readonly phoneNumber = model('');
  /** What the button says; a key of the texts. */
  readonly button = input.required<string>();
  /** The user has agreed to what has to be agreed to. */
  readonly allowed = input(true);
  /** Refuses a number that no account has. */
  readonly onlyRegistered = input(false);
  readonly visit = input.required<Visit>();
  readonly checked = output<'registered' | 'unregistered'>();

  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);
  private question?: Subscription;

  /** What is wrong with the number, until another one is typed. */
  protected readonly fault = linkedSignal<string, string>({
    source: this.phoneNumber,
    // Runs again whenever phoneNumber takes a new value and so wipes the fault. Input that leaves
    // the same number behind doesn't clear it.
    computation: () => '',
  });
  protected readonly buttonDisable = signal(false);
  protected readonly shownNumber = computed(() => groupDigits(this.phoneNumber()));

  protected onInput(field: HTMLInputElement): void {
    this.phoneNumber.set(tidyPhoneField(field));
  }

  protected checkPhoneNumber(): void {
    const phoneNumber = this.phoneNumber();
    // A malformed number is turned down here, without a call to the cloud.
    if (!isPhoneNumber(phoneNumber)) {
      this.fault.set('login.phone_number_invalid');
      return;
    }
    this.buttonDisable.set(true);
    // finalize runs on completion, on an error and on unsubscribing alike, so the button is freed
    // even when the visit closes first.
    this.question = this.user
      .checkPhoneNumber(phoneNumber)
      .pipe(finalize(() => this.buttonDisable.set(false)))
      .subscribe((answer) => {
        // Set before onChecked, because the event sent from there can open the next step, which
        // may need the number.
        this.user.phoneNumber = phoneNumber;
        this.onChecked(answer);
      });
    this.visit().add(this.question);
  }

  ngOnDestroy(): void {
    this.question?.unsubscribe();
  }

  private onChecked(answer: Result | null): void {
    // The order matters for 200: with onlyRegistered it is a fault and nothing is emitted, and
    // only without it does 'unregistered' go out. A 541 emits 'registered' in both cases. A null
    // or another code ends as a notice.
    if (answer?.code === INVALID) {
      this.fault.set('login.phone_number_invalid');
    } else if (answer?.code === UNREGISTERED && this.onlyRegistered()) {
      this.fault.set('login.unregistered');
    } else if (answer?.code === UNREGISTERED) {
      this.checked.emit('unregistered');
    } else if (answer?.code === REGISTERED) {
      this.checked.emit('registered');
    } else {
      showFailure(this.toast, answer);
    }
  }
}
