import { Component, computed, inject, input } from '@angular/core';
import { GatewayService } from '../../../service/gateway.service';
import { HomeService } from '../../../service/home.service';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { UplinkPictureComponent } from './uplink-picture.component';

/** Only Wi-Fi has more to be asked before the gateway's button is pressed. */
const UPLINKS = [
  { name: 'wired', label: 'gateway.wired_network', next: '/manage/gateway-config' },
  { name: 'wireless', label: 'gateway.wireless_network', next: '/manage/gateway-get-wlan' },
] as const;

const TITLES: Partial<Record<string, string>> = {
  change_con_type: 'gateway_manage.change_con_type',
  replace_gateway: 'gateway_manage.replace_gateway',
};

/** Asks whether the gateway reaches the internet by cable or by Wi-Fi. */
@Component({
  selector: 'app-gateway-network-type',
  templateUrl: './gateway-network-type.component.html',
  styleUrl: './gateway-network-type.component.scss',
  imports: [ShareModule, UplinkPictureComponent],
})
export class GatewayNetworkTypeComponent extends VisitedPage {
  readonly from = input('');
  /** The gateway whose place the new one takes. */
  readonly replaces = input('');
  /** The gateway whose uplink is to change. */
  readonly serialNo = input('');

  private readonly home = inject(HomeService);
  private readonly onboarding = inject(GatewayService);

  protected readonly uplinks = UPLINKS;
  protected readonly title = computed(
    () => TITLES[this.from()] ?? 'gateway_manage.connect_wireless_network',
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.onboarding.beginAdd();
    this.onboarding.formPage = this.from();
    this.onboarding.setOldSerialNo(this.replaces());
    this.onboarding.setNumber('', this.serialNo());
    if (!this.home.getHomeId()) this.navigator.navigateBack('/myHome');
  }

  protected choose({ name, next }: (typeof UPLINKS)[number]): void {
    this.onboarding.setConnectType(name);
    this.navigator.navigateForward(next);
  }
}
