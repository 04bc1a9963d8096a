import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  untracked,
  viewChild,
} from '@angular/core';
import { WallSwitchComponent } from '../../../../components/wall-switch/wall-switch.component';
import { ProgressTipDialogComponent } from '../../../../components/progress-tip-dialog/progress-tip-dialog.component';
import { keyCount } from '../../../../service/device/channels';
import { FIRMWARE_WORDS } from '../../../../service/upgrade-ota/job-rules';
import { ShareModule } from '../../../share/share.module';
import { ShownDevice } from '../shown-device';
import { Firmware } from './firmware';

@Component({
  selector: 'app-firmware-row',
  templateUrl: './firmware-row.component.html',
  styleUrl: './firmware-row.component.scss',
  imports: [ShareModule, WallSwitchComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FirmwareRowComponent {
  private readonly dialog = viewChild.required(ProgressTipDialogComponent);
  protected readonly device = inject(ShownDevice).device;
  protected readonly firmware = inject(Firmware);
  protected readonly bluetooth = this.firmware.bluetooth;

  protected readonly word = computed(() => FIRMWARE_WORDS[this.firmware.state().status]);
  protected readonly keys = computed(() => keyCount(this.device().type));

  constructor() {
    effect(() => {
      const error = this.bluetooth.error();
      if (!error) return;
      untracked(() => {
        this.dialog().setError(error, false);
        this.dialog().show();
        this.bluetooth.error.set('');
      });
    });
  }
}
