import { Component, computed, inject } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { DevicePanel } from '../panel-frame/device-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { OutletButtonComponent } from '../socket-parts/outlet-button.component';
import { PowerReadingsComponent } from '../socket-parts/power-readings.component';
import { TodaysEnergy } from '../socket-parts/todays-energy';

const ANSWER_MS = 10_000;

/** A smart socket: it switches what is plugged in, and measures it. */
@Component({
  selector: 'app-sps',
  templateUrl: './sps.component.html',
  imports: [PanelFrameComponent, OutletButtonComponent, PowerReadingsComponent],
})
export class SPSComponent extends DevicePanel {
  private readonly api = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly updates = inject(GlobalUpdateService);
  private readonly today = new TodaysEnergy();

  readonly name = computed(() => this.device().name ?? '');
  readonly isOpen = computed(() => {
    const { alive, payload } = this.device();
    return alive === 1 && payload?.status === 1;
  });
  /** In watts. */
  readonly power = computed(() => (!this.isOffline() && Number(this.device().powerCurrent)) || '-');
  readonly electricity = computed(() => this.today.upTo(this.device().powerCumulation));

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.visit.add(this.today.follow(this.deviceId()));
    this.query();
  }

  /** The socket is the way to other devices, so what it shows is what it has confirmed. */
  onToggleStatus(): void {
    const { id, type } = this.device();
    if (!id || this.discover.isDeviceOffline(this.device())) return;
    const status = this.isOpen() ? 0 : 1;
    this.commands.confirm(this.visit, {
      send: () => this.api.controlSPSPayload(id, type, { status }),
      effect: this.commands.until(() => this.device().payload?.status === status),
      look: this.updates.lookAtHome,
      ms: ANSWER_MS,
      error: 'control_failed',
      ifLeft: 'go on',
    });
  }

  protected override onReload(): void {
    this.query();
  }

  syncPower(): void {
    this.measureAnew(() => this.query());
  }

  protected override canRejoin(): boolean {
    return false;
  }

  /** The id becomes part of a topic, so it is the home's, never what a link has put into the address. */
  private query(): boolean {
    const { id } = this.device();
    return !!id && this.api.querySPSPower(id, { enable: 1 });
  }
}
