import { Component, computed, inject, input } from '@angular/core';
import { isPhone, phoneKind } from '../../../platform/phone';
import { BonjourService } from '../../../service/bonjour.service';
import { nameKeyOf } from '../../../service/device/device-types';
import { PhoneInfoService } from '../../../service/device/phone-info.service';
import { PermissionService } from '../../../service/permission.service';
import { WifiService } from '../../../service/wifi.service';
import { ShareModule } from '../../share/share.module';
import { PairingPictureComponent } from '../set-up/pairing-picture.component';
import { isSetUpOverBluetooth, needsOverlay } from '../set-up/ways';
import { SetUpPage } from '../set-up/set-up-page';

/** From this version on, Android has a permission for Bluetooth. */
const ASKS_FOR_BLUETOOTH = 12;

/** Tells how a Wi-Fi device is put into pairing mode, and obtains what the phone needs to find it. */
@Component({
  selector: 'app-device-config-tip',
  templateUrl: './device-config-tip.component.html',
  styleUrl: '../set-up/set-up.scss',
  imports: [ShareModule, PairingPictureComponent],
})
export class DeviceConfigTipComponent extends SetUpPage {
  /** "change_wifi" for a lock that is in the home already. */
  readonly action = input('');
  /** That lock. */
  readonly id = input('');
  /** A track socket's load setting. */
  readonly condition = input('');

  private readonly wifi = inject(WifiService);
  private readonly permissions = inject(PermissionService);
  private readonly phone = inject(PhoneInfoService);
  private readonly bonjour = inject(BonjourService);

  protected readonly deviceTip = computed(() =>
    this.texts
      .get('device.device_config_tip')
      .replace('&devicename&', this.texts.get(`default_type_name.${nameKeyOf(this.type())}`)),
  );

  /** A search has iOS ask for the local network now, not in the middle of the set-up. */
  protected override onShow(): void {
    this.bonjour.watch(() => undefined);
    this.visit.add(() => this.bonjour.unwatch());
  }

  protected nextStep(): void {
    if (!isPhone()) return this.fail('gateway.please_use_mobile');
    this.wifi.isGpsEnabled(
      this.whileShown(() => (isSetUpOverBluetooth(this.type()) ? this.toScan() : this.toHotspot())),
      this.whileShown((reason) => this.toast.showAlertErrorToast(reason)),
    );
  }

  private toScan(): void {
    const goOn = this.whileShown(() =>
      this.navigator.navigateForward('/device/scan-sps', {
        type: this.type(),
        roomId: this.roomId(),
        condition: this.condition(),
      }),
    );
    const version = parseInt(this.phone.getDeviceVersion() ?? '', 10);
    if (phoneKind() === 'android' && version >= ASKS_FOR_BLUETOOTH) {
      const refused = this.whileShown(() => this.fail('gateway.sps_ble_open'));
      this.permissions.checkConnectBLEPermission(goOn, refused);
    } else goOn();
  }

  private toHotspot(): void {
    const goOn = this.whileShown(() =>
      this.navigator.navigateForward('/device/device-scan-ap', {
        type: this.type(),
        roomId: this.roomId(),
        action: this.action(),
        id: this.id(),
      }),
    );
    if (phoneKind() === 'ios') return goOn();
    this.wifi.getCurrentWifi(
      this.whileShown(() => {
        if (!needsOverlay(this.type())) return goOn();
        this.permissions.checkBackgroundPopUpPermission(goOn, goOn);
      }),
      this.whileShown(() => this.fail('errors.please_connect_wifi')),
    );
  }
}
