import { DestroyRef, computed, inject, signal } from '@angular/core';
import type { Subscription } from 'rxjs';
import { isBluetoothOn } from '../../../../platform/bluetooth';
import { phoneKind } from '../../../../platform/phone';
import { openSettings } from '../../../../platform/settings';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { isSecureAddress } from '../../../../service/file/secure-address';
import { LogService } from '../../../../service/log.service';
import { isFresh } from '../../../../service/model/result';
import { TextService } from '../../../../service/text.service';
import { UpgradeOTAService } from '../../../../service/upgrade-ota.service';
import { FirmwareStatus } from '../../../../service/upgrade-ota/job-rules';
import { MeshUpgrade } from '../../../../service/upgrade-ota/mesh-upgrade';
import { ShownDevice } from '../shown-device';
import type { FirmwareRowState } from './firmware-row-state';

/** The firmware of a device of the mesh, which the phone itself brings to it. */
export class BluetoothUpgrade {
  private readonly log = inject(LogService);
  private readonly mesh = inject(MeshUpgrade);
  private readonly ota = inject(UpgradeOTAService);
  private readonly shown = inject(ShownDevice);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);

  private deviceUpdateUrl = '';
  private watching?: Subscription;

  /** How the run stands, while there is one for this device. */
  readonly run = computed(() => {
    const run = this.mesh.current();
    return run?.id === this.shown.device().id ? run : undefined;
  });
  /** The warning not to leave the app is open. */
  readonly otaAlert = signal(false);
  /** The text of why the run has failed, until a dialog shows it. */
  readonly error = signal('');

  constructor(private readonly row: FirmwareRowState) {
    inject(DestroyRef).onDestroy(() => this.watching?.unsubscribe());
  }

  /** Also while another page covers this one. */
  watch(): void {
    this.watching ??= this.mesh.watch(this.shown.device().id, (error = '') => {
      const isShown = !this.shown.visit.closed;
      this.otaAlert.set(false);
      if (isShown) this.error.set(error);
      this.row.setStatus(error ? FirmwareStatus.failed : FirmwareStatus.latest);
      return isShown;
    });
  }

  getDeviceOTAVersion(): void {
    const { id, mac = id, pid = '', type, gateway = '' } = this.shown.device();
    const asking = this.ota.getLatestDeviceVersion(pid, mac, type, gateway).subscribe((reply) => {
      if (!isFresh(reply)) return;
      const { newVersion, url } = reply.body;
      if (!newVersion || newVersion === this.shown.device().version) {
        this.row.setStatus(FirmwareStatus.latest);
      } else if (isSecureAddress(url)) {
        this.row.newer = { deviceVersion: newVersion };
        this.deviceUpdateUrl = url;
        this.row.setStatus(FirmwareStatus.available);
      } else {
        this.log.warn('BluetoothUpgrade, no safe address for', newVersion);
      }
    });
    this.shown.visit.add(asking);
  }

  /** Tells the user why not. Android's scan switches Bluetooth on by itself. */
  async canStart(): Promise<boolean> {
    const other = this.mesh.current();
    if (other) {
      const message = this.texts.get('errors.1111');
      this.toast.showToast({ message, description: other.name, type: 'fail' });
      return false;
    }
    const isOn = phoneKind() !== 'ios' || (await isBluetoothOn().catch(() => false));
    if (!isOn) this.showBLEAllowAlert();
    return isOn;
  }

  startOTA(): void {
    const { deviceVersion } = this.row.newer;
    if (this.mesh.current()) return;
    // A page that was opened during a run may not have heard of the image.
    if (!deviceVersion) return this.getDeviceOTAVersion();
    this.otaAlert.set(true);
    this.mesh.startOTA(this.shown.device(), deviceVersion, this.deviceUpdateUrl);
  }

  cancelOTA(): void {
    if (this.run()) this.mesh.cancelOTA();
    this.otaAlert.set(false);
    this.error.set('');
  }

  private showBLEAllowAlert(): void {
    const handler = () =>
      openSettings('bluetooth').catch((error: unknown) =>
        this.log.warn('BluetoothUpgrade openSettings', error),
      );
    this.toast.showAlertDialog(
      '',
      'alert.ota_allow_ble',
      { text: 'common.confirm', handler },
      { text: 'common.cancel', role: 'cancel' },
    );
  }
}
