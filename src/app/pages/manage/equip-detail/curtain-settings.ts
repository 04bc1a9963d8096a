import { Injectable, inject, signal } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { configureDevice } from '../../../service/cmd/configure-device';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeService } from '../../../service/home.service';
import type { CurtainMotorMode, DevicePayload } from '../../../service/model/device';
import { Visit } from '../../../utils/visit';
import { ShownDevice } from './shown-device';

/** The longest wait for a motor or a lock to confirm a switch of the page. */
export const CONTROL_TIMEOUT = 10_000;
const CALIBRATING_MS = 5000;

/** The settings of curtain motors, and of the channels of curtain switches, which count from 1. */
@Injectable()
export class CurtainSettings {
  private readonly api = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly home = inject(HomeService);
  private readonly shown = inject(ShownDevice);
  private readonly toast = inject(CustomToastService);

  /** The dialog that is open, and the channel that it is about. */
  readonly dialog = signal<'motorType' | 'opening' | 'closing' | 'motor' | undefined>(undefined);
  readonly channel = signal(1);
  /** The channels that count, or may do so. */
  private readonly counting = new Set<number>();

  onSelectMotorType(channel: number): void {
    if (!this.shown.canDeviceEdit()) return;
    this.channel.set(channel);
    this.dialog.set('motorType');
  }

  onChangeMotorType(MotorType: '0' | '1'): void {
    this.dialog.set(undefined);
    this.tell({ [this.channel()]: { MotorType } });
  }

  // A channel learns how long its curtain takes from fully open to fully closed.

  onCurtainCalibration(channel: number): void {
    if (!this.shown.canDeviceEdit()) return;
    this.channel.set(channel);
    if (this.startsWhenOpen()) this.dialog.set('opening');
    else this.calibrate('1', () => this.dialog.set('opening'));
  }

  onFinishCalibration(): void {
    const isOpen = this.dialog() === 'opening';
    if (!isOpen) {
      this.calibrate('0', () => {
        this.dialog.set(undefined);
        this.toast.showSuccessMessageToast('curtain');
      });
    } else if (this.startsWhenOpen()) {
      this.calibrate('1', () => this.dialog.set('closing'));
    } else {
      this.dialog.set('closing');
    }
  }

  onCancelCalibration(): void {
    this.dialog.set(undefined);
    this.stopCounting();
  }

  // A motor finds its ends by itself.

  showCurtainMotorCalibrationDialog(): void {
    if (this.shown.canDeviceEdit()) this.dialog.set('motor');
  }

  onCurtainMotorCalibration(): void {
    this.dialog.set(undefined);
    if (!this.shown.canDeviceEdit()) return;
    const { visit } = this.shown;
    this.commands.confirm(visit, {
      send: () => this.send({ CalibrateMode: '1' }),
      effect: this.commands.configured(this.shown.device().id),
      ms: CONTROL_TIMEOUT,
      error: 2014,
      done: () => visit.after(CALIBRATING_MS, this.shown.startWait('device.curtain_calibrating')),
    });
  }

  /** @param channel none for a motor */
  onCurtainMotorReverse(channel?: number): void {
    if (!channel) return this.toggleMode('RunMode');
    this.toggle(
      (payload) => payload?.RunMode?.[channel],
      (RunMode) => ({ [channel]: { RunMode } }),
    );
  }

  onManualAssist(): void {
    this.toggleMode('ManualSet');
  }

  private toggleMode(name: keyof CurtainMotorMode): void {
    this.toggle(
      (payload) => payload?.Mode?.[1]?.[name],
      (value) => ({ [name]: value }),
    );
  }

  /** The switch moves when the device says so, and only then. */
  private toggle(
    read: (payload?: DevicePayload) => string | undefined,
    change: (value: string) => object,
  ): void {
    if (!this.shown.canDeviceEdit()) return;
    const value = Number(read(this.shown.device().payload)) === 1 ? '0' : '1';
    this.commands.confirm(this.shown.visit, {
      send: () => this.send(change(value)),
      effect: this.commands.until(() => String(read(this.shown.device().payload)) === value),
      look: this.shown.look,
      ms: CONTROL_TIMEOUT,
      error: 2014,
      ifLeft: 'go on',
    });
  }

  /** Switches of the product line begin to count when the curtain is open, the others at once. */
  private startsWhenOpen(): boolean {
    return this.shown.device().type.includes('Velta');
  }

  /** Goes on once the switch's gateway has answered: silence completes nothing. */
  private calibrate(CalibrateMode: '0' | '1', done: () => void): void {
    if (!this.shown.canDeviceEdit()) return;
    const { id } = this.shown.device();
    const channel = this.channel();
    const change = { [channel]: { CalibrateMode } };
    if (CalibrateMode === '1') {
      this.counting.add(channel);
      this.shown.visit.add(() => this.stopCounting());
    }
    this.commands.confirm(this.shown.visit, {
      send: () => this.send(change),
      effect: this.commands.configured(id),
      ms: CONTROL_TIMEOUT,
      error: 2014,
      done: () => {
        if (CalibrateMode === '0') this.counting.delete(channel);
        done();
      },
      failed: (failure) => {
        if (CalibrateMode === '1' && failure === 'unsent') this.counting.delete(channel);
      },
    });
  }

  /** Also when the user leaves in the middle. He hears of it when a switch can't be told, and counts on. */
  private stopCounting(): void {
    for (const channel of this.counting) {
      this.commands.deliver(
        new Visit(),
        () => this.send({ [channel]: { CalibrateMode: '0' } }),
        (error) => error && this.toast.showErrorToast(error),
      );
    }
    this.counting.clear();
  }

  private tell(payload: object): void {
    if (this.shown.canDeviceEdit()) this.shown.send(() => this.send(payload));
  }

  private send(payload: object): boolean {
    return configureDevice(this.api, this.home, this.shown.device(), payload);
  }
}
