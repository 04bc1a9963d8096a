/*
 * Runs the panel of one socket channel: it reads the state from the device, sends switch commands
 * and asks for new readings. Channel, kind, power and switch state are all derived from the device
 * signal, so a report from the socket needs no further call to show. On entry a socket that
 * measures begins to follow its energy of the day, and the visit holds that subscription.
 */
import { Component, computed, inject } from '@angular/core';
import { timer } from 'rxjs';
import { switchOf } from '../../../service/cmd/control.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { channelName } from '../../../service/device/channels';
import { FIVE_PIN_SOCKET } from '../../../service/device/type-derivation';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { SwitchPanel } from '../panel-frame/switch-panel';
import { OutletButtonComponent } from '../socket-parts/outlet-button.component';
import { PowerReadingsComponent } from '../socket-parts/power-readings.component';
import type { SocketKind } from '../socket-parts/socket-holes.component';
import { TodaysEnergy } from '../socket-parts/todays-energy';

const REFRESH_MS = 2000;

/** One channel of a wall socket. Those of the Velta line measure, too. */
@Component({
  selector: 'app-socket-usb',
  templateUrl: './socket-usb.component.html',
  imports: [PanelFrameComponent, OutletButtonComponent, PowerReadingsComponent],
})
export class SocketUsbComponent extends SwitchPanel {
  private readonly toast = inject(CustomToastService);
  /**
   * Has to be made in a field initializer, because TodaysEnergy calls inject(), which works only
   * in an injection context.
   */
  private readonly today = new TodaysEnergy();
  /** A socket that cuts an overload off at once is seen to. */
  protected override readonly holdMs = 0;

  /** Only the socket with USB ports has a second one, whatever the address says. */
  readonly channel = computed(() =>
    this.device().type === 'Socket_3gang' ? this.switchIndex() : 1,
  );
  readonly name = computed(() =>
    this.device().id ? channelName(this.device(), this.channel()) : '',
  );
  /**
   * The second channel is the USB one. A '_1gang' type is three-pin unless its model is
   * FIVE_PIN_SOCKET; what is left, such as channel 1 of 'Socket_3gang', is five-pin.
   */
  readonly kind = computed<SocketKind>(() => {
    const { type, modelId } = this.device();
    if (this.channel() > 1) return 'usb';
    return type.endsWith('_1gang') && modelId !== FIVE_PIN_SOCKET ? 'three-pin' : 'five-pin';
  });
  readonly measures = computed(() => this.device().type.startsWith('Velta'));
  /** In watts. */
  readonly power = computed(
    () => (!this.isOffline() && Number(this.device().payload?.powerCurrent)) || '-',
  );
  /**
   * The meter's running total less the day's lastRecord: 860 Wh less 0 shows as '0.9'.
   */
  readonly electricity = computed(() => this.today.upTo(this.device().payload?.powerCumulation));

  override readonly isOn = this.control({
    // Anything but 1 counts as off, also a status that is missing.
    told: () => this.device().payload?.status?.[this.channel()] === 1,
    // Names this channel alone, so the command says nothing about the other one.
    send: (on) =>
      this.api.controlDevicePayload(this.deviceId(), this.device().type, {
        status: { [this.channel()]: on ? 1 : 0 },
      }),
    switch: () => switchOf(this.deviceId(), { status: { [this.channel()]: 1 } }),
    allowed: () => !!this.device().id && !this.discover.isDeviceOffline(this.device()),
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    if (this.measures()) this.visit.add(this.today.follow(this.deviceId()));
    this.query();
  }

  protected override onReload(): void {
    this.query();
  }

  /**
   * Isn't held back for a socket taken for offline: query() looks only at the id, and an answer
   * may still come.
   */
  syncPower(): void {
    const wait = () =>
      this.visit.add(this.toast.waitFor(timer(REFRESH_MS), { canLeave: true }).subscribe());
    this.measureAnew(() => this.query(), wait);
  }

  private query(): boolean {
    // Without an id, the gateway would have all its devices report.
    return !!this.device().id && this.api.queryDevice(this.deviceId());
  }
}
