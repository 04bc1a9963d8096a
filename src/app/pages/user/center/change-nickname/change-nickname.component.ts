import { Component } from '@angular/core';
import { ShareModule } from '../../../share/share.module';
import { AccountForm } from '../shared/account-form';

/** The name by which the app greets its user. */
@Component({
  selector: 'app-change-nickname',
  templateUrl: './change-nickname.component.html',
  styleUrl: '../../login/shared/account.scss',
  imports: [ShareModule],
})
export class ChangeNicknameComponent extends AccountForm {
  nickName = '';

  nextStep(): void {
    const { nickName, user } = this;
    if (!nickName) return this.toast.showErrorToast('none_nick_name');
    this.change(user.updateNickName(user.getUserName() ?? '', nickName), {
      success: 'change_nick_name',
      store: () => user.setNickName(nickName),
    });
  }
}
