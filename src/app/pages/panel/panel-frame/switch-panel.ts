import { Directive, inject } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { switchOf } from '../../../service/cmd/control.service';
import { isZigbeeDevice } from '../../../service/device/type-lists';
import type { ChannelPayload } from '../../../service/model/device';
import { DevicePanel } from './device-panel';

/** A panel that switches one channel of its device on and off: at once on the screen, then in the house. */
@Directive()
export abstract class SwitchPanel<
  Payload extends ChannelPayload = ChannelPayload,
> extends DevicePanel<Payload> {
  protected readonly api = inject(CmdApiService);
  /** For how long a tap holds against reports: the device may still tell of the time before it. */
  protected readonly holdMs: number = 2000;

  readonly isOn = this.control({
    told: () => this.device().payload?.status?.[this.switchIndex()] === 1,
    send: (on) => this.sendStatus(on ? 1 : 0),
    switch: () => switchOf(this.deviceId(), { status: { [this.switchIndex()]: 1 } }),
  });

  onToggleStatus(): void {
    if (this.isOn.set(!this.isOn())) this.isOn.hold(this.holdMs);
  }

  /** The lights that a gateway has built in are there when it is. */
  protected override canRejoin(): boolean {
    const { id, type, gateway } = this.device();
    return isZigbeeDevice(type) && gateway !== id;
  }

  protected sendStatus(status: 0 | 1): boolean {
    return this.sendToChannel('status', status);
  }

  protected sendToChannel(name: string, value: number): boolean {
    const payload = { [name]: { [this.switchIndex()]: value } };
    return this.api.controlDevicePayload(this.deviceId(), this.device().type, payload);
  }
}
