/*
 * Shows the power, today's energy and the load of a track socket, and leads to the two settings
 * pages of its light. The displayed values are computed from the device record and from a counter
 * of today's energy. Entering the page, reloading it and asking for a new measurement all end in
 * the same query to the socket. The ways to the settings first check that the device is alive.
 */
import { Component, computed, inject } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { DevicePanel } from '../panel-frame/device-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { PowerReadingsComponent } from '../socket-parts/power-readings.component';
import { SocketRailComponent } from '../socket-parts/socket-rail.component';
import { TodaysEnergy } from '../socket-parts/todays-energy';

/** A rail of sockets: what it carries, and the way to the settings of its light. */
@Component({
  selector: 'app-track-socket',
  templateUrl: './track-socket.component.html',
  styleUrl: './track-socket.component.scss',
  imports: [ShareModule, PanelFrameComponent, PowerReadingsComponent, SocketRailComponent],
})
export class TrackSocketComponent extends DevicePanel {
  private readonly api = inject(CmdApiService);
  private readonly toast = inject(CustomToastService);
  private readonly today = new TodaysEnergy();

  protected readonly WORDS = {
    power: 'tracksocket_panel.current_power',
    powerUnit: 'tracksocket_panel.watts',
    energy: 'tracksocket_panel.today_electricity_consumption',
    energyUnit: 'tracksocket_panel.degree',
  };

  /**
   * A dash marks an offline device, whatever power was last recorded. When it is online, a missing
   * reading shows as 0.
   */
  readonly power = computed(() => (this.isOffline() ? '-' : this.device().powerCurrent || 0));
  readonly electricity = computed(() => this.today.counted());
  readonly isWaveOff = computed(() => numberOf(this.device().waveEnable) === 0);
  /** A word of "tracksocket_panel". A load that is known to be low is not worth one. */
  readonly load = computed(() => {
    const gear = this.device().gearCurrent;
    // Just a gear reported as "low" leaves the word out. "middle" becomes "medium", "high" stays,
    // and any other value, a missing one included, falls through to "low".
    if (gear === 'low') return undefined;
    return gear === 'middle' ? 'medium' : gear === 'high' ? 'high' : 'low';
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // The energy is followed under the id from the page, while the query takes the id from the
    // device record.
    this.visit.add(this.today.follow(this.deviceId()));
    this.visit.add(this.returns.subscribe(() => this.toast.hideToast()));
    this.query();
  }

  protected override onReload(): void {
    this.query();
  }

  /**
   * The query is handed over as a callback, and its boolean result says whether a request went
   * out.
   */
  syncPower(): void {
    this.measureAnew(() => this.query());
  }

  goToWaveLighting(): void {
    if (!this.device().alive) this.toast.showErrorToast('device_offline');
    else this.navigator.open('/device/track-socket-lighting', { id: this.deviceId() });
  }

  /**
   * The order of the checks decides the message: a socket that is offline and has its wave control
   * off is reported as offline. The wave setting matters here alone; the page for wave lighting
   * opens without it, as that is where it is switched on.
   */
  goToColorMixing(): void {
    if (!this.device().alive) this.toast.showErrorToast('device_offline');
    else if (this.isWaveOff()) this.toast.showErrorToast('open_light_first');
    else this.navigator.open('/device/track-socket-colormixing', { id: this.deviceId() });
  }

  protected override canRejoin(): boolean {
    return false;
  }

  /** The id becomes part of a topic, so it is the home's, never what a link has put into the address. */
  private query(): boolean {
    const { id } = this.device();
    // Without an id in the device record nothing is sent and the result is false.
    return !!id && this.api.queryTrackSocketPower(id, { enable: 1 });
  }
}
