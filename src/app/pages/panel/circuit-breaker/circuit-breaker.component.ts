/*
 * Shows a breaker's state and readings and switches it through one register. Reports arrive in the
 * device's translate record: its Status entry decides the lever, the lever feeds the isClosed
 * control, and state turns that into a text key. An order runs the other way, from onToggleStatus
 * through the control to controlModBusDevice. Until the breaker confirms it, the control shows the
 * ordered position, for at most BUS_MS.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { number } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { BreakerPanel } from './breaker-panel';
import { BreakerPictureComponent } from './breaker-picture/breaker-picture.component';

/**
 * A modelId that isn't listed here gives an undefined model, so whoever reads it has to cope with
 * that.
 */
const MODELS: Partial<Record<string, { poles: 1 | 2; isRemote: boolean }>> = {
  ZEL1P: { poles: 1, isRemote: true },
  ZEL2P: { poles: 2, isRemote: true },
  /** The home's main breaker only measures. */
  ZEL2PTotal: { poles: 2, isRemote: false },
};

/**
 * Each name is the key under which the value stands in translate, so it must match the report
 * exactly. The readings come out in this order.
 */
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
/**
 * These are the values written to the register: tripping sends { cmdType: 0, reg: 8, value: 2 }.
 */
const CLOSE = 1;
const TRIP = 2;
/** The gateway asks the devices on its bus in turn. */
const BUS_MS = 10_000;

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
  /** A status that says neither leaves the lever where it is. */
  private readonly lever = linkedSignal<unknown, boolean | undefined>({
    source: this.status,
    // Closed is tested first and so wins if both flags are set. With { Closed: 0, Tripped: 0 } the
    // previous value stays, which is undefined if no report has settled it yet.
    computation: (_, before) => {
      if (isSet(this.status()?.['Closed'])) return true;
      return isSet(this.status()?.['Tripped']) ? false : before?.value;
    },
  });

  readonly model = computed(() => MODELS[this.device().modelId ?? '']);
  readonly isTrippedByHand = computed(() => isSet(this.status()?.['Manual_Trip_Status']));
  /** Whether power flows; undefined as long as the breaker hasn't told. */
  readonly isClosed = this.control({
    told: this.lever,
    send: (close) => {
      const { id, type, modelId = '' } = this.device();
      return this.api.controlModBusDevice(id, type, modelId, {
        ...SWITCH,
        value: close ? CLOSE : TRIP,
      });
    },
    // Both must hold before an order goes out. Reach is asked first, so a breaker that is offline
    // and also tripped by hand is still checked for being offline.
    allowed: () => !this.discover.isDeviceOffline(this.device()) && !this.isTrippedByHand(),
    patienceMs: BUS_MS,
  });
  readonly state = computed(() => {
    // Offline comes before the lever, whose last known position would otherwise be shown as if it
    // were current.
    if (this.isOffline()) return 'errors.device_offline';
    if (this.isClosed() === undefined) return '';
    return this.isClosed() ? 'device_panel.on' : 'device_panel.off';
  });
  /**
   * A value missing from the report reads "0", and while the breaker is offline each one reads
   * "--".
   */
  readonly readings = computed(() =>
    READINGS.map(({ name, ...texts }) => ({
      ...texts,
      value: this.reading(this.device().translate?.[name]?.value),
    })),
  );

  onToggleStatus(): void {
    // While the position is still undefined, this orders the breaker to close.
    this.isClosed.set(!this.isClosed());
  }
}

/**
 * Flags come as booleans, numbers or numeric text: true, 1 and '1' count as set, 0 doesn't.
 */
const isSet = (flag: unknown): boolean => flag === true || number(flag) !== 0;
