/*
 * Shows how strong a lock's Wi-Fi signal is, as a word and as bars, and leads to the setup for
 * another network. The first entry asks for a new reading and tells the user if none comes;
 * reloads ask again without a message. A reading from the platform is kept here and takes
 * precedence over the one in the device state. Strength and bars follow from whichever applies.
 */
import { Component, computed, signal } from '@angular/core';
import { tuya } from '../../../platform/tuya';
import { EVENT_ID } from '../../../service/analysis.service';
import { ShareModule } from '../../share/share.module';
import { LockFigureComponent } from '../lock-settings/lock-figure.component';
import { LockSettingsPage } from '../lock-settings/lock-settings-page';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { STRENGTHS, strengthOf } from './signal-strength';

const QUERY_MS = 10_000;

/** How well a lock hears its Wi-Fi, and the way to another network. */
@Component({
  selector: 'app-lock-network',
  templateUrl: './lock-network.component.html',
  styleUrl: './lock-network.component.scss',
  imports: [ShareModule, SettingsFrameComponent, LockFigureComponent],
})
export class LockNetworkComponent extends LockSettingsPage {
  protected readonly WAVES = [
    'M-42-142a62 62 0 0 1 84 0',
    'M-66-170a98 98 0 0 1 132 0',
    'M-90-198a134 134 0 0 1 180 0',
  ];
  /**
   * The wrapper keeps two cases apart: undefined means the platform hasn't answered, while an rssi
   * of null means it answered without a value.
   */
  private readonly ofPlatform = signal<{ rssi: unknown } | undefined>(undefined);
  private readonly take = ({ wifiSignal }: { wifiSignal?: number }) =>
    this.ofPlatform.set({ rssi: wifiSignal ?? null });
  /**
   * Entering the page again must neither repeat the query nor track the view twice.
   */
  private hasAsked = false;

  readonly tellsSignal = computed(() => this.device().type !== 'Lock_M137');
  /** Nothing for a lock that has never told it. */
  readonly strength = computed(() => {
    // A platform answer without a value counts as weak and doesn't fall back to the device's older
    // reading.
    const { rssi } = this.ofPlatform() ?? this.device();
    return rssi === undefined ? undefined : strengthOf(rssi);
  });
  /**
   * findIndex gives -1 while there is no strength, so the count runs from 0 to 3: "middle" is at
   * index 1 and lights 2 bars.
   */
  protected readonly bars = computed(() => STRENGTHS.findIndex((it) => it === this.strength()) + 1);

  changeWifi(): void {
    const { id, type } = this.device();
    const action = 'change_wifi';
    this.track(EVENT_ID.SETTING_EDIT, { action });
    const roomId = this.home.getDeviceRoomId(id);
    this.navigator.navigateForward('/device/device-config-tip', { id, roomId, type, action });
  }

  protected override onEnter(): void {
    if (this.hasAsked) return;
    this.hasAsked = true;
    if (this.tellsSignal() && !this.isOffline()) this.query();
    this.track(EVENT_ID.SETTINGS_VIEW, { type: 'Lock', settings: 'network' });
  }

  /** Somebody may have brought the router nearer. */
  protected override onReload(): void {
    if (!this.tellsSignal() || this.isOffline()) return;
    // A failed reload is ignored, and the last reading stays on the page.
    if (this.isOnPlatform()) tuya.getNetworkStatus(this.lock).then(this.take, () => undefined);
    else this.api.deviceQuery(this.device().id, this.lockCommand());
  }

  private query(): void {
    const { id } = this.device();
    if (this.isOnPlatform()) {
      this.askPlatform(tuya.getNetworkStatus(this.lock), {
        ms: QUERY_MS,
        ifLeft: 'end',
        done: this.take,
        // A build without the platform gets no answer either.
        failed: (code) =>
          ['timeout', 'UNIMPLEMENTED'].includes(code) && this.toast.showErrorToast('timeout'),
      });
    } else {
      // Here the reading isn't taken from the call itself: the lock's report is the effect waited
      // for, and strength then reads the device state.
      this.commands.confirm(this.visit, {
        send: () => this.api.deviceQuery(id, this.lockCommand()),
        effect: this.reports(),
        ms: QUERY_MS,
        error: 'timeout',
        ifLeft: 'end',
      });
    }
  }
}
