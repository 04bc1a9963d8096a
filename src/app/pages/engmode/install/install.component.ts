/*
 * Collects the label data of the template's devices, then hands them to the gateway. What the page
 * shows is computed from the lists in the engmode service, and each accepted scan is written back
 * there. Once the scans suffice, onComplete stores the final lists and leads on to the WLAN page.
 * When from() is "gateway", entering the page starts two timers instead: a notice first, then the
 * sending and the next step.
 */
import { stepOf, stepPage } from '../../../service/engmode/steps';
import { Component, computed, inject, input, signal } from '@angular/core';
import { findPicture } from '../../../components/icon/pictures';
import { scanLabel } from '../../../platform/label-scanner';
import { isMissing } from '../../../platform/phone';
import { scanQrCode } from '../../../platform/qr-code';
import { labelPlace } from '../../../service/adding/ways';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { getDeviceInfoByCode } from '../../../service/device/qr-code';
import {
  isBatteryDevice,
  scanCodeCompleted,
  uniqueElementsBy,
} from '../../../service/engmode/template-devices';
import { GatewayService } from '../../../service/gateway.service';
import { LogService } from '../../../service/log.service';
import type { TemplateDevice } from '../../../service/model/template';
import { PermissionService } from '../../../service/permission.service';
import { TextService } from '../../../service/text.service';
import { ShareModule } from '../../share/share.module';
import { InstallPage } from '../installing/install-page';
import { type Light, ProgressLightsComponent } from '../installing/progress-lights.component';

const UPLOAD_NOTICE_MS = 1000;
const SEND_MS = 5000;

/**
 * Origins with a way back of their own. Any other origin falls through to the associate-scene
 * step, except "gateway", which onBack handles before it looks here.
 */
const BACK_TO: Partial<Record<string, string>> = {
  'gateway-install': stepPage('gateway-install'),
  engmode: '/engmode',
  'reset-dialog': '/engmode',
};

/** Reads the label of each device of the template, and hands them all to the gateway at its hotspot. */
@Component({
  selector: 'app-install',
  templateUrl: './install.component.html',
  styleUrl: './install.component.scss',
  imports: [ShareModule, ProgressLightsComponent],
})
export class InstallComponent extends InstallPage {
  private readonly step = stepOf('install');
  private readonly api = inject(CmdApiService);
  private readonly log = inject(LogService);
  private readonly onboarding = inject(GatewayService);
  private readonly permissions = inject(PermissionService);
  private readonly texts = inject(TextService);

  /** "gateway": the phone is in its hotspot now. */
  readonly from = input('');

