/*
 * Shows the home's scenes and rooms with a banner for trouble on the way to its gateways. Each
 * entry starts a new `Visit`, which collects the subscriptions and timers that leaving ends again.
 * `ionViewWillEnter` sets up what is listened to, and `ionViewDidEnter` settles which home is
 * shown, which may lead to another page. Questions to the cloud go through `oncePainted`, which
 * drops them if the visit or the home has changed meanwhile. The banner is refreshed by events
 * from the bus and by a poll, both ending in `getGatewayState`.
 */
import {
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { ViewDidEnter, ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { OpenDialogs } from '../../components/base-dialog/open-dialogs';
import { HeaderBarComponent } from '../../components/header-bar/header-bar.component';
import { RoomPictureComponent } from '../../components/room-picture/room-picture.component';
import { connectionType } from '../../platform/network';
import { hasTwoPanes, onTwoPanesChange } from '../../platform/screen';
import { setStatusBarText } from '../../platform/status-bar';
import { AddingService } from '../../service/adding/adding.service';
import { AnalysisService } from '../../service/analysis.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { EngmodeService } from '../../service/engmode.service';
import { CmdNetEvent, CmdShadowEvent } from '../../service/event/cmd-events';
import { EventBusService } from '../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { GlobalService } from '../../service/helper/global.service';
import { type AppMessage, MessageService } from '../../service/helper/message.service';
import { AT_HOME, HomeChoiceService } from '../../service/home-choice.service';
import { HomeService } from '../../service/home.service';
import { IntelligentService } from '../../service/intelligent.service';
import type { EditingScene } from '../../service/model/scene';
import { KeptPagesDirective } from '../../service/navigator/kept-pages.directive';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { SecurityService } from '../../service/security.service';
import { UserInfoService } from '../../service/user/user-info.service';
import { idle, painted } from '../../utils/idle';
import { justChanged } from '../../utils/just-changed';
import { Visit } from '../../utils/visit';
import { ShareModule } from '../share/share.module';
import { DashboardComponent } from './dashboard/dashboard.component';
import { SceneDialogComponent } from '../../components/scene-dialog/scene-dialog.component';
import { type GatewayTrouble, gatewayTrouble, phoneTrouble } from './gateway-banner';
import { SHOWN_SCENES, inSavedOrder } from './scene-order';

const PAGE = 'app-home';
const FIRST_FRAMES_MS = 100;
/** So long the scenes take no tap after they have moved: it was meant for the one that stood there before. */
const SETTLE_MS = 1000;
const GATEWAY_POLL_MS = 3000;
/** After the start of the app the roads to the gateways need their time. */
const GATEWAY_PATIENCE_MS = 15_000;
const { Connected, Connecting, Closed } = CmdNetEvent;

/** The home by room. On a wide screen the pages of its devices open beside it. */
@Component({
  selector: 'app-home',
  templateUrl: './home.page.html',
  styleUrl: './home.page.scss',
  host: { '[class.two-panes]': 'hasTwoPanes()', '[class.covered]': 'isCovered()' },
  imports: [
    ShareModule,
    IonRouterOutlet,
    KeptPagesDirective,
    HeaderBarComponent,
    DashboardComponent,
    RoomPictureComponent,
    SceneDialogComponent,
  ],
})
export class HomePage implements ViewWillEnter, ViewDidEnter, ViewWillLeave {
  private readonly adding = inject(AddingService);
  private readonly analysis = inject(AnalysisService);
  private readonly bus = inject(EventBusService);
  private readonly choice = inject(HomeChoiceService);
  private readonly dialogs = inject(OpenDialogs);
  private readonly discover = inject(DiscoverHelperService);
  private readonly engmode = inject(EngmodeService);
  private readonly global = inject(GlobalService);
  private readonly home = inject(HomeService);
  private readonly intelligent = inject(IntelligentService);
  private readonly messages = inject(MessageService);
  private readonly navigator = inject(NavigatorService);
  private readonly security = inject(SecurityService);
  private readonly toast = inject(CustomToastService);
  private readonly userInfo = inject(UserInfoService);
  protected readonly dashboard = viewChild(DashboardComponent);
  private readonly sceneDialog = viewChild.required(SceneDialogComponent);
  /**
   * Replaced on entry and closed on leaving. Whoever works on later must keep hold of the visit it
   * began in, as `oncePainted` does, because this field may then hold the next one.
   */
  private visit = new Visit();
  /**
   * Set by the first `ionViewWillEnter` and never reset. It tells a return from the first entry,
   * and keeps the effect in the constructor from colouring the status bar before the page is
   * shown.
   */
  private wasShown = false;
  /**
   * Made once with the page, not for each visit: on a return it is long fulfilled, and what waits
   * for it runs almost at once.
   */
  private readonly firstPaint = painted().then(() => idle(FIRST_FRAMES_MS));

  readonly from = input<string>();
  /** "1" opens the favourites. */
  readonly open_common_device = input<string>();

  protected readonly hasTwoPanes = signal(hasTwoPanes());
  /** The phone was turned upright with a device's page in the pane: that stays in front. */
  protected readonly isCovered = computed(
    () => this.navigator.hasPageInPane() && !this.hasTwoPanes(),
  );
  /**
   * The templates come first and don't count towards the limit, which cuts only the user's own
   * scenes, after they are put in the saved order.
   */
  readonly scenes = computed(() => {
    const scenes = inSavedOrder(this.intelligent.getSceneList(), this.userInfo.getSceneOrder());
    return [...this.intelligent.getSceneTemplate(), ...scenes.slice(0, SHOWN_SCENES)];
  });
  /**
   * The key is made of ids, with the name only where there is no id. A new name for a saved scene
   * therefore doesn't count as a move, but a new order, an added or a removed scene does.
   */
  protected readonly haveMoved = justChanged(
    () =>
      this.scenes()
        .map(({ id, name }) => id || name)
        .join(),
    SETTLE_MS,
  );
  /**
   * Holds the scene while its dialog runs and is undefined otherwise.
   */
  readonly currentScene = signal<EditingScene | undefined>(undefined);
  /** Devices without a room have an entry of their own. */
  readonly roomListLength = computed(
    () => this.home.getRooms().length || Number(this.home.getRoster().length > 0),
  );
  /**
   * Written by `watchGateways` and `getGatewayState`. It outlives a visit, so on a return the last
   * word stands until the next look.
   */
  readonly gateWayErrorText = signal<GatewayTrouble>('');
  protected readonly phoneTrouble = computed(() =>
    phoneTrouble({
      isPhoneOffline: connectionType() === 'none',
      hasInternet: this.global.isNetworkAvailable(),
      model: this.discover.getGwModel(),
      road: this.discover.getRoadTrouble(),
    }),
  );
  readonly gateWayDialogVisible = signal(false);
  /** Many scenes run without that gateway, or near it: who has read of the trouble gets them back. */
  protected readonly isBannerRead = linkedSignal({
    source: this.gateWayErrorText,
    // A new trouble, say "lan" after "offline", makes the banner unread again. A poll that sets
    // the same word does not, because a signal tells its readers only of a changed value.
    computation: () => false,
  });
  /**
   * Only the user's own scenes count: one scene beside two templates leaves nothing to sort.
   */
  protected readonly isSortBtnVisible = computed(
    () => this.scenes().filter(({ is_template }) => !is_template).length > 1,
  );
  protected readonly reasons = [1, 2, 3, 4, 5];

  constructor() {
    const pane = inject(ActivatedRoute).routeConfig?.children;
    // A rehearsal has no route.
    if (pane) this.navigator.offerPane(pane.map(({ path }) => path!));
    // `onTwoPanesChange` returns the function that ends the listening, and that is what is handed
    // to `onDestroy`.
    inject(DestroyRef).onDestroy(onTwoPanesChange((twoPanes) => this.hasTwoPanes.set(twoPanes)));
    effect(() => {
      // Read before the condition on purpose. `wasShown` and `visit` are no signals, so if the
      // condition failed on the first run and this had not been read, the effect would depend on
      // nothing and never run again.
      this.isCovered();
      if (this.wasShown && !this.visit.closed) this.colourStatusBar();
    });
  }

  ionViewWillEnter(): void {
    // Comes first, since the subscriptions below are added to it and `oncePainted` remembers it.
    this.visit = new Visit();
    this.analysis.onPageBegin(PAGE);
    const fromWelcome = this.from() === 'welcome';
    const tellSecurity = () =>
      this.messages.sendMessage({ source: 'app', action: 'update_security' });

    // The first time, the welcome page has just asked.
    if (this.wasShown) {
      this.intelligent.getSceneListFromCloud(this.home.getHomeId(), () =>
        this.messages.sendMessage({ source: 'app', action: 'update_scene' }),
      );
    }
    this.wasShown = true;
    // Where other pages have their way back, this one leads on to the account.
    this.dialogs.catchSecondTap();
    // The same function serves as both callbacks, so the message goes out whichever of them is
    // called.
    this.oncePainted(() => this.security.getSecurityConfig(tellSecurity, tellSecurity));
    this.visit.add(
      this.messages.getMessage().subscribe((message) => {
        // The page's own "check_ota" has the source "home" and is passed over here.
        if (message.source === 'app') this.onMessage(message);
      }),
    );
    // These events bring the banner up to date without waiting for the next poll. They are heard
    // during the patience after the start as well.
    const lookAgain = () => this.getGatewayState();
    for (const topic of [Connected, Connecting, Closed]) {
      this.visit.add(this.bus.subscribe(topic, lookAgain));
    }
    this.visit.add(this.bus.subscribe(CmdShadowEvent.UpdateAccepted, lookAgain));
    if (fromWelcome) tellSecurity();
    this.watchGateways(fromWelcome);
    this.colourStatusBar();
  }

  ionViewDidEnter(): void {
    // The page before may have said why it leads here.
    this.toast.hideUnlessFailure();
    // Closed on entry and not in `initCurrentHome`, which also runs on a reload, while the user
    // may still be reading.
    this.gateWayDialogVisible.set(false);
    this.initCurrentHome();
    this.home.formBackground = true;
    // A page may lead here from the middle of an installer's work.
    this.engmode.clearInEngmode();
    this.engmode.setIsTrial(false);
    this.oncePainted(() => this.messages.sendMessage({ source: 'home', action: 'check_ota' }));
    this.adding.goOn('/myHome');
  }

  ionViewWillLeave(): void {
    // Ends the subscriptions and timers of this visit and marks it closed, which also cancels the
    // questions that still wait in `oncePainted`.
    this.visit.unsubscribe();
    this.analysis.onPageEnd(PAGE);
    setStatusBarText('dark');
  }

  onSelectScene(scene: EditingScene): void {
    if (scene.is_template) {
      // The address carries no scene, so the template has to be set as the current one before the
      // page opens.
      this.intelligent.setCurrentScene(scene);
      this.navigator.navigateForward('/scene/detail');
      return;
    }
    this.currentScene.set(scene);
    void this.sceneDialog()
      .run(scene)
      .then(() => this.currentScene.set(undefined));
  }

  onViewScene(): void {
    if (this.discover.canHomeEdit()) this.navigator.navigateForward('/scene');
  }

  onSortScene(): void {
    if (this.discover.canHomeEdit()) this.navigator.navigateForward('/myHome/scene_sort');
  }

  onShowGatewayDialog(): void {
    // A gateway that waits to be set up needs a page to do so, not an explanation, so the banner
    // leads straight there and stays unread.
    if (this.gateWayErrorText() === 'ap') {
      this.navigator.navigateForward('/manage/gateway-reset', { gatewayType: 'Gateway_COO' });
    } else {
      this.gateWayDialogVisible.set(true);
      this.isBannerRead.set(true);
    }
  }

  goToAddRoom(): void {
    this.navigator.navigateForward('/manage/room', { from: 'home' });
  }

  /** Asking the cloud takes a slow phone some frames, for which the first cards don't wait. */
  private oncePainted(ask: () => void): void {
    // Visit and home are noted now and compared when the promise is fulfilled. Reading
    // `this.visit` only then could find the open visit of a later entry and ask twice.
    const { visit } = this;
    const homeId = this.home.getHomeId();
    void this.firstPaint.then(() => {
      // Another home is chosen, or the user signed out, a moment before the page is left.
      if (!visit.closed && homeId === this.home.getHomeId()) ask();
    });
  }

  private colourStatusBar(): void {
    setStatusBarText(this.isCovered() ? 'dark' : 'light');
  }

  private onMessage({ action }: AppMessage): void {
    switch (action) {
      case 'things_update':
      case 'update_room':
        // Both cases share this call, and other actions do nothing. The rooms or things may be
        // gone, or there may be another home by now.
        this.initCurrentHome();
    }
  }

  private initCurrentHome(): void {
    const homes = this.home.getHomeListFromStorage();
    const homeId = this.home.getHomeId();
    this.checkHomeInfo();
    // The home that ought to be shown, which need not be the loaded one. With "a" loaded and "b"
    // returned, "b" replaces it and nothing below runs. With equal ids the stored record is set
    // again, which brings in a new name.
    const home = this.home.getCurrentHome(homeId, homes);
    // What is loaded belongs to a home that the user has left.
    if (home && home.homeId !== homeId) return this.choice.replaceBy(home);
    if (home) this.home.setHomeInfo(home);
    // Reached with an empty id when there is no home to replace it by.
    if (!homeId) return this.navigator.navigateRoot('/welcome');
    // From the welcome page the list just read is handed on and the check runs at once. Otherwise
    // it gets no list and waits for the first paint.
    if (this.from() === 'welcome') this.choice.check(homeId, AT_HOME, homes);
    else this.oncePainted(() => this.choice.check(homeId, AT_HOME));
  }

  private checkHomeInfo(): void {
    // Devices without a room make `roomListLength` 1, so such a home is not taken for an empty
    // one.
    if (!this.roomListLength() && !this.home.getGatewayInfo()) {
      this.navigator.navigateRoot('/myHome/init');
    }
  }

  private watchGateways(fromWelcome: boolean): void {
    // With an empty road only the life of the gateways counts, so this gives "", "offline" or
    // undefined, but not "lan" or "ap".
    const trouble = gatewayTrouble({ ...this.gateways(), model: '' });
    // A home without gateways gets no poll, and a word left from a former visit is cleared.
    if (trouble === undefined) {
      this.gateWayErrorText.set('');
      return;
    }
    // Belongs to the visit, so leaving the page stops it. The first look comes after one interval,
    // not at once.
    const poll = () => this.visit.every(GATEWAY_POLL_MS, () => this.getGatewayState());
    if (fromWelcome) {
      this.gateWayErrorText.set(trouble);
      this.visit.after(GATEWAY_PATIENCE_MS, poll);
    } else {
      poll();
    }
  }

  private getGatewayState(): void {
    const trouble = gatewayTrouble({
      ...this.gateways(),
      model: this.discover.getGwModel(),
    });
    // Undefined means that no gateway is listed just now. The last word then stays, and only
    // `watchGateways` clears it.
    if (trouble !== undefined) this.gateWayErrorText.set(trouble);
  }

  private gateways() {
    const leader = this.home.getGatewayInfo();
    // A leading gateway decides alone: with `alive` at 0 it counts as lost, whatever `isGwOnline`
    // says. That is asked only when there is no leader.
    return {
      hasGateway: !!leader || this.home.getGateways().length > 0,
      isGatewayAlive: leader ? leader.alive === 1 : this.discover.isGwOnline(),
      hasSocket: this.home.getDevicesOfType('BlemeshGateway').length > 0,
      isSocketAlive: this.discover.isBLEGwOnline(),
    };
  }
}
