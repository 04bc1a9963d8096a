import { Injectable, Injector, inject, signal } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { environment } from '../../environments/environment';
import { onNativeEvent } from '../platform/native-events';
import { isPhone, phoneKind } from '../platform/phone';
import { type PushNotice, onPushNotice } from '../platform/push';
import { tuya } from '../platform/tuya';
import { EventBusService } from '../service/event/event-bus.service';
import { UIDataService } from '../service/helper/ui-data.service';
import { HomeChoiceService } from '../service/home-choice.service';
import { HomeService } from '../service/home.service';
import { DEVICES, HomeKnowledge } from '../service/home/home-knowledge';
import { HomeList } from '../service/home/home-list';
import { LaunchTarget } from '../service/home/launch-target';
import { LogService } from '../service/log.service';
import type { DeviceRecord } from '../service/model/device';
import { WayOut } from '../service/navigator/way-out';
import { NavigatorService } from '../service/navigator/navigator.service';
import { TextService } from '../service/text.service';
import { UserService } from '../service/user.service';
import { joinWords } from '../utils/languages';
import { once } from '../utils/once';
import { parseJson } from '../utils/parse-json';
import { LinkedPanel } from '../service/navigator/linked-panel';
import { Visitors } from './visitors';

/** What a notice of the cloud, or of the lock platform, says to the app. */
interface NoticeContent {
  action_type?: string;
  home?: string;
  deviceId?: string;
  spsId?: string;
  categoryCode?: string;
  /** The lock platform's id of the device. */
  devId?: string;
}

/** The push service's own kind of message without a notification. */
const SILENT = 2;
const DOORBELL = /有人按门铃|Someone rings the doorbell/;
/** The lock platform needs a moment after a start. */
const LOCK_VIEW_MS = 1000;
const LOCK_PANEL_MS = 3000;
/** Nobody stands at the door any more who has rung before that. */
const WAITS_FOR_MS = 60_000;

