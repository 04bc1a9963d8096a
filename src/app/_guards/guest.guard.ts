import { Injectable, inject } from '@angular/core';
import type { CanActivate } from '@angular/router';
import { UserInfoService } from '../service/user/user-info.service';

/** Keeps a signed-in user away from the login page. */
@Injectable({ providedIn: 'root' })
export class GuestGuard implements CanActivate {
  private readonly user = inject(UserInfoService);

  canActivate(): boolean {
    return !this.user.getAccessToken();
  }
}
