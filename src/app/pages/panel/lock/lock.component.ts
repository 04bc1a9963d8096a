import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { tuya } from '../../../platform/tuya';
import { CustomToastService } from '../../../service/custom-toast.service';
import { DeviceService } from '../../../service/device.service';
import { isK481Lock, isTuyaLock } from '../../../service/device/type-lists';
import { EventBusService } from '../../../service/event/event-bus.service';
import { HomeNews } from '../../../service/home/home-news';
import { UnlockRequests } from '../../../service/lock/unlock-requests';
import { LogService } from '../../../service/log.service';
import { TextService } from '../../../service/text.service';
import { HOME } from '../../../service/navigator/address';
import type { NatType } from '../../../service/webrtc-signalling';
import { PREPARED_FOR_MS, WebrtcService } from '../../../service/webrtc.service';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { DevicePanel } from '../panel-frame/device-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { readLockManuals } from '../../user/center/help/manuals';
import { FrontDoorComponent } from './front-door.component';
import {
  batteryOf,
  canUnlock,
  doorStatusOf,
  familyOf,
  isM137,
  isRemoteLock,
  manualOf,
  tellsDoor,
} from './lock-state';
import { PlatformLock } from './platform-lock';
import { RemoteUnlock } from './remote-unlock';

const UNLOCK_WITHIN_MS = 15_000;
const MINUTE_MS = 60_000;

/** A smart lock: how its door stands, opening it from afar, and the ways to all its pages. */
@Component({
  selector: 'app-lock',
  templateUrl: './lock.component.html',
  styleUrl: './lock.component.scss',
  imports: [ShareModule, PanelFrameComponent, FrontDoorComponent],
  providers: [PlatformLock, RemoteUnlock],
})
export class LockComponent extends DevicePanel {
  private readonly bus = inject(EventBusService);
  private readonly devices = inject(DeviceService);
  private readonly log = inject(LogService);
  private readonly news = inject(HomeNews);
  private readonly platform = inject(PlatformLock);
  private readonly requests = inject(UnlockRequests);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly webrtc = inject(WebrtcService);
  protected readonly unlocking = inject(RemoteUnlock);

  private readonly now = signal(new Date());
  private readonly isToldByPlatform = computed(() => familyOf(this.device())?.name === 'platform');
  /** Else the door may have been opened since, and nobody has heard of it. */
  private readonly isKnown = computed(() => {
    if (this.isToldByPlatform()) return this.platform.isInReach();
    // What an installer sees comes by the broker, too, but the home isn't asked for.
    const isTrial = !this.uiData.isNormalMode();
    return isTrial ? this.discover.isMqttConnected() : this.news.isUpToDate();
  });
  private readonly lock = computed(() => ({
    ...this.device(),
    ...(this.isToldByPlatform() && this.platform.told()),
  }));

  readonly isTuya = computed(() => isTuyaLock(this.device().type));
  readonly isVideoLock = computed(() => isK481Lock(this.device()));
  readonly isRemote = computed(() => isRemoteLock(this.device()));
  readonly tellsDoor = computed(() => tellsDoor(this.device()));
  readonly battery = computed(() => batteryOf(this.lock()));
  readonly doorStatus = computed(() =>
    this.isKnown() ? doorStatusOf(this.lock(), this.now()) : 'door_unknown',
  );
  readonly canUnlock = computed(() => this.isKnown() && canUnlock(this.lock()));
  /** Why nobody can say how the door stands. */
  readonly trouble = computed(() => {
    if (this.isKnown()) return '';
    if (this.discover.isOffline()) return 'common.offline';
    return this.discover.getRoadTrouble() && 'home.banner.no_road';
  });
  readonly natType = signal<NatType>('STUN/TURN');
  /** The question whether to unlock is open. */
  readonly isAsking = signal(false);
  /** What is asked may be answered until then; only a lock that has asked itself sets a time. */
  private askedUntil = Infinity;
  private question = new Visit();

  protected readonly natTypes = [
    { type: 'STUN/TURN', name: 'STUN/TURN', note: '' },
    { type: 'TURN', name: 'device.lock_panel.turn_only', note: 'device.lock_panel.turn_note' },
    { type: 'STUN', name: 'device.lock_panel.stun_only', note: '' },
  ] as const;

