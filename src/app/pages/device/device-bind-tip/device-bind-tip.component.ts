/*
 * Shows the pairing instructions for the type it was opened with and then leads to the scan,
 * passing type and room on unchanged. Types that start with "curtainMotor_" are marked for the
 * template.
 */
import { Component, computed } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { PairingPictureComponent } from '../set-up/pairing-picture.component';
import { SetUpPage } from '../set-up/set-up-page';

/** Tells how a device of the Bluetooth mesh is put into pairing mode. */
@Component({
  selector: 'app-device-bind-tip',
  templateUrl: './device-bind-tip.component.html',
  styleUrl: '../set-up/set-up.scss',
  imports: [ShareModule, PairingPictureComponent],
})
export class DeviceBindTipComponent extends SetUpPage {
  protected readonly isCurtainMotor = computed(() => this.type().startsWith('curtainMotor_'));

  protected startConnect(): void {
    this.navigator.navigateForward('/device/scan-sps', {
      type: this.type(),
      roomId: this.roomId(),
    });
  }
}
