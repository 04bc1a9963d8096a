import { Injectable, inject } from '@angular/core';
import { type Observable, map } from 'rxjs';
import { CustomToastService } from '../../../../service/custom-toast.service';
import type { LoginRecord } from '../../../../service/model/login';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { UserService } from '../../../../service/user.service';

/** How every way in ends, whichever page it went through. */
@Injectable({ providedIn: 'root' })
export class OpenSessionService {
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);

  /** From here on the app counts as signed in. What is unknown keeps its stored value. */
  store(
    session: LoginRecord,
    names: { userName?: string; nickName?: string },
    clientId: string | undefined = session.clientId,
  ): void {
    this.user.setUserInfo(session);
    this.user.setUserId(session.userId);
    this.user.setClientId(clientId);
    this.user.setUserName(names.userName);
    this.user.setNickName(names.nickName);
    void this.user.setUserLanguage();
  }

  /** Fetches the user's profile, and opens the app whatever comes of that. */
  enter(): Observable<void> {
    void this.user.initXGPush();
    return this.user.queryUserMessage().pipe(
      map((reply) => {
        if (reply?.code === 200) this.user.setUserMessage(reply.body);
        this.toast.hideToast();
        this.navigator.navigateRoot('/welcome', { from: 'login' });
      }),
    );
  }
}
