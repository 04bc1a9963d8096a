import { Injectable, inject, signal } from '@angular/core';
import { isPhone } from '../../platform/phone';
import { forgetPasswords } from '../adding/remembered-wifi';
import { ReplyCache } from '../api/reply-cache';
import { EventBusService } from '../event/event-bus.service';
import { FileService } from '../file.service';
import { forgetCertificates } from '../helper/forget-certificates';
import { LogService } from '../log.service';
import { NavigatorService } from '../navigator/navigator.service';
import { StorageService } from '../storage.service';
import { WidgetRefreshService } from '../widget-refresh.service';
import { LockPlatformLogin } from './lock-platform-login';
import { UserInfoService } from './user-info.service';

/** The user didn't ask for it. */
export interface EndByCloud {
  /** The cloud's code for it, if it had one: "errors.<code>" says why. */
  code?: number;
}

export interface SignOutOptions {
  /** False when the caller opens the login page himself. */
  openLogin?: boolean;
  byCloud?: EndByCloud;
}

/** The one way in which a login ends on this phone, whoever ends it. */
@Injectable({ providedIn: 'root' })
export class SignOut {
  private readonly userInfo = inject(UserInfoService);
  private readonly replies = inject(ReplyCache);
  private readonly files = inject(FileService);
  private readonly bus = inject(EventBusService);
  private readonly navigator = inject(NavigatorService);
  private readonly widgets = inject(WidgetRefreshService);
  private readonly log = inject(LogService);
  private readonly storage = inject(StorageService);
  private readonly lockPlatform = inject(LockPlatformLogin);
  private ended = 0;

  /** Set when the cloud has ended the last login, until the login page has said so. */
  readonly byCloud = signal<EndByCloud | undefined>(undefined);

  /** The login of now. An answer that comes under another one belongs to a user who has left. */
  get login(): number {
    return this.ended;
  }

  /** Leaves nothing of the user to the next one; then opens the login page, unless the caller does. */
  run({ openLogin = true, byCloud }: SignOutOptions = {}): void {
    this.ended++;
    this.byCloud.set(byCloud);
    this.userInfo.unregisterXGPush(this.userInfo.getPushToken());
    this.userInfo.clearLocalStorage();
    this.replies.forgetAll();
    const nothing = {
      homeId: '',
      gwSerialNo: '',
      clientToken: '',
      token: '',
      refreshToken: '',
      tokenType: '',
    };
    this.files.saveDataToWidget(nothing, () => void this.widgets.refreshWidget());
    if (isPhone()) this.lockPlatform.signOut();
    if (isPhone()) {
      forgetCertificates().catch((error: unknown) => this.log.warn('SignOut certificates', error));
    }
    forgetPasswords(this.storage).catch((error: unknown) =>
      this.log.warn('SignOut passwords of networks', error),
    );
    this.bus.publish('signed_out');
    this.userInfo.androidWidgetTrigger();
    // The login page refuses whoever is still signed in, so this comes last.
    if (openLogin) this.navigator.navigateRoot('/login');
  }
}
