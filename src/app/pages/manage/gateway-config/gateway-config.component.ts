import { Component, computed, inject } from '@angular/core';
import { WifiService } from '../../../service/wifi.service';
import { PairingPictureComponent } from '../../device/set-up/pairing-picture.component';
import { SetUpPage } from '../../device/set-up/set-up-page';
import { ShareModule } from '../../share/share.module';
import { gatewayType } from '../gateway/gateway-type';

const PICTURED = ['Gateway_COO', 'SwitchGateway'];

/** Shows how the gateway is made to open its hotspot. Every failed set-up begins again here. */
@Component({
  selector: 'app-gateway-config',
  templateUrl: './gateway-config.component.html',
  styleUrl: '../../device/set-up/set-up.scss',
  imports: [ShareModule, PairingPictureComponent],
})
export class GatewayConfigComponent extends SetUpPage {
  private readonly wifi = inject(WifiService);

  protected readonly picture = computed(() =>
    PICTURED.find((type) => type === gatewayType(this.type())),
  );

  protected nextStep(): void {
    const params = { roomId: this.roomId(), type: this.type() };
    this.wifi.isGpsEnabled(
      this.whileShown(() => this.navigator.navigateForward('/manage/gateway', params)),
      this.whileShown((reason) => this.toast.showAlertErrorToast(reason)),
    );
  }
}
