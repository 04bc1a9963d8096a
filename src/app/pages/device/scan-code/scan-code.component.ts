/*
 * Shows where the label of the expected type is, scans its code and hands type and label to the
 * adding service. openScanQR() gets the camera permission first, then toAddDevicePage() sorts the
 * result: a code without a mac is an error, the expected type goes straight on, and another type
 * is refused in engmode or else put to the user.
 */
import { Component, booleanAttribute, computed, inject, input, linkedSignal } from '@angular/core';
import { DevicePictureComponent } from '../../../components/device-picture/device-picture.component';
import { scanQrCode } from '../../../platform/qr-code';
import { AddingService, type NewDevice } from '../../../service/adding/adding.service';
import { labelPlace } from '../../../service/adding/ways';
import { CustomToastService } from '../../../service/custom-toast.service';
import { getDeviceInfoByCode } from '../../../service/device/qr-code';
import { LogService } from '../../../service/log.service';
import { PermissionService } from '../../../service/permission.service';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';

/** Shows where the label of a type is, and reads it. An installer must scan the type of his template. */
@Component({
  selector: 'app-scan-code',
  templateUrl: './scan-code.component.html',
  styleUrl: './scan-code.component.scss',
  imports: [ShareModule, DevicePictureComponent],
})
export class ScanCodeComponent extends VisitedPage {
  private readonly adding = inject(AddingService);
  private readonly log = inject(LogService);
  private readonly permissions = inject(PermissionService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);

  readonly roomId = input<string>();
  /**
   * As text, 'false' gives false and an empty string gives true.
   */
  readonly engmode = input(false, { transform: booleanAttribute });
  readonly type = input('');
  readonly name = input<string>();

  /** That of the label, while the user is asked about it. */
  protected readonly shownType = linkedSignal(() => this.type());
  protected readonly place = computed(() => labelPlace(this.type()));
  /**
   * Set only by a scan of the expected type. nextStep() falls back on it, and starts without a
   * label when there is none.
   */
  private label?: NewDevice['label'];

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // The link resets only when the input changes, so a type left from an earlier question is
    // undone by hand.
    this.shownType.set(this.type());
  }

  openScanQR(): void {
    // Taken at the tap, so a code that arrives after this visit has closed is dropped.
    const { visit } = this;
    const scan = () =>
      scanQrCode(this.texts.get(`device_prompt.scan_${this.place()}`)).then(
        (code) => visit.closed || this.toAddDevicePage(code),
        (failure: unknown) => this.log.warn('ScanCodeComponent', failure),
      );
    this.permissions.checkCameraPermission(
      () => void scan(),
      () => this.permissions.offerSettings('camera'),
    );
  }

  protected nextStep(type = this.type(), label = this.label): void {
    this.adding.start(type, { roomId: this.roomId(), name: this.name(), label });
  }

  private toAddDevicePage(code: string): void {
    const label = getDeviceInfoByCode(code);
    if (!label?.mac) {
      this.toast.showModuleErrorToast('member', 'invalid_qr_code');
    } else if (label.type === this.type()) {
      this.label = label;
      this.nextStep();
    } else if (this.engmode()) {
      this.toast.showModuleErrorToast('engmode', 'invalid_type');
    } else {
      // A label with a mac but no type gets here too, and the expected type stands in for it.
      const type = label.type || this.type();
      this.shownType.set(type);
      // Type and label are passed on explicitly, because this.label isn't set for another type.
      // The step waits until admits() agrees; declining leads back.
      this.adding.confirmOtherType(
        async () =>
          (await this.adding.admits(type, this.roomId(), label)) && this.nextStep(type, label),
        () => this.onBack(),
      );
    }
  }
}
