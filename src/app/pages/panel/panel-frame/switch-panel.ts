import { Directive, computed, inject, signal } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { isZigbeeDevice } from '../../../service/device/type-lists';
import type { ChannelPayload } from '../../../service/model/device';
import { DevicePanel } from './device-panel';

/** A panel that switches one channel of its device on and off: at once on the screen, then in the house. */
@Directive()
export abstract class SwitchPanel<
  Payload extends ChannelPayload = ChannelPayload,
> extends DevicePanel<Payload> {
  protected readonly api = inject(CmdApiService);
  /** For how long a tap holds against reports. */
  protected readonly holdMs: number = 10_000;

  /** 1 on, anything else off. */
  readonly lastStatus = signal(0);
  readonly isOn = computed(() => this.lastStatus() === 1);

  onToggleStatus(): void {
    if (this.discover.isDeviceOffline(this.device())) return;
    this.lastStatus.update((status) => (status ? 0 : 1));
    this.hold(this.holdMs);
    this.sendStatus();
  }

  protected override load(): void {
    super.load();
    const { status } = this.device().payload ?? {};
    if (status) this.lastStatus.set(status[this.switchIndex()] ?? 0);
  }

  /** The lights that a gateway has built in are there when it is. */
  protected override canRejoin(): boolean {
    const { id, type, gateway } = this.device();
    return isZigbeeDevice(type) && gateway !== id;
  }

  protected sendStatus(): void {
    this.control({ status: this.lastStatus() });
  }

  /** Sends values for the panel's channel. */
  protected control(values: Record<string, number>): void {
    const payload = Object.fromEntries(
      Object.entries(values).map(([name, value]) => [name, { [this.switchIndex()]: value }]),
    );
    this.api.controlDevicePayload(this.deviceId(), this.device().type, payload);
  }
}
