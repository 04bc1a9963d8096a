/*
 * Gives the curtain dialogs their data: CurtainSettings, shared with the page's rows, holds the
 * open dialog and its channel, and ShownDevice holds the device whose payload is read.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { BaseDialogComponent } from '../../../../components/base-dialog/base-dialog.component';
import { IconComponent } from '../../../../components/icon/icon.component';
import { TranslatePipe } from '../../../../pipes/translate.pipe';
import { CurtainSettings } from '../curtain-settings';
import { ShownDevice } from '../shown-device';

/** The choice of a channel's motor, and the calibration of a channel or a motor. */
@Component({
  selector: 'app-curtain-dialogs',
  templateUrl: './curtain-dialogs.component.html',
  styleUrl: './curtain-dialogs.component.scss',
  imports: [BaseDialogComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CurtainDialogsComponent {
  protected readonly curtain = inject(CurtainSettings);
  private readonly shown = inject(ShownDevice);

  protected readonly motorTypes = [
    { value: '0', label: 'device.high_voltage' },
    { value: '1', label: 'device.dry_connected' },
  ] as const;
  /**
   * Channels count from 1, as do the keys of MotorType. A missing entry reads as '0', high
   * voltage, and the result is made a string to match a `value` above.
   */
  protected readonly motorType = computed(() =>
    String(this.shown.device().payload?.MotorType?.[this.curtain.channel()] ?? '0'),
  );
}
