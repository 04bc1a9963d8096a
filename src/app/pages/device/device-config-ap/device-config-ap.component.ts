import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { Subscription, filter } from 'rxjs';
import { connectionType } from '../../../platform/network';
import { phoneKind } from '../../../platform/phone';
import { AnalysisService, EVENT_ID } from '../../../service/analysis.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { GlobalService } from '../../../service/helper/global.service';
import { MessageService } from '../../../service/helper/message.service';
import { lockPayload } from '../../../service/lock/lock-payload';
import { DialogWifiService } from '../../../service/wifi-dialog/dialog-wifi.service';
import {
  type ModuleNetworkRecord,
  SECURITY_CODES,
} from '../../../service/wifi-dialog/module-network';
import { WifiService } from '../../../service/wifi.service';
import { parseJson } from '../../../utils/parse-json';
import { Visit } from '../../../utils/visit';
import { GatewayDialogComponent } from '../../manage/gateway-dialog/gateway-dialog.component';
import { SSID_HEAD } from '../../../utils/hotspot';
import { BandNoteComponent } from '../../manage/set-wireless/band-note.component';
import { SetWirelessComponent } from '../../manage/set-wireless/set-wireless.component';
import { type Wireless, faultOf, keyOf } from '../../manage/set-wireless/wireless';
import { ShareModule } from '../../share/share.module';
import { ProvisioningPage } from '../set-up/provisioning-page';
import { READING_MS } from '../set-up/set-up-page';

/** Told so, the module also finds a network that hides its name. */
const HIDDEN = 1;
const NETWORK_POLL_MS = 3_000;
const ASK_MS = 3_000;

/** Hands the home's Wi-Fi to a lock over its hotspot, and binds the lock once the phone is back. */
@Component({
  selector: 'app-device-config-ap',
  templateUrl: './device-config-ap.component.html',
  imports: [ShareModule, BandNoteComponent, SetWirelessComponent, GatewayDialogComponent],
})
export class DeviceConfigApComponent extends ProvisioningPage {
  /** "change_wifi" for a lock that is in the home already. */
  readonly action = input('');
  /** That lock. */
  readonly id = input('');
  /** The network that was picked from the lock's list. */
  readonly wifi = input('');

  private readonly module = inject(DialogWifiService);
  private readonly phoneWifi = inject(WifiService);
  private readonly messages = inject(MessageService);
  private readonly global = inject(GlobalService);
  private readonly cmd = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly analysis = inject(AnalysisService);

  protected readonly network = linkedSignal(() => formFor(parseJson(this.wifi()) || {}));
  /** From the send or a failure on, the way leads back to the tip: the lock has left. */
  protected readonly isDecided = signal(false);
  /** Lasts while the lock's answer is needed. */
  private link = Subscription.EMPTY;

  override onBack(): void {
    if (this.isDecided()) this.backToTip();
    else super.onBack();
  }

  protected override onShow(): void {
    // What was under way has ended with the visit before.
    if (this.isDecided()) return this.backToTip();
    this.link = this.messages.getMessage().subscribe(({ action }) => {
      if (action === 'socket_disconnect') this.onConfigError('disconneted');
    });
    this.visit.add(this.link);
  }

  protected override backToTip(): void {
    this.module.onClose();
    super.backToTip();
  }

  protected onConfirm(): void {
    const network = this.network();
    const fault = faultOf(network, 'errors.pls_enter_password');
    if (fault) return this.fail(fault);

    this.isDecided.set(true);
    this.tip.set('device.config_tip.config_wifi');
    this.progress().show();
    this.startLimit();
    const isChange = this.action() === 'change_wifi';
    this.module.configWifi(
      network.ssid,
      keyOf(network),
      network.hasPassword ? SECURITY_CODES[network.encryption] : 0,
      HIDDEN,
      Number(isChange),
      (randomNo, serialNo) => {
        if (this.link.closed) return;
        // All locks call their hotspot the same, and tell who they are only now.
        if (isChange && serialNo !== this.id()) return this.onConfigError('is_other_lock');
        this.link.unsubscribe();
        this.module.onClose();
        if (isChange) this.startAliveCheckInterval(serialNo);
        else this.checkNetwork(() => this.bind(serialNo, randomNo));
      },
      () => this.onConfigError('control_failed'),
    );
  }

  /** Waits until the phone has left the hotspot and reaches the cloud again. */
  private checkNetwork(onBack: () => void, visit = this.visit): void {
    const waiting = new Visit();
    visit.add(waiting);
    const end = this.whileShown(() => {
      waiting.unsubscribe();
      onBack();
    }, waiting);
    waiting.every(NETWORK_POLL_MS, () => {
      if (!this.global.isNetworkAvailable()) return;
      if (phoneKind() !== 'android' || connectionType() !== 'wifi') return end();
      this.phoneWifi.getCurrentWifi(
        (name) => name.includes(SSID_HEAD) || end(),
        () => undefined,
      );
    });
  }

  private bind(serialNo: string, randomNo: string): void {
    this.tip.set('device.config_tip.binding');
    const binding = this.begin();
    this.doubtPassword(binding);
    this.servBind(binding, serialNo, randomNo, () => {
      binding.unsubscribe();
      this.analysis.onEvent(EVENT_ID.BOUND, { deviceId: serialNo, type: 'Lock' });
      this.updates.getThingShadowByHttp();
    });
  }

  /** Whatever the home says of the lock may be of its old network: only its own answer counts. */
  private startAliveCheckInterval(id: string): void {
    const waiting = this.begin();
    this.startLimit();
    const answers = this.commands.reportsOf(id).pipe(filter(({ alive }) => alive !== 0));
    this.checkNetwork(() => {
      this.doubtPassword(waiting);
      const onAnswer = () => {
        waiting.unsubscribe();
        this.updates.getThingShadowByHttp();
        this.succeed('change', () => this.navigator.navigateBack('/manage/lock-network', { id }));
      };
      waiting.add(answers.subscribe(onAnswer));
      waiting.every(ASK_MS, () => this.cmd.deviceQuery(id, lockPayload(id, { seq: 0 })));
    }, waiting);
  }

  private onConfigError(error: string): void {
    if (this.link.closed) return;
    this.link.unsubscribe();
    this.isDecided.set(true);
    this.finish();
    this.toast.showErrorToast(error);
    this.analysis.onEvent(EVENT_ID.BOUND_ERROR, { deviceId: '', type: 'Lock', error });
    this.visit.after(READING_MS, () => this.backToTip());
  }
}

const formFor = ({ name, security }: Partial<ModuleNetworkRecord>): Wireless => ({
  ssid: String(name ?? ''),
  key: '',
  encryption:
    Object.keys(SECURITY_CODES).find((kind) => SECURITY_CODES[kind] === security) ?? 'psk2',
  hasPassword: security !== 0,
});
