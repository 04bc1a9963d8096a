/*
 * Gets a text from the camera or a photo and sorts it by its shape: touch panel, device,
 * invitation or nothing usable. Both sources meet in `scanCodeSuccess`, which keeps the text in
 * `scannedCode`, because a panel's dialog is confirmed later and `onConfirm` needs it again.
 * `scanAction` comes first, as it settles whether a panel replaces the old gateway. The component
 * puts the questions and checks in order; adding, binding and joining themselves are left to the
 * services.
 */
import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  inject,
  input,
  signal,
} from '@angular/core';
import { firstValueFrom, tap } from 'rxjs';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { pickPhoto } from '../../platform/photo-picker';
import { readQrCode, scanQrCode } from '../../platform/qr-code';
import { AddingService } from '../../service/adding/adding.service';
import { HttpApiService } from '../../service/api/http-api.service';
import { CustomToastService, type TextCode } from '../../service/custom-toast.service';
import { type DeviceCode, getDeviceInfoByCode } from '../../service/device/qr-code';
import { EngmodeService } from '../../service/engmode.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { GatewayService } from '../../service/gateway.service';
import { CertificateHelperService } from '../../service/helper/certificate-helper.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { HomeService } from '../../service/home.service';
import { LogService } from '../../service/log.service';
import { isFresh } from '../../service/model/result';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { PermissionService } from '../../service/permission.service';
import { RoomFirstService } from '../../service/room-first.service';
import { TextService } from '../../service/text.service';
import { TouchPanelLink } from '../../service/touch-panel-link';
import type { Failure } from '../../service/writes/settle';
import { Writes } from '../../service/writes/writes';
import { Visit } from '../../utils/visit';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { IconComponent } from '../icon/icon.component';

