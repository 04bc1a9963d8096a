import { Injectable, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { GatewayService } from '../../../service/gateway.service';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { TextService } from '../../../service/text.service';
import { gatewayName } from './channel-tiles';
import { ShownDevice } from './shown-device';

const SCAN_MS = 180_000;

/** What the rows of a touch panel or a switch gateway do. */
@Injectable()
export class GatewayActions {
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly navigator = inject(NavigatorService);
  private readonly setUp = inject(GatewayService);
  private readonly shown = inject(ShownDevice);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);

  /** @param scan reads the code on the screen of a new touch panel */
  onReplaceGateway(scan: () => void): void {
    this.toast.showAlertDialog(
      'gateway_manage.replace_gateway',
      'gateway_manage.ready_gateway',
      { text: 'continue', handler: () => this.replace(scan) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  scanThirdPartyDevice(): void {
    const result = new Observable<ReplyEvent>((receiver) =>
      this.bus.subscribe<ReplyEvent>(CmdMgrEvent.TouchPanelAdd3PartyRsp, (it) => receiver.next(it)),
    );
    const end = this.shown.startWait('gateway_detail.scan_third_party_device_content', true);
    const send = () => this.api.touchpanelScanThirdPartyDevice(this.shown.device().id);
    this.commands.wait(this.shown.visit, { send, effect: result, ms: SCAN_MS }, (outcome) =>
      end(() => {
        if (outcome.failure) this.toast.showErrorToast(outcome.road ?? 2006);
        else if (Number(outcome.answer.data['status'] ?? 0)) this.toast.showErrorToast(2007);
        else this.toast.showSuccessMessageToast('add');
      }),
    );
  }

  private replace(scan: () => void): void {
    if (!this.shown.isOwner()) return;
    const { id, type } = this.shown.device();
    if (!id) return this.toast.showModuleErrorToast('gateway_manage', 'cannot_get_gt');
    this.setUp.beginAdd();
    this.setUp.setOldSerialNo(id);
    if (type === 'TouchPanelGateway') return scan();
    this.navigator.navigateForward('/manage/gateway-get-wlan', {
      roomId: this.shown.roomId(),
      type,
      deviceName: gatewayName(type, this.texts),
      from: 'replace_gateway',
    });
  }
}
