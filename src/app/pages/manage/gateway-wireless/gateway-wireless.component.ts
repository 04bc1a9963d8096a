/*
 * Takes a network's name, password and encryption from the form and writes them into
 * `GatewayService`, which hands them to the later pages of the set-up. The form starts with the
 * name that the service already holds, and a remembered password is added once the storage has
 * delivered it.
 */
import { Component, type OnInit, inject, signal, viewChild } from '@angular/core';
import { passwordOf } from '../../../service/adding/remembered-wifi';
import { GatewayService } from '../../../service/gateway.service';
import { StorageService } from '../../../service/storage.service';
import { SetUpPage } from '../../device/set-up/set-up-page';
import { ShareModule } from '../../share/share.module';
import { gatewayType } from '../gateway/gateway-type';
import { SelectWirelessComponent } from '../select-wireless/select-wireless.component';
import type { Wireless } from '../set-wireless/wireless';

/** Asks for the Wi-Fi that a gateway, or a lock that reads a code, is to join. */
@Component({
  selector: 'app-gateway-wireless',
  templateUrl: './gateway-wireless.component.html',
  imports: [ShareModule, SelectWirelessComponent],
})
export class GatewayWirelessComponent extends SetUpPage implements OnInit {
  private readonly onboarding = inject(GatewayService);
  private readonly storage = inject(StorageService);
  private readonly form = viewChild.required(SelectWirelessComponent);

  /** The network that an earlier device has joined, and its password. */
  protected readonly given = signal({ ssid: this.onboarding.ssid, key: '' });

  ngOnInit(): void {
    const { ssid } = this.given();
    // Arrives after the first rendering. Without a remembered password `given` stays as it is,
    // with an empty key.
    void passwordOf(this.storage, ssid).then((key) => key && this.given.set({ ssid, key }));
  }

  override onBack(): void {
    const { ssid, key } = this.form().network();
    // Leaves without a question if nothing would be lost: the name is the given one, and the key
    // is empty or the given one. With the given name and another key typed in, the dialog asks
    // first.
    if (ssid === this.onboarding.ssid && (!key || key === this.given().key)) return super.onBack();
    this.toast.showAlertDialog(
      'common.sure_to_discard',
      '',
      { text: 'discard', handler: this.whileShown(() => this.navigator.pop()) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  protected afterSelectWireless(network: Wireless): void {
    const { ssid, key, encryption } = network;
    // Has to happen before the navigation, as the next page gets only the room and the type as
    // params.
    Object.assign(this.onboarding, { ssid, key, encryption });
    const type = gatewayType(this.type());
    const next = type === 'Lock_K591' ? '/manage/lock-scan-code' : '/manage/gateway-config';
    this.navigator.navigateForward(next, { roomId: this.roomId(), type });
  }
}
