/*
 * Shows the kinds of one series at a time, each with its number among the selected devices, and
 * turns touches into requests to the parent. It never changes the selection itself, so a count
 * moves only when the parent passes a new list. A touch starts a timer: if it runs out, the
 * removal is requested and the tap that follows is ignored; if the touch ends sooner, the tap asks
 * for one more.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import type { DeviceType } from '../../service/device/device-types';
import { VeltaProDeviceNoBleType, VeltaProSensorType } from '../../service/device/picker-lists';
import type { DeviceRecord } from '../../service/model/device';
import { IconComponent } from '../icon/icon.component';

const SERIES = [
  { label: 'device.VeltaPro', kinds: VeltaProDeviceNoBleType },
  { label: 'device.TouchSensor', kinds: VeltaProSensorType },
] as const;

const LONG_PRESS_MS = 1000;

/** The kinds of devices that a template can hold. A tap asks for one more of a kind, a long press for none. */
@Component({
  selector: 'series-devices',
  templateUrl: './series-devices.component.html',
  styleUrl: './series-devices.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SeriesDevicesComponent {
  readonly selectedDevices = input.required<readonly Pick<DeviceRecord, 'realType'>[]>();
  readonly chooseDevice = output<DeviceType>();
  readonly delDevice = output<DeviceType>();

  protected readonly allSeries = SERIES;
  protected readonly currentSeries = signal<(typeof SERIES)[number]>(SERIES[0]);
  protected readonly devices = computed(() =>
    this.currentSeries().kinds.map((kind) => ({
      kind,
      count: this.selectedDevices().filter(({ realType }) => realType === kind).length,
    })),
  );

  private press?: ReturnType<typeof setTimeout>;
  private wasHeld = false;

  constructor() {
    // A timer still running would otherwise emit after the component is gone.
    inject(DestroyRef).onDestroy(() => this.onTouchEnd());
  }

  /** The count goes while the finger is still down, so that one knows when to let go. */
  protected onTouchStart(kind: DeviceType): void {
    // A second finger would overwrite the first timer's handle, and that timer could no longer be
    // stopped.
    this.onTouchEnd();
    this.wasHeld = false;
    this.press = setTimeout(() => {
      this.wasHeld = true;
      this.delDevice.emit(kind);
    }, LONG_PRESS_MS);
  }

  protected onTouchEnd(): void {
    clearTimeout(this.press);
  }

  protected onTap(kind: DeviceType): void {
    if (!this.wasHeld) this.chooseDevice.emit(kind);
    // One hold swallows one tap, even if the next tap comes without a touch start.
    this.wasHeld = false;
  }
}
