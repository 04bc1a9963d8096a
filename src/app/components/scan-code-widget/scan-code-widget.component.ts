import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  inject,
  input,
  signal,
} from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { pickPhoto } from '../../platform/photo-picker';
import { readQrCode, scanQrCode } from '../../platform/qr-code';
import { HttpApiService } from '../../service/api/http-api.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { getDeviceInfoByCode } from '../../service/device/qr-code';
import { isSpsDevice } from '../../service/device/type-lists';
import { CertificateHelperService } from '../../service/helper/certificate-helper.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { HomeService } from '../../service/home.service';
import { LogService } from '../../service/log.service';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { PermissionService } from '../../service/permission.service';
import { RoomFirstService } from '../../service/room-first.service';
import { TextService } from '../../service/text.service';
import { TouchPanelLink } from '../../service/touch-panel-link';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { IconComponent } from '../icon/icon.component';

const MAX_GATEWAYS = 4;
const CODE_EXPIRED = 1010;
/** These join the home's Wi-Fi. */
const HAS_WIFI = ['BlemeshGateway', 'TrackSocket', 'SwitchGateway'];

/**
 * Reads a QR code, from the camera or out of a photo, and does what it is for: it adds the device or the
 * touch panel that bears it, or has the user join the home whose member shows it.
 */
@Component({
  selector: 'scan-code-widget',
  templateUrl: './scan-code-widget.component.html',
  styleUrl: './scan-code-widget.component.scss',
  imports: [BaseDialogComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScanCodeWidgetComponent {
  private readonly api = inject(HttpApiService);
  private readonly certificates = inject(CertificateHelperService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly permissions = inject(PermissionService);
  private readonly roomFirst = inject(RoomFirstService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly touchPanel = inject(TouchPanelLink);

  /** Which codes the page can use. */
  readonly supportHome = input(false, { transform: booleanAttribute });
  readonly supportDevice = input(false, { transform: booleanAttribute });

  protected readonly visible = signal(false);
  private replaceGateway = false;

  /**
   * Asks where the code is.
   * @param replaceGateway a touch panel then takes the place of the old gateway of `GatewayService`
   */
  scanAction(replaceGateway = false): void {
    this.replaceGateway = replaceGateway;
    this.visible.set(true);
  }

  protected useCamera(): void {
    this.visible.set(false);
    const scan = async () => {
      const code = await scanQrCode(this.texts.get('scan.prompt_text'));
      if (!this.discover.showOfflineMessage()) this.scanCodeSuccess(code);
    };
    this.permissions.checkCameraPermission(
      () => this.unlessCancelled(scan),
      () => this.toast.showErrorToast('camera_permission_forbidden'),
    );
  }

  protected usePhoto(): void {
    this.visible.set(false);
    const read = async () => {
      const photo = await pickPhoto();
      if (photo) this.scanCodeSuccess((await readQrCode(photo)) ?? '');
    };
    this.permissions.checkPhotoPermission(
      () => this.unlessCancelled(read),
      () => this.toast.showErrorToast('image_permission_forbidden'),
    );
  }

  private unlessCancelled(work: () => Promise<void>): void {
    work().catch((error: unknown) => this.log.log('ScanCodeWidgetComponent', error));
  }

  private scanCodeSuccess(code: string): void {
    const touchPanelCode = /qrCode=(UI:.*)$/.exec(code)?.[1];
    if (isDeviceCode(code) && this.supportDevice()) this.addDevice(code);
    else if (!isDeviceCode(code) && touchPanelCode)
      this.touchPanel.ask(touchPanelCode, this.replaceGateway);
    else if (isInvitation(code) && this.supportHome()) this.askToJoin(code);
    else this.toast.showModuleErrorToast('member', 'invalid_qr_code');
  }

  private addDevice(code: string): void {
    if (!this.home.getRooms().length) {
      this.roomFirst.ask('home');
      return;
    }
    const device = getDeviceInfoByCode(code);
    if (!device?.type) this.toast.showModuleErrorToast('member', 'invalid_qr_code');
    else if (this.discover.canDeviceAdd(device.type)) this.toAddDevicePage(device);
  }

  private toAddDevicePage({
    mac,
    type,
    installCode,
  }: { [of in 'mac' | 'type' | 'installCode']: string }): void {
    this.home.addDeviceFromPage = '/myHome';
    const isBluetooth = isSpsDevice(type);
    if ((isBluetooth || type === 'BlemeshGateway') && this.home.isBleDeviceOverLimited()) {
      this.toast.showErrorToast('ble_gateway_over_limit');
    } else if (type === 'SwitchGateway' && this.home.getGateways().length >= MAX_GATEWAYS) {
      this.toast.showErrorToast('touch_panel_gateway_max_num');
    } else if (HAS_WIFI.includes(type)) {
      const deviceName = this.texts.get(`device_type.${type}`);
      this.navigator.navigateForward('/manage/gateway-get-wlan', { type, deviceName });
    } else if (isBluetooth) {
      this.navigator.navigateForward('/device/device-bind-tip', { type });
    } else {
      this.navigator.navigateForward('/device/bind', {
        deviceId: mac,
        deviceName: this.texts.get(`device_default_name.${type}`),
        installCode,
        type,
        gateway: 1,
        subgatewayid: '',
        fastNetMode: false,
      });
    }
  }

  private askToJoin(code: string): void {
    this.toast.showAlertDialog(
      'scan.sure_join_home',
      '',
      { text: 'scan.confirm', handler: () => this.join(code) },
      { text: 'scan.cancel' },
    );
  }

  private join(qrCode: string): void {
    this.toast.showWaitToast();
    this.home.scanCodeJoinHome(qrCode).subscribe((reply) => {
      if (reply?.code === 200) {
        this.toast.showSuccessMessageToast('join_home');
        if (reply.body.homeId) this.loadCertificate(reply.body.homeId);
      } else if (reply?.code === CODE_EXPIRED) {
        this.toast.hideToast();
        this.toast.showAlertMessage('code_expired', 'code_expired_text', 'scan.get_it', 'scan');
      } else {
        this.toast.showErrorToast(reply?.code ?? 'network_error', reply?.message);
      }
    });
  }

  /** The phone will need it for the gateway's own road. The home opens with or without. */
  private loadCertificate(homeId: string): void {
    this.api.getGatewayList(homeId).subscribe((reply) => {
      const serialNo = reply?.code === 200 && reply.body;
      if (serialNo) {
        this.certificates.loadCertificate(serialNo, true, () => this.goWelcome(homeId));
      } else {
        this.goWelcome(homeId);
      }
    });
  }

  private goWelcome(homeId: string): void {
    const open = () => this.navigator.navigateRoot('/welcome', { homeId });
    this.home.initCurrentHome(open, open);
  }
}

const isDeviceCode = (code: string) =>
  [46, 77].includes(code.length) || /^(?=.*mac)(?=.*installCode)(?=.*model(Id|ld))/s.test(code);

const isInvitation = (code: string) => /^[^-]{8}(-[^-]{4}){3}-[^-]{12}$/.test(code);