/** Notifications: what the app does when one arrives, or when the user opens it. */
@Injectable({ providedIn: 'root' })
export class PushMessages {
  private readonly alerts = inject(AlertController);
  private readonly bus = inject(EventBusService);
  private readonly choice = inject(HomeChoiceService);
  private readonly home = inject(HomeService);
  private readonly homes = inject(HomeList);
  private readonly injector = inject(Injector);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly launch = inject(LaunchTarget);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly wayOut = inject(WayOut);
  private readonly panel = inject(LinkedPanel);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);
  private readonly user = inject(UserService);
  private readonly visitors = inject(Visitors);
  private hasAlert = false;

  /** Events of the lock platform's own plug-in. */
  listenToLocks(): void {
    if (!isPhone()) return;
    onNativeEvent<{ eventType: string; devId: string }>(
      'TuyaPushMessageDidReceived',
      ({ eventType, devId }) => {
        this.log.log('PushMessages lock platform', eventType);
        if (eventType === 'ring_doorbell') this.showLockView(devId);
        if (eventType === 'remote_unlock') this.openLockPanel(devId);
      },
    );
  }

  /** Once in a run, after the first home has loaded. */
  init(): void {
    if (this.user.getAccessToken()) {
      void this.user.initXGPush();
      // The phone's may have changed since the login.
      void this.user.setUserLanguage();
    }
    if (isPhone()) onPushNotice((notice, opened) => this.onNotice(notice, opened));
  }

  private onNotice(notice: PushNotice, opened: boolean): void {
    // Meant for somebody who has signed out.
    if (!this.user.getAccessToken()) return;
    const content = notice.actionType === SILENT ? undefined : contentOf(notice);
    if (!content?.action_type && !content?.categoryCode) return;
    this.log.log('PushMessages onNotice', content.action_type, content.categoryCode, opened);

    const { action_type, categoryCode, home = '', deviceId = '', devId = '' } = content;
    const actions = environment.xgActionType;
    if (action_type === actions.logout) {
      this.user.loginOut();
    } else if (action_type === actions.lowBattery) {
      this.showLowBattery(notice, home);
    } else if (action_type === actions.unbind) {
      if (home === this.home.getHomeId()) this.showGatewayUnbound();
    } else if (action_type === actions.exit) {
      this.startAnew();
    } else if (action_type === actions.lock_event && opened) {
      this.open('lock_event', '/device/lock-event-history', home, deviceId);
    } else if (action_type === actions.sps_overload && opened) {
      this.open('sps_overload', '/device/sps-overload-history', home, content.spsId);
    } else if (categoryCode === actions.ipc_doorlock && devId && opened) {
      this.showLockView(devId);
    } else if (categoryCode === 'jtmspro') {
      this.openLockPanel(devId, opened);
    }
  }

  private showLowBattery({ title, content }: PushNotice, homeId: string): void {
    const isElsewhere = homeId !== this.home.getHomeId();
    const home = this.home.getHomeListFromStorage().find((each) => each.homeId === homeId);
    const device = content || this.texts.get('alert.device');
    void this.alert(
      title || this.texts.get('alert.low_battery'),
      joinWords(this.texts, device, this.texts.get('alert.low_battery_text')),
      { text: this.texts.get('alert.get_it') },
      isElsewhere ? home?.homeName : undefined,
    );
  }

  private showGatewayUnbound(): void {
    void this.alert(this.texts.get('alert.gateway_unbind'), '', {
      text: this.texts.get('alert.confirm'),
      handler: () => this.startAnew(),
    });
  }

  private startAnew(): void {
    const go = () => {
      const homeId = this.home.getHomeId();
      // What he was told of it lay under the question whether to save.
      if (homeId && !this.home.isOwnHome(homeId)) this.choice.tellRemoval();
      this.navigator.navigateRoot('/welcome');
    };
    this.wayOut.follow(() => this.wayOut.leave(go));
    // Whoever stays to save something may have lost a home, and with it the right to its doors.
    if (!this.navigator.leadsTo('/welcome')) this.homes.askWhetherLeft();
  }

  /** One at a time: the next battery notice comes soon enough. */
  private async alert(
    header: string,
    message: string,
    button: { text: string; handler?: () => void },
    subHeader?: string,
  ): Promise<void> {
    if (this.hasAlert) return;
    this.hasAlert = true;
    const alert = await this.alerts.create({
      mode: 'ios',
      header,
      subHeader,
      message,
      buttons: [button],
    });
    const withdraw = this.bus.subscribe('signed_out', () => void alert.dismiss());
    await alert.present();
    await alert.onDidDismiss();
    withdraw();
    this.hasAlert = false;
  }

  private open(type: string, route: string, homeId: string, deviceId = ''): void {
    if (!homeId || !deviceId) return;
    if (!this.launch.ask({ type, homeId, route, deviceId })) this.panel.follow();
  }

  /** The lock platform's own page shows the door live, so it lies behind the second password, too. */
  private showLockView(devId: string): void {
    const open = () =>
      void tuya
        .goToAlarm({ devId })
        .catch((error: unknown) => this.log.warn('PushMessages goToAlarm', error));
    this.onceAtLock(devId, LOCK_VIEW_MS, ({ id: deviceId }) => {
      if (this.navigator.isShown('/device/lock', { deviceId })) open();
      else this.bus.publish('lock_panel_clicked', { from: 'equip-card', data: { deviceId }, open });
    });
  }

  private openLockPanel(devId: string, isTapped = false): void {
    this.onceAtLock(devId, LOCK_PANEL_MS, ({ id: deviceId }) => {
      // Nothing but his own tap takes an installer away from the home that he works in.
      if (!this.uiData.isNormalMode()) {
        if (isTapped) this.open('panel', '/device/lock', this.home.getHomeId() ?? '', deviceId);
        return;
      }
      if (this.navigator.isShown('/device/lock', { deviceId })) return;
      const target = { type: 'panel', homeId: '', route: '/device/lock', deviceId, irDeviceId: '' };
      this.wayOut.follow(() => this.panel.open(target, this.navigator.getCurrentUrl()));
    });
  }

  /**
   * Opens no door that isn't this home's, whichever account the platform has signed in. The ring may have
   * started the app, which knows no lock yet, or another visitor may still wait for his answer.
   */
  private onceAtLock(devId: string, ms: number, open: (lock: DeviceRecord) => void): void {
    const isLate = signal(false);
    const find = () => this.home.getDevices().find(({ iotId }) => iotId === devId);
    const isClear = () => {
      const lock = find();
      return lock
        ? !this.visitors.isAskedAtOther(lock.id)
        : isLate() || this.knowledge.isGone(devId, ...DEVICES);
    };
    setTimeout(() => isLate.set(true), WAITS_FOR_MS);
    setTimeout(() => {
      once(this.injector, isClear, () => {
        const lock = find();
        const isHis = this.user.getAccessToken() && this.home.isOwnHome(this.home.getHomeId());
        if (lock && isHis) open(lock);
      });
    }, ms);
  }
}

function contentOf({ title = '', customContent }: PushNotice): NoticeContent | undefined {
  if (phoneKind() === 'android') return customContent;
  const { custom, ...content } = customContent ?? {};
  if (custom) return (parseJson(custom) || undefined) as NoticeContent | undefined;
  const isFromLockPlatform = DOORBELL.test(title) || content['categoryCode'] === 'jtmspro';
  return isFromLockPlatform ? content : undefined;
}
