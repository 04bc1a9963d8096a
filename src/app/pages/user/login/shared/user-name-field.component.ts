import { ChangeDetectionStrategy, Component, input, model, output } from '@angular/core';
import { TipFieldComponent } from '../../../../components/tip-field/tip-field.component';
import { NameInputDirective } from '../../../../directive/name-input.directive';

@Component({
  selector: 'app-user-name-field',
  template: `
    <app-tip-field
      [tip]="'login.' + prompt()"
      [fault]="fault() && 'login.' + fault()"
      [filled]="!!userName()"
    >
      <input
        appNameInput="username"
        maxlength="25"
        autocapitalize="none"
        spellcheck="false"
        enterkeyhint="next"
        [(value)]="userName"
        (keyup)="onKeyForUsernameInput()"
        (enter)="next.emit()"
      />
    </app-tip-field>
  `,
  imports: [NameInputDirective, TipFieldComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserNameFieldComponent {
  readonly userName = model.required<string>();
  /** What belongs here; a key of the "login" texts, like the fault. */
  readonly prompt = input.required<string>();
  /** What is wrong with the name, until the next key. */
  readonly fault = model('');
  readonly next = output();

  protected onKeyForUsernameInput(): void {
    // A name may have a blank inside. The one at the end goes with the tap that sends the form.
    this.userName.update((name) => name.trimStart());
    this.fault.set('');
  }
}
