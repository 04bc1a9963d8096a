import { formatDate } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { PowerButtonComponent } from '../../../components/power-button/power-button.component';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { ShareModule } from '../../share/share.module';
import { DevicePanel } from '../panel-frame/device-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';

const ANSWER_MS = 10_000;

/** A smart socket: it switches what is plugged in, and measures it. */
@Component({
  selector: 'app-sps',
  templateUrl: './sps.component.html',
  styleUrl: './sps.component.scss',
  imports: [ShareModule, PanelFrameComponent, PowerButtonComponent],
})
export class SPSComponent extends DevicePanel {
  private readonly api = inject(CmdApiService);
  private readonly cloud = inject(HttpApiService);
  private readonly commands = inject(ConfirmCommandService);
  /** The meter's reading in Wh when the day began; unknown until the cloud tells it. */
  private readonly lastRecord = signal<number | undefined>(undefined);

  readonly name = computed(() => this.device().name ?? '');
  readonly isOpen = computed(() => {
    const { alive, payload } = this.device();
    return alive === 1 && Number(payload?.['status']) === 1;
  });
  /** In watts. */
  readonly power = computed(() => Number(this.device().powerCurrent) || '-');
  /** Today's energy in kWh. */
  readonly electricity = computed(() => {
    const start = this.lastRecord();
    if (start === undefined) return '-';
    const used = (Number(this.device().powerCumulation ?? 0) - start) / 1000;
    return used >= 0.05 ? used.toFixed(1) : '0';
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const trackPlugId = this.deviceId();
    this.visit.add(
      this.cloud
        .queryElectricityConsumption({
          trackPlugId,
          date: formatDate(new Date(), 'yyyy-MM-dd', 'en'),
        })
        .subscribe((reply) => {
          if (reply?.code === 200) this.lastRecord.set(reply.body.lastRecord);
        }),
    );
    this.syncPower();
  }

  /** The socket is the way to other devices, so what it shows is what it has confirmed. */
  onToggleStatus(): void {
    const { id, type } = this.device();
    if (this.discover.isDeviceOffline(this.device())) return;
    this.commands.confirm(this.visit, {
      send: () => this.api.controlSPSPayload(id, type, { status: this.isOpen() ? 0 : 1 }),
      effect: this.commands.reportsOf(id),
      ms: ANSWER_MS,
      error: 'control_failed',
    });
  }

  /** Has the socket measure anew. */
  syncPower(): void {
    this.api.querySPSPower(this.deviceId(), { enable: 1 });
  }

  toElectricityConsumption(): void {
    this.navigator.navigateForward('/device/sps-electricity-consumption', { id: this.deviceId() });
  }

  protected override canRejoin(): boolean {
    return false;
  }
}
