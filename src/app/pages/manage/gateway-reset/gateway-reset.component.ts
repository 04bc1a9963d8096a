/*
 * Offers two actions on a gateway that both run in the same order: check, ask in a dialog, check
 * again, send. The reset goes out as a command and is judged by the event that comes back over the
 * bus, while the synchronisation is a request to the cloud, judged by its reply. Either success
 * ends at `/welcome`, but only the reset is tied to the visit of the page.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { DevicePictureComponent } from '../../../components/device-picture/device-picture.component';
import { FingerComponent } from '../../../components/finger/finger.component';
import { HubComponent } from '../../../components/hub/hub.component';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService, errorIn } from '../../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { CmdGatewayEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { Ownership } from '../../../service/home/ownership';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { Visit } from '../../../utils/visit';
import { isFresh } from '../../../service/model/result';
import { ShareModule } from '../../share/share.module';
import { HubPage } from '../hub-page';

/**
 * The limit for the gateway's answer; without one, error 2014 is shown.
 */
const RESET_MS = 30_000;
/** The cloud is still taking the gateway's data over. */
const SYNC_MS = 3000;

/** Shows how a gateway is rebooted and reset by hand; resets the hub by command, and reads its data back. */
@Component({
  selector: 'app-gateway-reset',
  templateUrl: './gateway-reset.component.html',
  styleUrl: './gateway-reset.component.scss',
  imports: [ShareModule, DevicePictureComponent, FingerComponent, HubComponent],
})
export class GatewayResetComponent extends HubPage {
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly cloud = inject(HttpApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly ownership = inject(Ownership);
  private readonly toast = inject(CustomToastService);

  /** "Gateway_COO" or "SwitchGateway". */
  readonly gatewayType = input('Gateway_COO');

  protected readonly isHub = computed(() => this.gatewayType() === 'Gateway_COO');
  protected readonly rebootDialogIVisible = signal(false);
  protected readonly resetDialogIVisible = signal(false);

  protected onReset(): void {
    if (!this.ownership.isOwner()) return;
    // Taken before the dialog opens: the handler has to ask about the visit in which the question
    // was put, and does nothing once that is closed.
    const { visit } = this;
    this.toast.showAlertDialog(
      'alert.gateway_reset_confirm',
      'alert.gateway_reset_text',
      {
        text: 'alert.gateway_reset_continue',
        role: 'destructive',
        handler: () => visit.closed || this.reset(),
      },
      { text: 'alert.cancel', role: 'cancel' },
    );
  }

  protected onSync(): void {
    // Checked first to spare a useless question, and once more on confirming, as the gateway may
    // have gone offline while the dialog was open.
    if (!this.canSync()) return;
    const { visit } = this;
    this.toast.showAlertDialog(
      'gateway_reset.sync_gateway_title',
      'gateway_reset.sync_gateway_content',
      { text: 'confirm', handler: () => !visit.closed && this.canSync() && this.sync() },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private reset(): void {
    if (this.isOffline()) return;
    // Listening begins with the subscription, and what `bus.subscribe` returns becomes the
    // teardown, so the receiver goes when the wait ends.
    const answers = new Observable<ReplyEvent>((receiver) =>
      this.bus.subscribe<ReplyEvent>(CmdGatewayEvent.ResetRsp, (event) => receiver.next(event)),
    );
    this.commands.confirm(this.visit, {
      send: () => this.api.resetGateway(this.id()),
      effect: answers,
      ms: RESET_MS,
      error: 2014,
      done: (answer) => {
        // An answer alone is no success: it can carry an error, and then the user stays on the
        // page.
        if (errorIn(answer)) return this.toast.showAlertMessage('gateway_reset_failed');
        this.toast.showAlertMessage('gateway_reset_success');
        this.navigator.navigateRoot('/welcome');
      },
    });
  }

  private canSync(): boolean {
    // The order matters: `isOffline` shows a notice, which someone who may not edit the home
    // shouldn't get on top.
    return this.discover.canHomeEdit() && !this.isOffline();
  }

  /** Tells the user. */
  private isOffline(): boolean {
    return this.discover.isZigbeeOffline(true, { id: this.serialNo(), type: 'Gateway_COO' });
  }

  /** Seen through also when the page is left: the home is another one afterwards. */
  private sync(): void {
    // Kept from the start, as the user may switch homes while the request or the wait is running.
    const homeId = this.home.getHomeId() ?? '';
    const request = this.cloud.syncGatewayData(homeId, this.serialNo());
    this.toast.waitFor(request).subscribe((reply) => {
      // No reply at all is shown as 596, otherwise the cloud's own code.
      if (!isFresh(reply)) return this.toast.showErrorToast(reply?.code ?? 596);
      this.toast.showSuccessMessageToast('set');
      // A visit of its own instead of the page's, so that leaving the page doesn't cancel the way
      // to the home.
      this.wayOut.leadOn(new Visit(), SYNC_MS, () => {
        // Whoever has switched homes within the three seconds is left where they are.
        if (homeId === this.home.getHomeId()) this.navigator.navigateRoot('/welcome', { homeId });
      });
    });
  }
}
