import { Component, inject, signal } from '@angular/core';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import { ShareModule } from '../../share/share.module';

@Component({
  selector: 'app-login',
  templateUrl: './login.page.html',
  styleUrl: './login.page.scss',
  imports: [ShareModule],
})
export class LoginPage {
  private readonly api = inject(HttpApiService);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserInfoService);

  protected userName = '';
  protected password = '';
  protected readonly busy = signal(false);

  login(): void {
    this.busy.set(true);
    this.toast.showWaitToast();
    this.api.userNameLogin(this.userName, this.password, 'browser').subscribe((reply) => {
      this.busy.set(false);
      this.toast.hideToast();
      if (Number(reply?.code) !== 200 || !reply?.body) {
        this.toast.showErrorToast(reply?.code ?? 'network_error', reply?.message);
        return;
      }
      this.user.setUserInfo(reply.body);
      this.user.setUserId(reply.body.userId);
      this.user.setClientId(reply.body.clientId);
      this.navigator.navigateRoot('/welcome', { from: 'login' });
    });
  }
}
