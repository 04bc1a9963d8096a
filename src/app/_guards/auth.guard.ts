import { Injectable, inject } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivate, RouterStateSnapshot } from '@angular/router';
import { LogService } from '../service/log.service';
import { NavigatorService } from '../service/navigator/navigator.service';
import { UserInfoService } from '../service/user/user-info.service';

/** Lets only a signed-in user in, and shows one without a home how to get one. */
@Injectable({ providedIn: 'root' })
export class AuthGuard implements CanActivate {
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly user = inject(UserInfoService);

  canActivate(_route: ActivatedRouteSnapshot, state: RouterStateSnapshot): boolean {
    const path = state.url.slice(1);
    this.log.log('AuthGuard guard canActivate', path.split(';')[0]);
    if (!this.user.getAccessToken()) {
      afterAnswer(() => this.navigator.navigateRoot('/login'));
      return false;
    }
    if (path === 'myHome' && !this.user.getHomeId()) {
      afterAnswer(() => this.navigator.navigateForward('/myHome/init'));
    }
    return true;
  }
}

/** The toolkit forgets the direction of a change that starts while another one is being judged. */
const afterAnswer = (work: () => void) => setTimeout(work);
