/*
 * Shows who is signed in, a menu and the way to his homes, and handles the logout. Names and the
 * home row are computed from the services, while `ionViewWillEnter` asks for the user's data anew
 * at each entry. Menu routes go straight to the navigator; the shop and the legal texts first pass
 * the offline check.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular/common';
import { environment } from '../../../../../environments/environment';
import type { IconName } from '../../../../components/icon/icon.component';
import { openPublicPage } from '../../../../platform/browser';
import { AnalysisService, EVENT_ID } from '../../../../service/analysis.service';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { GlobalService } from '../../../../service/helper/global.service';
import { HomeService } from '../../../../service/home.service';
import type { LegalText } from '../../../../service/model/legal-texts';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { UserService } from '../../../../service/user.service';
import { SignOut } from '../../../../service/user/sign-out';
import { ShareModule } from '../../../share/share.module';
import { installedVersion } from '../shared/app-version';

interface MenuItem {
  title: string;
  detail: string;
  icon: IconName;
  route: string;
}

/**
 * Also the mark by which `versionAfter` knows the row that carries the version.
 */
const ABOUT = '/userCenter/about';
/**
 * Never navigated to: `onSelectItem` recognises it and opens the public shop page instead.
 */
const SHOP = '/userCenter/buygoods';

const MENU: readonly MenuItem[] = [
  {
    title: 'center.account',
    detail: 'center.account_desc',
    icon: 'account',
    route: '/userCenter/myaccount',
  },
  {
    title: 'center.setting',
    detail: 'center.setting_desc',
    icon: 'settings',
    route: '/userCenter/setting',
  },
  { title: 'center.help', detail: 'center.help_desc', icon: 'help', route: '/userCenter/help' },
  { title: 'center.about', detail: 'center.version', icon: 'info', route: ABOUT },
];

/** Greets the user, leads to all that is his, and signs him out. */
@Component({
  selector: 'app-center',
  templateUrl: './center.page.html',
  styleUrl: './center.page.scss',
  imports: [ShareModule],
})
export class CenterPage implements ViewWillEnter {
  private readonly analysis = inject(AnalysisService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly global = inject(GlobalService);
  private readonly home = inject(HomeService);
  private readonly navigator = inject(NavigatorService);
  private readonly signOut = inject(SignOut);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);
  private readonly installed = installedVersion();

  readonly from = input('');

  readonly nickName = computed(() => this.user.getNickName());
  readonly listItems = MENU;
  /** Homes are managed in the cloud, so there is no way to them without it. */
  readonly homeItem = computed(() => {
    // The row is offered without a home's name too, but then leads to '/manage/no_home'.
    const name = this.home.getHomeName();
    const route = name ? '/manage' : '/manage/no_home';
    return this.global.isNetworkAvailable() ? { name, route } : undefined;
  });

  ionViewWillEnter(): void {
    this.user.renewUserMessage();
  }

  protected versionAfter({ route }: MenuItem): string {
    // Version "1.2.3" gives " V1.2.3" on the row for ABOUT. The text is empty on other rows, and
    // as long as the version is unknown.
    const { version } = this.installed();
    return route === ABOUT && version ? ` V${version}` : '';
  }

  onSelectItem({ route }: Pick<MenuItem, 'route'>): void {
    if (route !== SHOP) return this.navigator.navigateForward(route);
    // Comes after the test of the route, so that the offline check holds up the shop alone.
    if (this.discover.showOfflineMessage()) return;
    this.analysis.onEvent(EVENT_ID.PAGE_VIEW, { pageName: 'shop' });
    openPublicPage(environment.shopUrl);
  }

  onViewTerms(type: LegalText): void {
    if (!this.discover.showOfflineMessage()) void this.user.openTerm(type);
  }

  /** Goes on when the page is left: the cloud may have ended the login already. */
  onLogout(): void {
    // Remembers the login that this logout is meant for, to compare it with the one in force when
    // the cloud answers.
    const { login } = this.signOut;
    this.toast.showModuleWaitMessageToast('login', 'logging_out');
    this.user.loginOutInPage().subscribe(() => {
      this.toast.hideToast();
      // The reply itself isn't looked at, so a refusal by the cloud still signs the user out here.
      // If the login has changed during the wait, the new one is left alone.
      if (login === this.signOut.login) this.user.signOut();
    });
  }

  onBack(): void {
    // Arriving from 'welcome', the user is sent there as a new root; otherwise the page is popped.
    if (this.from() === 'welcome') this.navigator.navigateRoot('/welcome');
    else this.navigator.pop();
  }
}
