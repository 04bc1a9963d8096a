import { Component, computed, inject, input, signal } from '@angular/core';
import { isPhone, phoneKind } from '../../../platform/phone';
import { GatewayService } from '../../../service/gateway.service';
import { PermissionService } from '../../../service/permission.service';
import { WifiService } from '../../../service/wifi.service';
import { joinWords } from '../../../utils/languages';
import { needsOverlay } from '../../device/set-up/ways';
import { SetUpPage } from '../../device/set-up/set-up-page';
import { WifiSettingsLinkComponent } from '../../device/set-up/wifi-settings-link.component';
import { ShareModule } from '../../share/share.module';

const NOTICE_MS = 2_500;

/** Everything else is a gateway, whose Wi-Fi is entered next. */
const NEXT_PAGES: Partial<Record<string, string>> = {
  BlemeshGateway: '/device/device-config-tip',
  Lock_K481: '/device/device-config-tip',
  TrackSocket: '/device/device-config-tracksocket',
};

/** Has the user put the phone on the Wi-Fi that the new device is to join, and notes its name. */
@Component({
  selector: 'app-gateway-get-wlan',
  templateUrl: './gateway-get-wlan.component.html',
  styleUrl: '../../device/set-up/set-up.scss',
  imports: [ShareModule, WifiSettingsLinkComponent],
})
export class GatewayGetWlanComponent extends SetUpPage {
  readonly deviceName = input('');
  readonly from = input('');

  private readonly onboarding = inject(GatewayService);
  private readonly permissions = inject(PermissionService);
  private readonly wifi = inject(WifiService);

  protected readonly isReading = signal(false);
  protected readonly whatFollows = computed(() => {
    const device = this.deviceName() || this.texts.get('device_type.Gateway_COO');
    return joinWords(this.texts, device, this.texts.get('gateway.con_same_later_new'));
  });

  protected override onShow(): void {
    this.isReading.set(false);
    if (this.from()) this.onboarding.formPage = this.from();
  }

  protected nextStep(): void {
    if (!isPhone()) return this.fail('gateway.please_use_mobile');
    const read = this.whileShown(() => this.connectSSID());
    if (phoneKind() === 'ios') return read();
    this.permissions.checkLocationPermission(
      () =>
        needsOverlay(this.type())
          ? this.permissions.checkBackgroundPopUpPermission(read, read)
          : read(),
      this.whileShown(() => this.fail('errors.location_permission_off')),
    );
  }

  private connectSSID(): void {
    this.isReading.set(true);
    this.wifi.getCurrentWifi(
      this.whileShown((ssid) => {
        this.onboarding.ssid = ssid;
        this.toNextPage();
      }),
      this.whileShown(() => {
        this.fail('errors.location_permission_off', NOTICE_MS);
        this.visit.after(NOTICE_MS, () => this.toNextPage());
      }),
    );
  }

  private toNextPage(): void {
    const page = NEXT_PAGES[this.type()] ?? '/manage/gateway/wireless';
    this.navigator.navigateForward(page, { roomId: this.roomId(), type: this.type() });
  }
}