const CODE_EXPIRED = 1010;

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
  private readonly adding = inject(AddingService);
  private readonly api = inject(HttpApiService);
  private readonly bus = inject(EventBusService);
  private readonly certificates = inject(CertificateHelperService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly engmode = inject(EngmodeService);
  private readonly gateway = inject(GatewayService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly permissions = inject(PermissionService);
  private readonly roomFirst = inject(RoomFirstService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly touchPanel = inject(TouchPanelLink);
  private readonly writes = inject(Writes);

  /** Which codes the page can use. */
  readonly supportHome = input(false, { transform: booleanAttribute });
  /**
   * Neither input is asked about a touch panel's code, which is taken on any page.
   */
  readonly supportDevice = input(false, { transform: booleanAttribute });

  protected readonly visible = signal(false);
  /** The dialog about a touch panel; whether it offers to make that the master, and the answer. */
  protected readonly asksForPanel = signal(false);
  protected readonly showKeepItem = signal(false);
  /**
   * Also set without being shown: for a home's first gateway it is true while the choice stays
   * hidden, so `onConfirm` can pass it on as it is.
   */
  protected readonly iskeepIdentity = signal(false);
  private replaceGateway = false;
  /**
   * The whole text, as an installation under way gets it uncut.
   */
  private scannedCode = '';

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
      // The check comes after the scan: when it reports the phone offline, the code is dropped.
      if (!this.discover.showOfflineMessage()) this.scanCodeSuccess(code);
    };
    this.permissions.checkCameraPermission(
      () => this.unlessCancelled(scan),
      () => this.permissions.offerSettings('camera'),
    );
  }

  protected usePhoto(): void {
    this.visible.set(false);
    const read = async () => {
      const photo = await pickPhoto();
      // Nothing picked ends here quietly, without a message.
      if (photo) this.scanCodeSuccess((await readQrCode(photo)) ?? '');
    };
    this.permissions.checkPhotoPermission(
      () => this.unlessCancelled(read),
      () => this.permissions.offerSettings('image'),
    );
  }

  protected onConfirm(): void {
    this.asksForPanel.set(false);
    // Cuts the panel's part out again: `qrCode=UI:abc` becomes `UI:abc`.
    const code = panelIn(this.scannedCode) ?? '';
    // An installation comes before a replacement, even if both apply: it gets the code by the bus
    // and nothing is bound here.
    if (this.engmode.inUnFinishProgress) {
      this.bus.publish('engmode_scan_success', { qrcode: this.scannedCode });
    } else if (this.replaceGateway) {
      void this.touchPanel.replace(code);
    } else {
      this.touchPanel.add(code, this.iskeepIdentity());
    }
  }

  /**
   * The permission callbacks don't wait for the work, so a rejection has to be caught here. It is
   * logged, and the user sees no message.
   */
  private unlessCancelled(work: () => Promise<void>): void {
    work().catch((error: unknown) => this.log.log('ScanCodeWidgetComponent', error));
  }

  /**
   * The shape and the page's inputs decide together: a device's label on a page that takes only
   * homes falls through to the message about an invalid code.
   */
  private scanCodeSuccess(code: string): void {
    this.scannedCode = code;
    // First: a panel's plain code is just as long as a Bluetooth device's.
    if (panelIn(code)) void this.askForPanel(code);
    else if (isDeviceCode(code) && this.supportDevice()) this.addDevice(code);
    else if (isInvitation(code) && this.supportHome()) this.askToJoin(code);
    else this.toast.showModuleErrorToast('member', 'invalid_qr_code');
  }

  private addDevice(code: string): void {
    const label = getDeviceInfoByCode(code);
    // Deferred, so that `roomFirst` can ask for a room before it. A label that couldn't be read
    // goes the same way and is reported in `addLabelled`.
    const add = () => void this.addLabelled(label);
    // A home that is being installed has the rooms of its template.
    if (this.engmode.inUnFinishProgress) add();
    else this.roomFirst.ask('home', add, label ? { type: label.type, label } : {});
  }

  private async addLabelled(label: DeviceCode | null): Promise<void> {
    if (!label?.type) {
      this.toast.showModuleErrorToast('member', 'invalid_qr_code');
      return;
    }
    this.home.addDeviceFromPage = '/myHome';
    const { type } = label;
    // `admits` is asked only when `canEdit` agrees. A no from either ends the adding without a
    // message from here.
    if (this.discover.canEdit() && (await this.adding.admits(type, undefined, label))) {
      this.adding.start(type, { label });
    }
  }

  private async askForPanel(code: string): Promise<void> {
    // Sets both signals before the dialog opens. If the panel may be the master and a gateway
    // already leads, the choice is shown and starts at false; if none leads, it is hidden and the
    // answer is true. With `mayBeMaster` false both are false.
    const ask = (mayBeMaster: boolean) => {
      // A home's first gateway leads it: there is nothing to choose.
      this.showKeepItem.set(mayBeMaster && this.home.isLed());
      this.iskeepIdentity.set(mayBeMaster && !this.home.isLed());
      this.asksForPanel.set(true);
    };
    // Neither case offers the choice, so the cloud needn't be asked and the dialog opens at once.
    if (this.engmode.inUnFinishProgress || this.replaceGateway) return ask(false);
    const homeId = this.home.getHomeId();
    if (!homeId) return this.toast.showErrorToast('home_not_found');
    this.touchPanel.renewHome();
    if (!(await this.adding.isSure('TouchPanelGateway'))) return;
    const panel = { homeId, qrCode: panelIn(code) ?? '' };
    this.toast
      .waitFor(this.gateway.getCheckKeepVal(panel), { canLeave: true })
      .subscribe((reply) => {
        // Without a reply there is no code to show, so 549 takes its place.
        const refusal = reply?.code ?? 549;
        if (isFresh(reply)) ask(reply.body.checkKeep === 1);
        else this.toast.showErrorToast(refusal);
      });
  }

  private askToJoin(code: string): void {
    this.toast.showAlertDialog(
      'scan.sure_join_home',
      '',
      { text: 'scan.confirm', handler: () => void this.join(code) },
      { text: 'scan.cancel' },
    );
  }

  private async join(qrCode: string): Promise<void> {
    // Taken before the request: by the time the answer is there, the navigator may be at another
    // visit.
    const { here } = this.navigator;
    // The homes from before the request, against which `isJoined` finds the new one. Read any
    // later, the list might hold the joined home already.
    const known = this.home.getHomeListFromStorage().map((home) => home.homeId);
    let homeId = '';
    let message: string | undefined;
    // Has three answers: undefined when the list can't be read, otherwise whether a home is in it
    // that wasn't known. With A known and A and B in the list, `homeId` becomes B and the answer
    // is true; with A alone it is false.
    const isJoined = async () => {
      const homes = await firstValueFrom(this.home.getHomeList());
      if (!isFresh(homes)) return undefined;
      homeId = homes.body.find((home) => !known.includes(home.homeId))?.homeId ?? '';
      return !!homeId;
    };
    // Keeps the cloud's message for `say`, and the id on success, as `send` is used here only for
    // its yes or no.
    const request = this.home.scanCodeJoinHome(qrCode).pipe(
      tap((reply) => {
        message = reply?.message;
        if (reply?.code === 200) ({ homeId } = reply.body);
      }),
    );
    const say = (code: TextCode) => {
      if (code !== CODE_EXPIRED) return this.toast.showErrorToast(code, message);
      this.toast.showAlertMessage('code_expired', 'code_expired_text', 'scan.get_it', 'scan');
    };
    const errors = (failure: Failure) => (failure === 'undone' ? 'network_error' : undefined);
    // The request runs under a visit of its own, not under `here`, so leaving the page doesn't
    // close it.
    if (!(await this.writes.send(new Visit(), 'add', request, isJoined, { say, errors }))) return;
    this.toast.showSuccessMessageToast('join_home');
    if (homeId) this.loadCertificate(homeId, here);
  }

  /** The phone will need it for the gateway's own road. The home opens with or without. */
  private loadCertificate(homeId: string, here: Visit): void {
    // Handed on as a callback, so the home is opened after the certificate's loading where there
    // is a serial number, and at once where there is none.
    const open = () => this.goWelcome(homeId, here);
    this.api.getGatewayList(homeId).subscribe((reply) => {
      const serialNo = reply?.code === 200 && reply.body;
      if (serialNo) {
        this.certificates.loadCertificate(serialNo, true, open);
      } else {
        open();
      }
    });
  }

  /** Who has gone on meanwhile finds the home in the switcher. */
  private goWelcome(homeId: string, here: Visit): void {
    // `here` is looked at when the home is ready, not before, so leaving during the loading still
    // counts.
    const open = () => here.closed || this.navigator.navigateRoot('/welcome', { homeId });
    // The same callback twice: the page opens whichever of the two is called.
    this.home.initCurrentHome(open, open);
  }
}

/**
 * Gives the part from `UI:` to the end, or undefined when the text is no panel's code. Other text
 * may stand before `qrCode=`.
 */
const panelIn = (code: string) => /qrCode=(UI:.+)$/.exec(code)?.[1];

/**
 * `qrCode=UI:` and an id of 36 characters make 10 + 36 = 46, so a panel's code would pass here as
 * well: `panelIn` has to be tried before. Texts of other lengths need all three names, in any
 * order, and the `s` flag lets them stand on different lines.
 */
const isDeviceCode = (code: string) =>
  [46, 77].includes(code.length) || /^(?=.*mac)(?=.*installCode)(?=.*model(Id|ld))/s.test(code);

/**
 * Checks the grouping alone, 8-4-4-4-12 with hyphens between, 36 characters in all. The groups may
 * hold anything but a hyphen; whether the invitation is valid is for the cloud to say.
 */
const isInvitation = (code: string) => /^[^-]{8}(-[^-]{4}){3}-[^-]{12}$/.test(code);
