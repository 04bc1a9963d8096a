/*
 * Takes a camera lock into the home in stages: showing the page fetches a pairing code for the
 * Wi-Fi, nextStep waits for the lock to join, and register binds it in the cloud and then opens
 * naming. One Visit spans the whole attempt and a shorter one inside it covers just the joining.
 * Cancelling ends both but leaves the code on the page.
 */
import { Component, inject, signal } from '@angular/core';
import { QrCodeComponent } from '../../../components/qr-code/qr-code.component';
import { ask } from '../../../platform/phone';
import { tuya } from '../../../platform/tuya';
import { bindInCloud } from '../../../service/api/bind-in-cloud';
import { nameKeyOf } from '../../../service/device/device-types';
import { GatewayService } from '../../../service/gateway.service';
import { Visit } from '../../../utils/visit';
import { ProvisioningPage } from '../../device/set-up/provisioning-page';
import { ShareModule } from '../../share/share.module';

const TYPE = 'Lock_K591';

/** Hands the home's Wi-Fi to a lock with a camera as a QR code, and takes the lock into the home. */
@Component({
  selector: 'app-lock-scan-code',
  templateUrl: './lock-scan-code.component.html',
  styleUrls: ['../../device/set-up/set-up.scss', './lock-scan-code.component.scss'],
  imports: [ShareModule, QrCodeComponent],
})
export class LockScanCodeComponent extends ProvisioningPage {
  private readonly onboarding = inject(GatewayService);

  protected override readonly limitMs = 60_000;
  protected readonly createdCode = signal('');
  protected readonly isBound = signal(false);
  /**
   * Replaced at each attempt. The first one is a placeholder that lets cancel run before any
   * attempt was made.
   */
  private pairing = new Visit();

  protected override onShow(): void {
    const { ssid, key } = this.onboarding;
    // The page may be shown again with another network or password, so the old code goes before
    // the new one is requested.
    this.createdCode.set('');
    this.isBound.set(false);
    tuya.getPairingCode({ homeId: this.home.getTuyaHomeId(), ssid, password: key }).then(
      this.whileShown(({ text }) => this.createdCode.set(text)),
      this.whileShown(() => this.toast.showMessageToast('config_wifi_failed')),
    );
  }

  protected nextStep(): void {
    const pairing = (this.pairing = this.begin());
    // Tied to the attempt, so the platform stops configuring after a success as well as after a
    // cancel.
    pairing.add(() => ask(() => tuya.stopConfigNetwork()));
    this.tip.set('device.config_tip.config_wifi');
    this.progress().show();
    this.startLimit();
    // The doubt about the password ends once the lock has joined, while the attempt goes on until
    // the cloud has bound it. Adding it to the attempt lets cancel end it too.
    const joining = this.begin();
    pairing.add(joining);
    this.doubtPassword(joining);
    // Tied to this attempt, so that a lock found after a cancel isn't registered.
    const register = this.whileShown((lock: { deviceId: string; iotId: string }) => {
      joining.unsubscribe();
      this.register(lock);
    }, pairing);
    tuya.connectWiFi().then(
      register,
      this.whileShown(() => this.showCauses(), pairing),
    );
  }

  /** The code stays: the user may try again, or go back and type another password. */
  protected cancel(): void {
    this.pairing.unsubscribe();
    this.finish();
  }

  /**
   * Replaces the base class's answer to a failure: the attempt ends with a message and the user
   * stays with the code.
   */
  protected override showCauses(): void {
    this.cancel();
    this.toast.showMessageToast('config_wifi_failed');
  }

  protected override backToTip(): void {
    this.cancel();
  }

  private register({ deviceId, iotId }: { deviceId: string; iotId: string }): void {
    this.tip.set('device.config_tip.binding');
    const name = this.texts.get(`device_default_name.${nameKeyOf(TYPE)}`);
    const request = () =>
      this.api.bindTuyaIPCLock(this.homeId, deviceId, iotId, 'TuyaCloud', name, '');
    // The attempt is closed only after the cloud has bound the lock, and before naming opens.
    this.awaitCloud(this.pairing, bindInCloud(request), deviceId, () => {
      this.pairing.unsubscribe();
      this.isBound.set(true);
      this.succeed('bind', () => this.openNaming(deviceId, { name, type: TYPE }));
    });
  }
}
