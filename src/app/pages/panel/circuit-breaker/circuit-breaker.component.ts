import { Component, computed, inject, signal } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { number } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { BreakerPanel, readingText } from './breaker-panel';
import { BreakerPictureComponent } from './breaker-picture/breaker-picture.component';

const MODELS: Partial<Record<string, { poles: 1 | 2; isRemote: boolean }>> = {
  ZEL1P: { poles: 1, isRemote: true },
  ZEL2P: { poles: 2, isRemote: true },
  /** The home's main breaker only measures. */
  ZEL2PTotal: { poles: 2, isRemote: false },
};

const READINGS = [
  { name: 'Frequency', unit: 'smartrcbo_panel.hertz', label: 'smartrcbo_panel.voltage_freq' },
  { name: 'Active_Energy_A', unit: 'smartrcbo_panel.kilowatt', label: 'smartrcbo_panel.battery' },
  {
    name: 'Active_Power_A',
    unit: 'smartrcbo_panel.watts',
    label: 'smartrcbo_panel.active_power_A_phase',
  },
  {
    name: 'Temperature_A',
    unit: 'smartrcbo_panel.celsius',
    label: 'smartrcbo_panel.temperature_A_phase',
  },
  { name: 'Voltage_A', unit: 'smartrcbo_panel.volt', label: 'smartrcbo_panel.voltage_A_phase' },
  { name: 'Current_A', unit: 'smartrcbo_panel.ampere', label: 'smartrcbo_panel.current_A_phase' },
];

/** Of the breaker's registers, the one that switches it. */
const SWITCH = { cmdType: 0, reg: 8 };
const CLOSE = 1;
const TRIP = 2;

/** A circuit breaker that the gateway reads and switches over its Modbus. */
@Component({
  selector: 'app-circuit-breaker',
  templateUrl: './circuit-breaker.component.html',
  styleUrl: './circuit-breaker.component.scss',
  imports: [ShareModule, PanelFrameComponent, BreakerPictureComponent],
})
export class CircuitBreakerComponent extends BreakerPanel {
  private readonly api = inject(CmdApiService);
  private readonly status = computed(() => this.device().translate?.['Status']);
  /** What the lever was last set by. */
  private told?: object;

  readonly model = computed(() => MODELS[this.device().modelId ?? '']);
  readonly isTrippedByHand = computed(() => isSet(this.status()?.['Manual_Trip_Status']));
  /** Whether power flows; undefined as long as the breaker hasn't told. */
  readonly isClosed = signal<boolean | undefined>(undefined);
  readonly state = computed(() => {
    if (this.isOffline()) return 'errors.device_offline';
    if (this.isClosed() === undefined) return '';
    return this.isClosed() ? 'device_panel.on' : 'device_panel.off';
  });
  readonly readings = computed(() =>
    READINGS.map(({ name, ...texts }) => ({
      ...texts,
      value: readingText(this.device().translate?.[name]?.value),
    })),
  );

  override ionViewWillEnter(): void {
    this.told = undefined;
    super.ionViewWillEnter();
  }

  onToggleStatus(): void {
    const device = this.device();
    if (this.discover.isDeviceOffline(device) || this.isTrippedByHand()) return;
    const before = this.isClosed();
    const close = !before;
    this.isClosed.set(close);
    const { id, type, modelId = '' } = device;
    const order = { ...SWITCH, value: close ? CLOSE : TRIP };
    if (this.api.controlModBusDevice(id, type, modelId, order)) return;
    this.isClosed.set(before);
    this.toast.showErrorToast(2014);
  }

  /**
   * What the finger has set holds until the breaker tells its status again, or the panel is opened again:
   * the measurements, which come more often, say nothing about that.
   */
  protected override load(): void {
    super.load();
    const status = this.status();
    if (status === this.told) return;
    this.told = status;
    if (isSet(status?.['Closed'])) this.isClosed.set(true);
    else if (isSet(status?.['Tripped'])) this.isClosed.set(false);
  }
}

const isSet = (flag: unknown): boolean => flag === true || number(flag) !== 0;
