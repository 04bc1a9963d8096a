import { Component, EnvironmentInjector, inject, input, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { HomeMenuComponent } from '../../components/home-menu/home-menu.component';
import { loadPictures } from '../../components/icon/icon.component';
import { RoomPictureComponent } from '../../components/room-picture/room-picture.component';
import { hideSplashScreen } from '../../platform/splash-screen';
import { setStatusBarText } from '../../platform/status-bar';
import { HttpService } from '../../service/api/http.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { PhoneInfoService } from '../../service/device/phone-info.service';
import { EngmodeService } from '../../service/engmode.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { GlobalUpdateService } from '../../service/global-update.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { type AppMessage, MessageService } from '../../service/helper/message.service';
import { HomeChoiceService } from '../../service/home-choice.service';
import { HomeService } from '../../service/home.service';
import { DEVICES, HomeKnowledge } from '../../service/home/home-knowledge';
import { LaunchTarget } from '../../service/home/launch-target';
import { IntelligentService } from '../../service/intelligent.service';
import { LinkedPanel, hasPage, namesDevice } from '../../service/navigator/linked-panel';
import { LogService } from '../../service/log.service';
import type { HomeRecord } from '../../service/model/home';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { HomeGuard } from '../../service/security/home-guard';
import { idle } from '../../utils/idle';
import { Visit } from '../../utils/visit';
import { ShareModule } from '../share/share.module';

/** Short enough for a hurry, long enough that the picture doesn't flicker past. */
const SHORTEST_VISIT_MS = 1500;
const SPLASH_MS = 1000;
/** How often, and how long, the device of a link is looked for in a home that is still loading. */
const LINK_POLL_MS = 500;
const LINK_WAIT_MS = 15_000;
/** How much longer than the things the rooms may take. */
const ROOMS_WAIT_MS = 10_000;
/** How long the list of homes may take that shows whether a link's home is the user's. */
const HOMES_WAIT_MS = 3_000;

type State = 'default' | 'network_error' | 'no_gateway_info';

/**
 * Loads the home before its first screen: what is stored at once, what the cloud says as it comes.
 * Every change of the current home leads through here.
 */
@Component({
  selector: 'app-welcome',
  templateUrl: './welcome.page.html',
  styleUrl: './welcome.page.scss',
  imports: [ShareModule, HomeMenuComponent, RoomPictureComponent],
})
export class WelcomePage implements ViewWillEnter, ViewWillLeave {
  private readonly bus = inject(EventBusService);
  private readonly choice = inject(HomeChoiceService);
  private readonly device = inject(PhoneInfoService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly engmode = inject(EngmodeService);
  private readonly globalUpdate = inject(GlobalUpdateService);
  private readonly home = inject(HomeService);
  private readonly http = inject(HttpService);
  private readonly injector = inject(EnvironmentInjector);
  private readonly intelligent = inject(IntelligentService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly launch = inject(LaunchTarget);
  private readonly log = inject(LogService);
  private readonly messages = inject(MessageService);
  private readonly navigator = inject(NavigatorService);
  private readonly panel = inject(LinkedPanel);
  private readonly toast = inject(CustomToastService);
  private visit = new Visit();

  /** "login" after a sign-in. */
  readonly from = input('');
  /** The home to open in place of the current one. */
  readonly homeId = input('');

  /** What the page says; "default" while it loads. */
  readonly message = signal<State>('default');
  /** A retry is under way. */
  readonly showLoading = signal(false);
  readonly homes = signal<readonly HomeRecord[]>([]);
  readonly shownHomeId = signal<string | null>(null);

  private welcomeStartTime = 0;
  private homeError = false;
  /** Nothing was stored of these: the cloud's first answers lead on. */
  private readonly awaited = new Set<'things' | 'rooms'>();
  private isLoaded = false;
  private toldToWidgets = '';
  /** The cloud has told just now which homes are the user's. */
  private knowsHomes = false;
  private navigation?: Visit;
  /** Ends when the page has led on: a link that comes after that is the running app's. */
  private leading = new Visit();

  constructor() {
    // Asks at once, before all else: the house may be in alarm.
    inject(HomeGuard);
  }

  ionViewWillEnter(): void {
    this.visit.unsubscribe();
    this.visit = new Visit();
    this.leading = new Visit();
    this.leading.add(this.launch.asked.subscribe(() => this.onTarget()));
    this.visit.add(this.leading);
    this.welcomeStartTime = Date.now();
    setTimeout(hideSplashScreen, SPLASH_MS);
    this.reset();
    this.chooseLinkedHome();
    this.loadHomes();
    // The first cards have their icons at once.
    loadPictures();
  }

  ionViewWillLeave(): void {
    setStatusBarText('dark');
    this.visit.unsubscribe();
  }

  onViewUserCenter(): void {
    this.navigator.navigateForward('/userCenter');
  }

  async onRetry(): Promise<void> {
    this.showLoading.set(true);
    const reachable = await this.http.getCurrentNetworkStatus().catch(() => 0);
    this.log.log('WelcomePage verifyNetwork Network status:', reachable);
    if (!reachable) {
      this.showLoading.set(false);
    } else if (this.homeError) {
      this.homeError = false;
      this.askHomes();
    } else {
      // The home may be none of the user's any more, whatever the list said before.
      this.askHomes();
      this.globalUpdate.getThingShadowByHttp();
    }
  }

  /** A home that the user chose makes a link's target pointless. */
  onChangeHome(homeId: string): void {
    this.launch.clearFromQSInfo();
    this.choice.change({ homeId });
    this.loadHomes();
  }

  /** Leaves nothing of the home before. */
  private reset(): void {
    this.discover.stop();
    this.home.dataExist = true;
    this.home.clearData();
    this.home.clearGatewayInfo();
    this.engmode.setIsTrial(false);
    this.engmode.clearInEngmode();
    // A link or a notice leads here from the middle of an installation, too.
    this.engmode.exitUnfinishedTpl();
    this.intelligent.setIsEngMode(false);
    this.message.set('default');
    this.showLoading.set(false);
    setStatusBarText('light');
    this.intelligent.cleanScene(true);
    this.visit.add(
      this.messages.getMessage().subscribe((message) => {
        if (message.source === 'app') this.onMessage(message);
      }),
    );
  }

  /** A link or a notice may also name a home that the user has left: then the open one stays. */
  private chooseLinkedHome(): void {
    const asked = this.from() === 'login' ? '' : this.homeId();
    const homeId = this.launch.fromQSInfo.homeId || asked;
    if (this.home.isOwnHome(homeId)) this.choice.change({ homeId });
  }

  private loadHomes(): void {
    this.homeError = false;
    this.isLoaded = false;
    this.knowsHomes = false;
    this.home.initHomeListFromCache(
      () => this.prepareHome(),
      () => this.home.setHomeInfo(),
    );
    // Tells by "change_home" when another home than the stored one is to be shown.
    this.askHomes();
  }

  private askHomes(): void {
    const { leading } = this;
    const onHomes = (isRemoved: boolean) => {
      this.knowsHomes = true;
      if (isRemoved) this.choice.tellRemoval();
      if (!leading.closed && this.isForOther()) this.onTarget();
    };
    this.home.initCurrentHome(onHomes, undefined, leading);
  }

  /** A link or a notice is about another home than this one. */
  private isForOther(): boolean {
    const { homeId } = this.launch.fromQSInfo;
    return !!homeId && homeId !== this.home.getHomeId();
  }

  private prepareHome(): void {
    this.isLoaded = false;
    this.navigation?.unsubscribe();
    const homeId = this.home.getHomeId();
    this.shownHomeId.set(homeId);
    this.log.log('WelcomePage prepareHome', homeId);
    if (homeId) {
      this.home.signInToLockPlatform();
      this.intelligent.getSceneListFromCloud(homeId, () =>
        this.messages.sendMessage({ source: 'app', action: 'update_scene' }),
      );
      this.loadHome(homeId);
      this.globalUpdate.init();
      this.discover.init(homeId);
      this.homes.set(this.home.getHomeListFromStorage());
    } else {
      this.discover.stop();
      this.home.cleanHomeGateway();
      this.home.saveDataToWidget();
      this.announceReady();
      this.leaveSoon(() => this.navigator.navigateRoot('/myHome/init'));
    }
    void this.discover.startCheckNetwork();
  }

  private loadHome(homeId: string): void {
    const { awaited } = this;
    awaited.clear();
    this.toldToWidgets = '';
    this.globalUpdate.getShadowFromCache(undefined, () => awaited.add('things'));
    // Cards that the phone has kept show at once, though the rooms may not have come before it was put away.
    this.home.getRoomsFromCache(
      homeId,
      undefined,
      () => awaited.has('things') && awaited.add('rooms'),
    );
    this.tellWidgets();
    if (!awaited.size) this.onLoaded();
    this.globalUpdate.getThingShadowByHttp(undefined, () => {
      // A home that is shown from what was stored needs no cloud to open.
      if (awaited.has('things')) this.showError('no_gateway_info');
    });
  }

  /** Once for each loading. On a new phone, it is known only later which gateway they are to ask. */
  private tellWidgets(): void {
    const homeId = this.home.getHomeId() ?? '';
    const told = `${homeId} ${this.home.getGatewayInfo()?.id}`;
    if (told !== this.toldToWidgets) this.home.saveDataToWidget(homeId);
    this.toldToWidgets = told;
  }

  private onTold(part: 'things' | 'rooms'): void {
    if (!this.awaited.delete(part)) return;
    if (!this.awaited.size) this.onLoaded();
    // Without the rooms, no device has its name. But it can be switched.
    else if (part === 'things') this.newWait().after(ROOMS_WAIT_MS, () => this.onTold('rooms'));
  }

  private onLoaded(): void {
    this.isLoaded = true;
    this.announceReady();
    this.leadOn();
    this.useSpareTime().catch((error: unknown) => this.log.warn('WelcomePage rehearsal', error));
  }

  private async useSpareTime(): Promise<void> {
    const { leading } = this;
    const { rehearseHome } = await import('../home/rehearse-home');
    await idle();
    if (!leading.closed && !this.injector.destroyed) rehearseHome(this.injector);
  }

  private onMessage({ action }: AppMessage): void {
    if (action === 'change_home') {
      this.discover.stop();
      this.prepareHome();
    } else if (action === 'home_error') {
      this.homes.set([]);
      this.homeError = true;
      this.discover.stop();
      this.showError('network_error');
    } else if (action === 'things_error' && this.awaited.has('things')) {
      this.showError('no_gateway_info');
    } else if (action === 'things_update') {
      this.tellWidgets();
      this.onTold('things');
    } else if (action === 'update_room') {
      this.onTold('rooms');
    }
  }

  private showError(message: State): void {
    this.navigation?.unsubscribe();
    this.showLoading.set(false);
    this.message.set(message);
  }

  private announceReady(): void {
    this.bus.publish('app_ready');
    void this.device.initDevice();
  }

  /** A link or a notice has come while the page is shown, or the list in which its home may be. */
  private onTarget(): void {
    const isForOther = this.isForOther();
    const { homeId } = this.launch.fromQSInfo;
    if (isForOther && this.home.isOwnHome(homeId)) return this.ionViewWillEnter();
    if (isForOther && this.knowsHomes) {
      this.launch.clearFromQSInfo();
      this.tell('errors.not_your_home');
    }
    if (this.isLoaded) this.leadOn();
  }

  /** The home page, which comes next, clears all notices away. */
  private tell(words: string): void {
    this.toast.showAlertDialog(words, undefined, { text: 'confirm' });
  }

  /** Opens what a link or a notice asked for, else the home. */
  private leadOn(): void {
    const target = this.launch.fromQSInfo;
    if (!this.launch.fromQuickStart || !hasPage(target)) {
      // Asked at the last moment: on a new phone the rooms come after the things.
      const isBare = () => !this.home.getRooms().length && !this.home.getDevices().length;
      this.leaveSoon(() => this.navigator.navigateRoot(isBare() ? '/myHome/init' : '/myHome'));
    } else if (this.isForOther()) {
      // The list of homes leads on as soon as it is there.
      this.openHomeAfter(HOMES_WAIT_MS, () => 'errors.network_error');
    } else if (target.type === 'sps_overload') {
      // The history asks the cloud itself, and a socket under too much load shouldn't wait.
      this.leaveSoon(() => this.panel.open(target), 0);
    } else if (namesDevice(target)) {
      const wait = this.openHomeAfter(LINK_WAIT_MS, () =>
        this.knowledge.has(...DEVICES)
          ? this.home.wordsForMissing(target.deviceId)
          : 'errors.network_error',
      );
      wait.every(LINK_POLL_MS, () => {
        if (this.panel.open(target)) this.ledOn();
      });
    } else {
      // The way back leads through here, and then on to the home.
      this.leaveSoon(() => this.panel.open(target));
    }
  }

  /** Gives the target up then, and says why. */
  private openHomeAfter(delay: number, reason: () => string): Visit {
    const wait = this.newWait();
    wait.after(delay, () => {
      this.ledOn();
      this.tell(reason());
      this.navigator.navigateRoot('/myHome', { from: 'welcome' });
    });
    return wait;
  }

  private leaveSoon(open: () => void, shortestMs = SHORTEST_VISIT_MS): void {
    const delay = Math.max(0, shortestMs - (Date.now() - this.welcomeStartTime));
    this.newWait().after(delay, () => {
      this.ledOn();
      open();
    });
  }

  /** The page waits for one thing at a time, and only while it is shown. */
  private newWait(): Visit {
    this.navigation?.unsubscribe();
    this.navigation = new Visit();
    this.leading.add(this.navigation);
    return this.navigation;
  }

  private ledOn(): void {
    this.leading.unsubscribe();
    this.launch.clearFromQSInfo();
  }
}