  constructor() {
    super();
    // Who has rung once more while the lock was being told has had no answer yet.
    effect(() => this.unlocking.isBusy() || untracked(() => this.askForVisitor()));
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const lock = this.device();
    this.now.set(new Date());
    this.visit.every(MINUTE_MS, () => this.now.set(new Date()));
    this.visit.add(() => this.isAsking.set(false));
    if (this.isToldByPlatform()) this.platform.follow(this.visit, lock);
    if (this.isTuya()) this.listenToRequests();
    if (this.isVideoLock()) {
      this.initWebRTCClient();
      this.visit.every(PREPARED_FOR_MS, () => this.initWebRTCClient());
    }
  }

  override onBack(): void {
    // A ring or a link may have led here from the middle of some work, also from beside the home.
    const isFromCard = ['', `${HOME}/room_detail`].includes(this.from() ?? '');
    if (isFromCard) this.navigator.navigateBack(HOME);
    else this.navigator.pop();
  }

  ask(until = Infinity): void {
    this.question.unsubscribe();
    this.question = new Visit();
    this.visit.add(this.question);
    this.askedUntil = until;
    this.isAsking.set(true);
  }

  onUnlockConfirmed(): void {
    this.isAsking.set(false);
    this.unlocking.unlock(this.visit, this.device(), UNLOCK_WITHIN_MS, this.askedUntil);
  }

  onUnlockCancelled(): void {
    this.isAsking.set(false);
    this.requests.end(this.device().iotId ?? '');
    if (isM137(this.device())) this.unlocking.refuse(this.visit, this.device(), UNLOCK_WITHIN_MS);
  }

  onNatTypePress(natType: NatType): void {
    this.natType.set(natType);
    this.initWebRTCClient();
  }

  toRecords(): void {
    if (this.discover.showOfflineMessage()) return;
    this.navigator.open('/device/lock-event-history', { deviceId: this.deviceId() });
  }

  toTemporaryPasswords(): void {
    if (this.discover.showOfflineMessage()) return;
    this.navigator.open('/device/lock-temporary-password', { deviceId: this.deviceId() });
  }

  toLiveVideo(): void {
    if (this.discover.showOfflineMessage()) return;
    const { id: deviceId, iotId = '' } = this.device();
    if (this.isTuya()) {
      const { visit } = this;
      tuya.goToLivePlayer({ iotId }).catch((error: unknown) => {
        this.log.warn('LockComponent goToLivePlayer', error);
        if (!visit.closed) this.toast.showErrorToast('get_stream_fail');
      });
    } else if (this.discover.isMqttConnected()) {
      this.navigator.navigateForward('/device/lock-video', { deviceId, natType: this.natType() });
    } else {
      this.toast.showErrorToast('lock_mqtt_fail');
    }
  }

  toPage(url: string): void {
    if (this.canEdit()) this.navigator.open(url, { deviceId: this.deviceId() });
  }

  async toUserGuide(): Promise<void> {
    if (!this.canEdit()) return;
    const { visit } = this;
    const manuals = await readLockManuals(this.texts.language);
    if (visit.closed) return;
    // Else the place would name a manual of the list that was loaded last.
    this.devices.setDeviceManuals(manuals);
    const index = manualOf(this.device());
    this.navigator.navigateForward('/userCenter/product_manual_list', { index });
  }

  /** A lock has Wi-Fi of its own, and joins no gateway. */
  protected override canRejoin(): boolean {
    return false;
  }

  private canEdit(): boolean {
    return !this.discover.showOfflineMessage() && this.discover.canDeviceEdit(this.device());
  }

  private initWebRTCClient(): void {
    this.webrtc.initWebRTCClient(this.deviceId(), this.natType());
  }

  private askForVisitor(): void {
    const { iotId = '' } = this.device();
    const until = this.requests.openUntil(iotId);
    if (!until || this.unlocking.isBusy() || this.visit.closed) return;
    this.platform.stopWaiting();
    this.ask(until);
    const { question } = this;
    // By the clock: a phone that sleeps stops timers, and nobody stands at the door any more.
    question.every(1000, () => {
      if (this.requests.openUntil(iotId)) return;
      question.unsubscribe();
      // Else a silent lock has let him in after all.
      const isLate = Date.now() >= until;
      if (isLate && this.isAsking()) this.toast.showAlertErrorToast('remote_unlock_late');
      this.isAsking.set(false);
    });
  }

  /** Somebody has rung, and the lock asks whether to let him in. */
  private listenToRequests(): void {
    const { iotId = '' } = this.device();
    this.visit.add(
      this.bus.subscribe('remote_unlock_event', (request) => {
        if (request.iotId === iotId) this.askForVisitor();
      }),
    );
    this.askForVisitor();
    if (!isM137(this.device())) return;
    tuya
      .setRemoteUnlockListener({ iotId })
      .catch((error: unknown) => this.log.warn('LockComponent setRemoteUnlockListener', error));
  }
}
