/*
 * Takes a new nickname and hands the request to `change` of the account form, along with the
 * success text and the step that stores the name on the user service. The same `nextStep` serves
 * as the save of the unsaved work, so leaving with a typed name can send it too.
 */
import { Component, signal } from '@angular/core';
import { setInCloud } from '../../../../service/api/set-in-cloud';
import { ShareModule } from '../../../share/share.module';
import { UnsavedWork } from '../../../share/unsaved-work';
import { AccountForm } from '../shared/account-form';

/** The name by which the app greets its user. */
@Component({
  selector: 'app-change-nickname',
  templateUrl: './change-nickname.component.html',
  styleUrl: '../../login/shared/account.scss',
  imports: [ShareModule],
})
export class ChangeNicknameComponent extends AccountForm {
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    // An empty field is nothing to lose, nor is a name while the button is disabled.
    isChanged: () => !!this.nickName() && !this.buttonDisable(),
    save: () => this.nextStep(),
  });
  readonly nickName = signal('');

  override onBack(): void {
    this.unsaved.leave(() => super.onBack());
  }

  nextStep(): void {
    const { user } = this;
    const nickName = this.nickName();
    if (!nickName) return this.toast.showErrorToast('none_nick_name');
    const request = () => user.updateNickName(user.getUserName() ?? '', nickName);
    this.change(setInCloud(request), {
      success: 'change_nick_name',
      store: () => user.setNickName(nickName),
    });
  }
}
