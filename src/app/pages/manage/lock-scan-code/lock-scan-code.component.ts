import { Component, inject, signal } from '@angular/core';
import { from, map, switchMap } from 'rxjs';
import { QrCodeComponent } from '../../../components/qr-code/qr-code.component';
import { ask } from '../../../platform/phone';
import { tuya } from '../../../platform/tuya';
import { HttpApiService } from '../../../service/api/http-api.service';
import { nameKeyOf } from '../../../service/device/device-types';
import { GatewayService } from '../../../service/gateway.service';
import { READING_MS, SetUpPage } from '../../device/set-up/set-up-page';
import { ShareModule } from '../../share/share.module';

const TYPE = 'Lock_K591';
const PAIRING_MS = 60_000;

/** Hands the home's Wi-Fi to a lock with a camera as a QR code, and takes the lock into the home. */
@Component({
  selector: 'app-lock-scan-code',
  templateUrl: './lock-scan-code.component.html',
  styleUrls: ['../../device/set-up/set-up.scss', './lock-scan-code.component.scss'],
  imports: [ShareModule, QrCodeComponent],
})
export class LockScanCodeComponent extends SetUpPage {
  private readonly api = inject(HttpApiService);
  private readonly onboarding = inject(GatewayService);

  protected readonly createdCode = signal('');
  protected readonly isBound = signal(false);

  protected override onShow(): void {
    const { ssid, key } = this.onboarding;
    this.createdCode.set('');
    this.isBound.set(false);
    tuya.getPairingCode({ homeId: this.home.getTuyaHomeId(), ssid, password: key }).then(
      this.whileShown(({ text }) => this.createdCode.set(text)),
      this.whileShown(() => this.toast.showMessageToast('config_wifi_failed')),
    );
  }

  protected nextStep(): void {
    const name = this.texts.get(`device_default_name.${nameKeyOf(TYPE)}`);
    const homeId = this.home.getHomeId() ?? '';
    const pairing = this.wait();
    pairing.add(() => ask(() => tuya.stopConfigNetwork()));
    const fail = () => {
      pairing.unsubscribe();
      this.toast.showMessageToast('config_wifi_failed');
    };
    pairing.after(PAIRING_MS, fail);

    const registering = from(tuya.connectWiFi()).pipe(
      switchMap(({ deviceId, iotId }) =>
        this.api
          .bindTuyaIPCLock(homeId, deviceId, iotId, 'TuyaCloud', name, '')
          .pipe(map((reply) => ({ reply, deviceId }))),
      ),
    );
    pairing.add(
      registering.subscribe({
        next: ({ reply, deviceId }) => {
          const onBound = () => {
            pairing.unsubscribe();
            this.isBound.set(true);
            this.toast.showSuccessMessageToast('bind');
            this.visit.after(READING_MS, () => this.openNaming(deviceId, { name, type: TYPE }));
          };
          const refused = () => {
            if (!reply) return fail();
            pairing.unsubscribe();
            this.presentAlertMessage(reply.code);
          };
          if (Number(reply?.code) === 200) onBound();
          else this.ifRefused(deviceId, onBound, refused, pairing);
        },
        error: fail,
      }),
    );
  }
}
