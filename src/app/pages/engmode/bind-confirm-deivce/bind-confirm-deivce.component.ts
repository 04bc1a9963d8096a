import { Component, computed, inject, input, signal } from '@angular/core';
import { firstValueFrom, from } from 'rxjs';
import { setInCloud } from '../../../service/api/set-in-cloud';
import { ControlService } from '../../../service/cmd/control.service';
import { rowOf } from '../../../service/device/device-types';
import type { DeviceRecord } from '../../../service/model/device';
import { parseJson } from '../../../utils/parse-json';
import { anything, list } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { SlotPage } from '../installing/slot-page';
import { RollCall, controlOf } from './roll-call';

const CURTAIN_KEYS = [
  { status: 0, text: 'scene_panel.single_on' },
  { status: 2, text: 'scene_panel.stop' },
  { status: 1, text: 'scene_panel.single_off' },
] as const;

/** Of several equal devices that have joined, the installer picks the one that he stands before. */
@Component({
  selector: 'app-bind-confirm-deivce',
  templateUrl: './bind-confirm-deivce.component.html',
  styleUrl: './bind-confirm-deivce.component.scss',
  imports: [ShareModule],
})
export class BindConfirmDeivceComponent extends SlotPage {
  private readonly controls = inject(ControlService);

  /** JSON text of the devices. */
  readonly filterDevices = input('');

  protected readonly curtainKeys = CURTAIN_KEYS;
  protected readonly selected = signal<RollCall | undefined>(undefined);
  protected readonly isBound = signal(false);

  protected readonly control = computed(() => controlOf(this.type()));
  /** The keys beside the first, which take no part. */
  protected readonly otherKeys = computed(() => {
    const keys = /^switch-(\d)$/.exec(rowOf(this.type())?.picture ?? '')?.[1] ?? 1;
    return Array.from({ length: Number(keys) - 1 });
  });
  protected readonly candidates = computed(() =>
    (list(anything)(parseJson(this.filterDevices())) as DeviceRecord[]).map(
      (device) => new RollCall(device, (payload, left) => this.send(device, payload, left)),
    ),
  );
  protected readonly canConfirm = computed(() => !!this.selected()?.device.id && !this.isBound());

  protected onConfirm(): void {
    const id = this.selected()?.device.id;
    if (!id || this.isBound()) return;
    this.waitFor(firstValueFrom(setInCloud(() => from(this.bind(id)))), (reply) => {
      if (reply?.code !== 200) return this.tellFailure(reply);
      this.isBound.set(true);
      this.onBound();
    });
  }

  private send({ id, type }: DeviceRecord, payload: object, left?: () => void): void {
    const send = () => this.api.controlDevicePayload(id, type, payload, this.masterGatewayId());
    this.controls.send({ control: `${id} ${Object.keys(payload).join()}`, send, left });
  }
}
