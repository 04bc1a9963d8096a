import { Directive, inject, signal } from '@angular/core';
import { CodeBoxesComponent } from '../../../components/verification-code/code-boxes.component';
import { WheelPickerComponent } from '../../../components/wheel-picker/wheel-picker.component';
import { UserService } from '../../../service/user.service';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { ShareModule } from '../../share/share.module';
import { AddPasswordPage, type Code } from './add-password-page';
import { isWeak, randomCode } from './codes';
import { KeyTagComponent } from '../../../components/key-tag/key-tag.component';

/** What typed-password.html needs. */
export const TYPED_PASSWORD = [
  ShareModule,
  SettingsFrameComponent,
  CodeBoxesComponent,
  KeyTagComponent,
  WheelPickerComponent,
];

/** How long the cloud and the lock have for a new password. */
export const SEND_TIMEOUT = 15_000;

const DAY = 24 * 60;

/** A password as it was when the user confirmed it, with its term in words and in minutes. */
export interface NewPassword extends Code {
  minutes: string;
}

/** A page on which the user chooses the digits, and a term of up to a week. */
@Directive()
export abstract class TypedPasswordPage extends AddPasswordPage {
  private readonly user = inject(UserService);

  protected readonly digits: 6 | 10 = 6;
  /** What the lock wants in front of the chosen digits. */
  protected readonly prefix: string = '';
  protected readonly terms = [
    { minutes: 15, label: this.texts.get('device.lock_panel.fifteen_minute') },
    ...[1, 2, 3, 4, 5, 6, 7].map((days) => ({
      minutes: days * DAY,
      label: `${days} ${this.texts.get('scene_condition.day')}`,
    })),
  ].map((term) => ({ label: term.label, value: term }));

  readonly password = signal('');
  readonly term = signal(this.terms[0].value);

  randomGenerate(): void {
    this.password.set(randomCode(this.digits));
  }

  protected abstract send(password: NewPassword): void;

  protected add(passwordName: string): void {
    const { label, minutes } = this.term();
    this.send({
      passwordName,
      password: this.prefix + this.password(),
      expireTime: label,
      minutes: String(minutes),
    });
  }

  protected override typed(): string {
    return super.typed() + this.password();
  }

  protected override fault(): string | undefined {
    const isTen = this.digits === 10;
    if (this.password().length < this.digits)
      return isTen ? 'temp_password_length2' : 'temp_password_length';
    if (isWeak(this.password())) return isTen ? 'temp_password_invalid2' : 'temp_password_invalid';
    return super.fault();
  }

  /** Hands the password to the cloud, in the form that its lock takes. */
  protected upload({ minutes, passwordName }: NewPassword, code: string) {
    const token = `APP-${this.user.getClientId()}`;
    const { id } = this.device();
    return this.cloud.addTemporaryPassword(token, minutes, code, passwordName, id, this.homeId);
  }
}
