import { Directive, inject, signal } from '@angular/core';
import { ReplaySubject, filter, map, merge, switchMap, timer } from 'rxjs';
import { CodeBoxesComponent } from '../../../components/verification-code/code-boxes.component';
import { WheelPickerComponent } from '../../../components/wheel-picker/wheel-picker.component';
import type { TextCode } from '../../../service/custom-toast.service';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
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

/** Why a lock takes no password, by its own numbers. */
const REFUSALS: Partial<Record<number, TextCode>> = {
  259: 'temp_psw_has_exist',
  274: 'temp_psw_has_full',
};

const DAY = 24 * 60;

/** A password as it was when the user confirmed it, with its term in words and in minutes. */
export interface NewPassword extends Code {
  minutes: string;
}

/** A page on which the user chooses the digits, and a term of up to a week. */
@Directive()
export abstract class TypedPasswordPage extends AddPasswordPage {
  private readonly user = inject(UserService);
  /** What the lock has said to the password that was sent last: 0 is yes. */
  private answers = new ReplaySubject<number>(1);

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

  /** Has the cloud hand the password to the lock, which may be quicker than its reply, and whose yes is enough. */
  protected upload({ minutes, passwordName }: NewPassword, code: string) {
    const token = `APP-${this.user.getClientId()}`;
    const { id } = this.device();
    const answers = (this.answers = new ReplaySubject(1));
    const heard = this.commands.answersOfLock(id, CmdMgrEvent.LockKeyAddRsp);
    this.visit.add(heard.pipe(map(({ error }) => Number(error ?? 0))).subscribe(answers));
    const taken = answers.pipe(
      filter((error) => !error),
      map(() => ({ code: 200, body: undefined })),
    );
    return merge(
      taken,
      this.cloud.addTemporaryPassword(token, minutes, code, passwordName, id, this.homeId),
    );
  }

  /**
   * Shows the password, unless the lock refuses it.
   * @param ms how long the lock may take to say so; after that, a refusal that was lost shows in the list
   */
  protected awaitLock(made: NewPassword, ms: number, onSilence = () => this.showTaken(made)): void {
    const silence = timer(Math.max(0, ms)).pipe(switchMap(() => this.isUnlisted(made)));
    this.commands.confirm<number | boolean>(this.visit, {
      effect: merge(this.answers, silence),
      done: (answer) => {
        if (answer === 0) this.showTaken(made);
        else if (answer === false) onSilence();
        else this.toast.showErrorToast(answer === true ? 2007 : (REFUSALS[answer] ?? 2006));
      },
    });
  }

  private showTaken(made: NewPassword): void {
    this.trackAction('addTempPW');
    this.showCreated(made);
  }
}
