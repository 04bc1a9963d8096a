/*
 * Connects the bar's buttons with the services that do the work: it opens pages, changes the home,
 * refreshes its state and builds the menu for adding. What the template shows is computed from
 * those services; the one state of its own is whether a refresh is running. Actions that need a
 * connection, a right to edit or a room first pass a check in another service, which may stop them
 * or hold them back.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { isPhone } from '../../platform/phone';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { CustomToastService } from '../../service/custom-toast.service';
import { GlobalUpdateService } from '../../service/global-update.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { GlobalService } from '../../service/helper/global.service';
import { AT_HOME, HomeChoiceService } from '../../service/home-choice.service';
import { HomeService } from '../../service/home.service';
import { HomeNews } from '../../service/home/home-news';
import { IntelligentService } from '../../service/intelligent.service';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { RoomFirstService } from '../../service/room-first.service';
import { GuardState } from '../../service/security/guard-state';
import { HomeGuard } from '../../service/security/home-guard';
import { TextService } from '../../service/text.service';
import { WayOut } from '../../service/navigator/way-out';
import {
  DropdownMenuComponent,
  type DropdownOption,
} from '../dropdown-menu/dropdown-menu.component';
import { HomeMenuComponent } from '../home-menu/home-menu.component';
import { IconComponent } from '../icon/icon.component';
import { ScanCodeWidgetComponent } from '../scan-code-widget/scan-code-widget.component';
import { securityMark } from './security-mark';

/** The strip over the home page: the user, the home and its switcher, refresh, security, adding. */
@Component({
  selector: 'header-bar',
  templateUrl: './header-bar.component.html',
  styleUrl: './header-bar.component.scss',
  imports: [
    DropdownMenuComponent,
    HomeMenuComponent,
    IconComponent,
    ScanCodeWidgetComponent,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HeaderBarComponent {
  private readonly choice = inject(HomeChoiceService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly global = inject(GlobalService);
  private readonly globalUpdate = inject(GlobalUpdateService);
  private readonly guard = inject(HomeGuard);
  private readonly home = inject(HomeService);
  private readonly intelligent = inject(IntelligentService);
  private readonly navigator = inject(NavigatorService);
  private readonly roomFirst = inject(RoomFirstService);
  private readonly guardState = inject(GuardState);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly wayOut = inject(WayOut);

  private readonly scanner = viewChild.required(ScanCodeWidgetComponent);
  protected readonly homes = computed(() => this.home.getHomeListFromStorage());
  protected readonly shownHome = computed(() => this.home.getHomeId());
  protected readonly actions = computed(() => this.addMenu());
  /**
   * Anything but a plain `true` counts as offline, so a state that isn't known yet does too.
   */
  protected readonly isOnline = computed(() => this.global.isNetworkAvailable() === true);
  protected readonly isRefreshing = signal(false);
  /** After a sleep, the home shows as it was until the cloud has answered. */
  protected readonly isAsking = inject(HomeNews).isAsking;
  protected readonly hasSensor = computed(() => this.home.hasSensorDevice());
  /**
   * An undefined status gives "none" as last known while the guard doesn't know the home, but the
   * disarmed mark once it does.
   */
  protected readonly securityState = computed(() =>
    securityMark(this.guardState.told()?.status, this.guard.isKnown()),
  );

  onViewHome(): void {
    this.navigator.navigateForward('/userCenter');
  }

  /** The user has chosen a home. */
  onChangeHome(homeId: string): void {
    // The choice is handed over as a callback, so `leave` decides when the home is really changed.
    this.wayOut.leave(() => this.choice.choose(homeId, AT_HOME));
  }

  /** Asks for all of the home's state anew, and says so when that can't be had. Meanwhile, the home can be worked. */
  async refreshData(): Promise<void> {
    void this.discover.startCheckNetwork();
    // Read before the flag is set, to tell whether another refresh is already running. A second
    // call still tries to reconnect, but leaves the questions to the first.
    const isAsked = this.isRefreshing();
    this.isRefreshing.set(true);
    if (!(await this.discover.reconnect())) {
      this.isRefreshing.set(false);
      this.discover.showOfflineMessage();
      return;
    }
    if (isAsked) return;
    // The second callback reports the failure, the third ends the refresh. From here on nothing
    // else in this method clears the flag, so the third callback must stay.
    this.globalUpdate.getThingShadowByHttp(
      undefined,
      () => this.toast.showFailToast(this.texts.get('welcome.no_gateway_info')),
      () => this.isRefreshing.set(false),
    );
    // Rooms and scenes are asked for without waiting for the shadow's answer, so the flag may fall
    // before they have arrived.
    const homeId = this.shownHome();
    if (homeId) this.home.getRoomsFromCache(homeId);
    this.intelligent.getSceneListFromCloud(homeId);
    if (isPhone()) this.home.signInToTuya();
  }

  onViewSecurity(): void {
    // `showOfflineMessage` both tells the user and returns whether it did; if so, the Zigbee check
    // isn't reached.
    if (this.discover.showOfflineMessage() || this.discover.isZigbeeOffline()) return;
    this.navigator.navigateForward('/security');
  }

  private addMenu(): DropdownOption<number>[] {
    const open = (path: string, from?: string) =>
      this.navigator.navigateForward(path, from ? { from } : {});
    // The order matters: each entry's value is its place counted from 1, and the filter below
    // knows "add_member" by the value 4. An entry inserted before it would make the filter hide
    // the wrong one.
    const actions = [
      { label: 'add_room', callback: () => open('/manage/room', 'home') },
      { label: 'add_device', callback: () => this.addDevice() },
      { label: 'add_scene', callback: () => this.addScene() },
      { label: 'add_member', callback: () => open('/manage/invite_member') },
      { label: 'scan_code', callback: () => this.scanner().scanAction() },
    ];
    const canInvite = this.home.isHomeOwner() && !this.home.isEngmodeHome();
    return actions
      .map(({ label, callback }, index) => ({
        value: index + 1,
        label: this.texts.get(`home.${label}`),
        // Whether the home may be edited is asked when the entry is chosen, not when the menu is
        // built, and a refusal skips the action.
        callback: () => this.discover.canHomeEdit() && callback(),
      }))
      .filter(({ value }) => value !== 4 || canInvite);
  }

  private addDevice(): void {
    // The page to come from is noted inside the callback, so it stays untouched when the question
    // about a room doesn't lead on.
    this.roomFirst.ask('home', () => {
      this.home.addDeviceFromPage = '/myHome';
      this.navigator.navigateForward('/device/type');
    });
  }

  private addScene(): void {
    // A scene goes through `askForDevice`, not through the question about a room that adding a
    // device uses.
    this.roomFirst.askForDevice(() =>
      this.navigator.navigateForward('/scene/add', { from: 'home' }),
    );
  }
}
