import { Injectable, inject } from '@angular/core';
import type { LoginRecord } from './model/login';
import type { UserSettings } from './model/user-settings';
import { SignOut } from './user/sign-out';
import { UserInfoService } from './user/user-info.service';

/** The signed-in account, for screens and services. */
@Injectable({ providedIn: 'root' })
export class UserService {
  readonly userInfo = inject(UserInfoService);
  private readonly ending = inject(SignOut);

  /** The phone number that the account screens are working with. */
  phoneNumber?: string;

  /** Ends the login on this phone: nothing of the user reaches the next. Then opens the login page. */
  signOut(options?: { openLogin?: boolean }): void {
    this.ending.run(options);
  }

  /** The language that the app shows. */
  getCurrentLang(): 'zh' | 'en' {
    return 'en';
  }

  setUserInfo = (record: Partial<LoginRecord>): void => this.userInfo.setUserInfo(record);
  getUserInfo = (): Partial<LoginRecord> => this.userInfo.getUserInfo();
  getAccessToken = (): string | null => this.userInfo.getAccessToken();
  getUserSetting = (): UserSettings => this.userInfo.getUserSetting();
}
