/*
 * Lets the user pick a product from several series and brings it to the start of adding. A tap
 * enters through checkDevice, a wish kept by AddingService through ionViewDidEnter; on both ways
 * admits must agree before anything is started. Where a label can be scanned, toAddDevicePage
 * compares it with the pick. What is settled on this page ends in nextStep, while panel codes are
 * left to the scan widget and a missing scanner leads to a page of its own.
 */
import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular/common';
import { findPicture } from '../../../components/icon/pictures';
import { ScanCodeWidgetComponent } from '../../../components/scan-code-widget/scan-code-widget.component';
import { scanLabel } from '../../../platform/label-scanner';
import { isMissing, isPhone } from '../../../platform/phone';
import { AddingService, type NewDevice } from '../../../service/adding/adding.service';
import { addingWay, hasLabel, labelPlace } from '../../../service/adding/ways';
import { CustomToastService } from '../../../service/custom-toast.service';
import {
  DeviceSelectType,
  SingleProductType,
  VeltaProDeviceType,
  VeltaProSensorType,
} from '../../../service/device/picker-lists';
import { getDeviceInfoByCode } from '../../../service/device/qr-code';
import { LogService } from '../../../service/log.service';
import { PermissionService } from '../../../service/permission.service';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { DeviceDialogComponent } from '../device-dialog/device-dialog.component';
import { TypeGridComponent, tilesOf } from '../type-grid/type-grid.component';

const SERIES: readonly { label: string; types: readonly string[] }[] = [
  { label: 'device.VeltaPro', types: VeltaProDeviceType },
  { label: 'device.TouchSensor', types: VeltaProSensorType },
  { label: 'device.SingleProduct', types: ['Lock', ...SingleProductType] },
  { label: 'device.Pravelo', types: DeviceSelectType },
];

/** The scanner's own screen is still closing when it answers. */
const SCANNER_CLOSES_MS = 300;

/** Where adding begins: the user picks what he has bought, and is shown its way in. */
@Component({
  selector: 'app-type',
  templateUrl: './type.component.html',
  styleUrl: './type.component.scss',
  imports: [ShareModule, TypeGridComponent, DeviceDialogComponent, ScanCodeWidgetComponent],
})
export class TypeComponent extends VisitedPage implements ViewDidEnter {
  private readonly adding = inject(AddingService);
  private readonly log = inject(LogService);
  private readonly permissions = inject(PermissionService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly scanner = viewChild.required(ScanCodeWidgetComponent);

  readonly roomId = input<string>();

  protected readonly allSeries = SERIES;
  protected readonly currentSeries = signal(SERIES[0]);
  protected readonly devices = computed(() => tilesOf(this.currentSeries().types, this.texts));
  /** The second view, by brand. There is only one brand, so no control leads to it. */
  readonly showsBrands = signal(false);
  /**
   * All brands share one type, so only the name tells these tiles apart.
   */
  protected readonly brands = computed(() =>
    this.texts.list('bind_device.brands').map((name) => ({ type: 'Gateway_COO', name })),
  );

  override onBack(): void {
    this.adding.leave(this.roomId());
  }

  /** Something else had to come first. */
  ionViewDidEnter(): void {
    // Without a wish type is undefined and entering does nothing. A wish that brings its label
    // skips the scan, one without is treated like a tap.
    const { type, label } = this.adding.takeWish() ?? {};
    if (!type) return;
    if (label) void this.startLabelled(type, label);
    else void this.checkDevice(type);
  }

  async checkDevice(type: string): Promise<void> {
    // Asked before any scan, so that nobody looks for the label of a device that the home won't
    // take.
    if (!(await this.adding.admits(type, this.roomId()))) return;
    // The order matters: a panel code comes before a label, and a label is scanned on a phone
    // only. Elsewhere a labelled type goes on without its label.
    if (addingWay(type) === 'panelCode') this.scanner().scanAction();
    else if (isPhone() && hasLabel(type)) this.openScanQR(type);
    else this.nextStep(type);
  }

  protected onSelectSeries(series: (typeof SERIES)[number], tab: HTMLElement): void {
    this.currentSeries.set(series);
    tab.scrollIntoView({ inline: 'center', block: 'nearest' });
  }

  private openScanQR(type: string): void {
    // The scanner starts from the first callback only; the second one offers the way to the camera
    // setting.
    this.permissions.checkCameraPermission(
      () => void this.scanCode(type),
      () => this.permissions.offerSettings('camera'),
    );
  }

  private async scanCode(type: string): Promise<void> {
    const { visit, texts } = this;
    // The permission may be answered after the page has been left, and no scanner should open
    // then.
    if (visit.closed) return;
    try {
      const answer = await scanLabel(
        texts.get(`device_prompt.scan_${labelPlace(type)}`),
        findPicture(type),
        texts.get('device_prompt.skip_scan'),
      );
      // An answer that is not text ends the attempt without a notice, and the user stays with the
      // list.
      if (typeof answer !== 'string') return;
      visit.after(SCANNER_CLOSES_MS, () => this.toAddDevicePage(type, answer));
    } catch (failure) {
      this.log.log('TypeComponent scanCode', failure);
      // Only a failure that isMissing recognises leads to the page that scans by itself. Others
      // stay in the log, and the user can tap again.
      if (visit.closed || !isMissing(failure)) return;
      this.navigator.navigateForward('/device/scan-code', { roomId: this.roomId(), type });
    }
  }

  private toAddDevicePage(picked: string, answer: string): void {
    // "skip" is no label: adding goes on with the picked type alone.
    if (answer === 'skip') return this.nextStep(picked);
    const label = getDeviceInfoByCode(answer);
    // A code that can't be read and one without a mac are refused alike, so all branches below
    // have a mac.
    if (!label?.mac) {
      this.toast.showAlertDialog('device_prompt.device_invalid_qr_code', '', { text: 'common.ok' });
    } else if (label.type === picked) {
      // checkDevice has already had this type admitted, so it is not asked about again.
      this.nextStep(picked, label);
    } else {
      // A product that is newer than the app is taken for what the user says it is.
      const type = label.type || picked;
      // With "Lock" picked and a label that says "SwitchGateway", it is "SwitchGateway" that
      // starts once the user confirms.
      this.adding.confirmOtherType(() => this.startLabelled(type, label));
    }
  }

  /**
   * Asks admits itself, since a label can name a type that was never asked about, and a wish with
   * a label has not passed checkDevice. A refusal starts nothing.
   */
  private async startLabelled(type: string, label: NewDevice['label']): Promise<void> {
    if (await this.adding.admits(type, this.roomId(), label)) this.nextStep(type, label);
  }

  private nextStep(type: string, label?: NewDevice['label']): void {
    this.adding.start(type, { roomId: this.roomId(), label });
  }
}
