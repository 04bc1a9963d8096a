import { Component, computed, inject } from '@angular/core';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { EngmodeService } from '../../../../service/engmode.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { HttpApiService } from '../../../../service/api/http-api.service';
import { LogService } from '../../../../service/log.service';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { TextService } from '../../../../service/text.service';
import { UserService } from '../../../../service/user.service';
import { ShareModule } from '../../../share/share.module';

const OWNS_HOMES = 554;
/** Time to read that the account is gone. */
const FAREWELL_MS = 2000;

/** The user's names and phone number, the ways to change them, and the end of the account. */
@Component({
  selector: 'app-myaccount',
  templateUrl: './myaccount.component.html',
  styleUrl: './myaccount.component.scss',
  imports: [ShareModule],
})
export class MyaccountComponent {
  private readonly api = inject(HttpApiService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly engmode = inject(EngmodeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);

  readonly userName = computed(() => this.user.getUserName());
  readonly nickName = computed(() => this.user.getNickName());
  readonly userPhone = computed(() => this.user.getUserPhoneNumber());
  protected readonly initial = computed(() => [...(this.userName() ?? '')][0]);

  navigateToPage(path: string): void {
    if (!this.discover.showOfflineMessage()) this.navigator.navigateForward(path);
  }

  deleteUser(): void {
    if (this.discover.showOfflineMessage()) return;
    this.toast.showAlertDialog(
      'center.delete_account',
      'center.delete_account_content',
      { text: 'confirm', handler: () => this.onDeleteUser() },
      { text: 'cancel', role: 'cancel' },
    );
  }

  /** Goes on when the page is left: a deleted account must not stay signed in. */
  onDeleteUser(): void {
    this.toast.showWaitToast();
    this.api.deleteUser().subscribe((reply) => {
      this.log.log('MyaccountComponent deleteUser', reply?.code);
      if (reply?.code === 200) this.logoutHandler();
      else if (reply?.code === OWNS_HOMES && reply.body.length) this.nameOwnedHomes(reply.body);
      else this.toast.showErrorToast(reply && reply.code !== OWNS_HOMES ? reply.code : 2013);
    });
  }

  onBack(): void {
    this.navigator.navigateBack('/userCenter');
  }

  private nameOwnedHomes(homes: readonly { homeName: string }[]): void {
    const names = homes.map(({ homeName }) => `'${homeName}'`).join('，');
    this.toast.showFailToast(this.texts.get('center.delete_account_fail').split('$').join(names));
  }

  private logoutHandler(): void {
    this.toast.showSuccessMessageToast('delete');
    // An installer's draft waits for its user to sign in again, which this one never will.
    if (this.engmode.getTmpData()) this.engmode.clearTmpData();
    this.user.signOut({ openLogin: false, leaveLockPlatform: false });
    setTimeout(() => this.navigator.navigateRoot('/login'), FAREWELL_MS);
  }
}
