import { Component, Injector, inject, input } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { PhoneInfoService } from '../../../../service/device/phone-info.service';
import type { LoginRecord } from '../../../../service/model/login';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { UserService } from '../../../../service/user.service';
import { Visit } from '../../../../utils/visit';
import { ShareModule } from '../../../share/share.module';
import { OpenSessionService } from '../shared/open-session.service';
import { PhoneNumberStepComponent } from '../shared/phone-number-step.component';
import { sessionReply } from '../shared/replies';
import { signedOutVisit } from '../shared/signed-out-visit';
import { SmsCodeStepComponent } from '../shared/sms-code-step.component';

/** Who comes from WeChat for the first time gives a phone number, and is then signed in. */
@Component({
  selector: 'app-phone-verification',
  templateUrl: './phone-verification.page.html',
  styleUrl: '../shared/account.scss',
  imports: [ShareModule, PhoneNumberStepComponent, SmsCodeStepComponent],
})
export class PhoneVerificationPage implements ViewWillEnter, ViewWillLeave {
  private readonly injector = inject(Injector);
  private readonly navigator = inject(NavigatorService);
  private readonly phone = inject(PhoneInfoService);
  private readonly session = inject(OpenSessionService);
  private readonly user = inject(UserService);
  protected visit = new Visit();

  /** Of the account that WeChat has signed in to. */
  readonly userId = input('');
  readonly userName = input('');
  readonly nickName = input('');

  inputContent: 'phoneNumber' | 'verificationCode' = 'phoneNumber';
  phoneNumber = '';

  ionViewWillEnter(): void {
    this.visit = signedOutVisit(this.injector);
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  /** The title bar's back icon, and the phone's back button. */
  onBack(): void {
    this.visit.unsubscribe();
    this.user.signOut({ openLogin: false });
    this.navigator.pop();
  }

  readonly verifyCode = (code: string) => {
    const userId = this.userId();
    return sessionReply(this.user.verifyCodeWithWechatLoginPhone(userId, code, this.phoneNumber));
  };

  setUserInfo(session: LoginRecord): void {
    const names = { userName: this.userName(), nickName: this.nickName() };
    this.session.store(session, names, this.phone.getUUID());
    this.session.enter().subscribe();
  }
}