  protected readonly activeTab = signal(0);
  /**
   * Devices of type SubGateway_COO take no part in lights, count or completion. onComplete stores
   * this filtered list, so they also drop out of the template's lists there.
   */
  private readonly allDevices = computed(() =>
    this.engmode.toInstallDevices.filter(({ type }) => type !== 'SubGateway_COO'),
  );
  /**
   * The scan state comes from the device list, matched by id; a device without an entry there is
   * judged by the room's own copy. The label skips missing parts: "1F" and "Kitchen" give
   * "1F·Kitchen", a room without a floor just "Kitchen".
   */
  protected readonly rooms = computed(() =>
    this.engmode.toInstallRooms.map(({ id, floor, name, devices = [] }) => ({
      id,
      label: [floor, name].filter(Boolean).join('·'),
      rows: devices.map((device) => ({
        device,
        channels: device.iconDevice.map((channel) => channel.name).join(' '),
        isBattery: isBatteryDevice(device),
        isScanned: !!(this.entryOf(device) ?? device).deviceId,
      })),
    })),
  );
  /**
   * Battery devices get no light and so don't count in scanned, while canComplete is given the
   * whole list. Three other devices, two of them with a deviceId, give on, on, off, and scanned is
   * 2.
   */
  protected readonly lights = computed(() =>
    this.allDevices()
      .filter((device) => !isBatteryDevice(device))
      .map(({ deviceId }): Light => (deviceId ? 'on' : 'off')),
  );
  protected readonly scanned = computed(() => this.lights().filter((is) => is === 'on').length);
  protected readonly canComplete = computed(() => scanCodeCompleted(this.allDevices()));

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.engmode.setUnfinishedTplByType('all');
    if (this.from() !== 'gateway') return;
    const { toast, visit } = this;
    toast.waitDuring(visit, { message: this.texts.get('common.loading') });
    visit.after(UPLOAD_NOTICE_MS, () =>
      toast.showModuleWaitMessageToast('engmode', 'upload_device_info'),
    );
    visit.after(SEND_MS, () => this.onConnected());
  }

  override onBack(): void {
    if (this.from() === 'gateway') this.navigator.pop();
    else this.navigator.navigateBack(BACK_TO[this.from()] ?? stepPage('associate-scene'));
  }

  protected openScanQR(device: TemplateDevice): void {
    // Held before the scan begins, so that the check afterwards asks about the visit that started
    // it. A code read after that visit has closed is dropped.
    const { visit } = this;
    const scan = () =>
      this.scanCode(device).then(
        (code) => visit.closed || this.takeCode(device, code),
        (failure: unknown) => this.log.log('InstallComponent scanCode', failure),
      );
    this.permissions.checkCameraPermission(
      () => void scan(),
      () => this.toast.showErrorToast('camera_permission_forbidden'),
    );
  }

  /** From here on, the rooms name their devices as the gateway will. */
  protected onComplete(): void {
    if (!this.canComplete()) return;
    const { engmode } = this;
    // Must precede the rooms: entryOf looks into allDevices, which is computed from this list.
    // Filtering the filtered list again changes nothing.
    engmode.toInstallDevices = this.allDevices();
    engmode.toInstallRooms = engmode.toInstallRooms.map((room) => {
      // A room device without an entry is dropped. With devices 3 and 4 and an entry only for 3,
      // scanned as "AB", the room keeps one device and devlists is ["AB"]. An entry without a
      // deviceId leaves its template id in devlists.
      const devices = (room.devices ?? []).flatMap((device) => {
        const entry = this.entryOf(device);
        return entry ? { ...device, deviceId: entry.deviceId } : [];
      });
      return { ...room, devices, devlists: devices.map(({ deviceId, id }) => deviceId ?? id) };
    });
    engmode.setUnfinishedTplByType(['toInstallDevices', 'toInstallRooms']);
    this.onboarding.beginAdd();
    this.navigator.navigateForward('/manage/gateway-get-wlan');
  }

  /**
   * Matches by the template's id, since a deviceId exists only after a scan. Entries may share an
   * id; the first one answers for them.
   */
  private entryOf({ id }: TemplateDevice): TemplateDevice | undefined {
    return this.allDevices().find((entry) => entry.id === id);
  }

  private scanCode({ type, realType }: TemplateDevice): Promise<unknown> {
    const title = this.texts.get(`device_prompt.scan_${labelPlace(realType)}`);
    return scanLabel(title, findPicture(type), this.texts.get('cancel')).catch(
      (failure: unknown) => {
        // Only a missing label scanner leads to the plain QR scan. Other failures go on to
        // openScanQR, which logs them.
        if (!isMissing(failure)) throw failure;
        return scanQrCode(title);
      },
    );
  }

  private takeCode(device: TemplateDevice, code: unknown): void {
    if (typeof code !== 'string' || code === 'skip') return;
    const { engmode, toast } = this;
    const label = getDeviceInfoByCode(code);
    if (!label?.mac) return toast.showModuleErrorToast('member', 'invalid_qr_code');
    if (label.type !== device.realType)
      return toast.showModuleErrorToast('engmode', 'invalid_type');
    // One label can't serve two devices. If device 3 holds the mac, scanning it for 4 is refused,
    // but scanning it for 3 again passes and writes the same values anew.
    const holder = this.allDevices().find(({ deviceId }) => deviceId === label.mac);
    if (holder && holder.id !== device.id) {
      return toast.showModuleErrorToast('engmode', 'duplicate_device');
    }
    const { mac: deviceId, installCode } = label;
    const scanned = { deviceId, installCode, installed: true, uploaded: false };
    // Changes every entry with this id, so that the functions of a combined thermostat get the
    // same deviceId.
    engmode.changeDevices((each) => (each.id === device.id ? { ...each, ...scanned } : each));
    engmode.setUnfinishedTplByType(['toInstallDevices', 'toInstallRooms']);
  }

  private onConnected(): void {
    const inRooms = this.engmode.toInstallRooms.flatMap(({ devices = [] }) => devices);
    // The functions of a combined thermostat are one device, which its room knows by its name.
    const list = uniqueElementsBy(this.allDevices(), (a, b) => a.id === b.id).flatMap((device) => {
      const { name } = inRooms.find(({ id }) => id === device.id) ?? device;
      return device.deviceId ? { id: device.deviceId, name } : [];
    });
    // With nothing scanned there is no command to send, but the installation still moves on to the
    // next step.
    if (list.length) this.api.patchInstall(list);
    this.navigator.navigateForward(this.step.next);
  }
}
