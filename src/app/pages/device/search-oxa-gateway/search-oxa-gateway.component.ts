/*
 * Finds gateways announced on the local network, connects to the one tapped, asks it for its
 * serial and random numbers, and has the cloud bind it to the home. The attempt runs from
 * onGatewayClick() through askForCode() and bindGatewayToServer() to onBound(). These share one
 * visit, binding, which carries the timers and the cloud request and is unsubscribed at each end.
 * The connectivity service is stopped meanwhile and started again for the home afterwards.
 */
import { Component, inject, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { BIND_LIMIT_MS, NOT_YET, bindInCloud } from '../../../service/api/bind-in-cloud';
import { HttpApiService } from '../../../service/api/http-api.service';
import { BonjourService, type GatewayAnnouncement } from '../../../service/bonjour.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CmdService } from '../../../service/cmd/cmd.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CmdGatewayEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { WifiService } from '../../../service/wifi.service';
import type { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { NearbySearchComponent } from '../set-up/nearby-search.component';
import { SetUpPage } from '../set-up/set-up-page';

interface FoundGateway {
  name: string;
  serialNo?: string;
  ip: string;
}

type BindReply = ReplyEvent<{ data?: { randomNo?: string; serialNo?: string } }>;

/** The connectivity manager's own search and link take a moment to end. */
const START_MS = 2_000;
const CONNECT_MS = 1_000;
const NOTICE_MS = 2_000;

/** Finds a gateway that is on the home's network by cable, asks it for its code, and binds it. */
@Component({
  selector: 'app-search-oxa-gateway',
  templateUrl: './search-oxa-gateway.component.html',
  styleUrl: '../set-up/set-up.scss',
  imports: [ShareModule, NearbySearchComponent],
})
export class SearchOxaGatewayComponent extends SetUpPage {
  private readonly connectivity = inject(DiscoverHelperService);
  private readonly wifi = inject(WifiService);
  private readonly bonjour = inject(BonjourService);
  private readonly link = inject(CmdService);
  private readonly cmd = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly bus = inject(EventBusService);
  private readonly api = inject(HttpApiService);

  protected readonly gateways = signal<FoundGateway[]>([]);
  protected readonly hasWifi = signal(true);
  protected readonly hasPicked = signal(false);

  /** There is one search and one link: this page borrows both. */
  protected override onShow(): void {
    this.connectivity.stop();
    this.visit.after(START_MS, () => this.beforeDeviceDiscovery());
    // Registered at once and not when the search starts, so leaving during the first two seconds
    // also gives the search and link back.
    this.visit.add(() => {
      this.bonjour.unwatch();
      const homeId = this.home.getHomeId();
      if (homeId) this.connectivity.init(homeId);
    });
  }

  protected beforeDeviceDiscovery(): void {
    this.wifi.getCurrentWifi(
      this.whileShown(() => {
        this.hasWifi.set(true);
        // Emptied before watching, so finds of an earlier search don't stay in the list.
        this.gateways.set([]);
        this.bonjour.watch((result) => this.onLanWatchResult(result));
      }),
      this.whileShown(() => {
        this.hasWifi.set(false);
        this.fail('errors.please_connect_wifi');
      }),
    );
  }

  protected onGatewayClick(gateway: FoundGateway): void {
    this.hasPicked.set(true);
    const binding = this.wait('gateway.binding_gateway');
    // Closed first, since the one link may still lead to another gateway.
    this.link.close();
    this.link.create(null, 'ws', null, gateway.ip);
    this.link.connect();
    // The link is looked at once, after a second; a gateway that takes longer to connect counts as
    // failed.
    binding.after(CONNECT_MS, () => {
      if (this.link.isConnected()) this.askForCode(binding, gateway);
      else this.giveUp(binding, 'gateway.connection_failed', NOTICE_MS);
    });
  }

  private onLanWatchResult(result: GatewayAnnouncement | null): void {
    if (!result) return this.fail('gateway.search_failed');
    const { name, txtRecord, ipv4Addresses } = result.service;
    // Only a resolved announcement with a text record changes the list. Others leave the gateways
    // found so far in place.
    if (result.action !== 'resolved' || !txtRecord || typeof name !== 'string') return;
    const found = { name, serialNo: txtRecord['SN'], ip: ipv4Addresses?.[0] ?? '' };
    const gateways = [...this.gateways()];
    // The serial number decides what is the same gateway, so a repeated announcement renews the
    // address in place. With A and B listed, another A replaces index 0, while C gives -1 and is
    // put at index 2.
    const index = gateways.findIndex(({ serialNo }) => serialNo === found.serialNo);
    gateways[index < 0 ? gateways.length : index] = found;
    this.gateways.set(gateways);
  }

  private askForCode(binding: Visit, picked: FoundGateway): void {
    // What the bus returns serves as the teardown, so ending the observable's subscription also
    // ends the one on the bus.
    const effect = new Observable<BindReply>((receiver) =>
      this.bus.subscribe(CmdGatewayEvent.BindRsp, (reply: BindReply) => receiver.next(reply)),
    );
    this.commands.wait(binding, { send: () => this.cmd.bindGateway(), effect }, (outcome) => {
      if (outcome.failure) return this.giveUp(binding, 'gateway.bind_failed', NOTICE_MS);
      // The fallback keeps a reply without inner data from throwing; it ends as a missing serial
      // number instead.
      const { serialNo, randomNo } = outcome.answer.data.data ?? {};
      if (!serialNo || !randomNo) this.giveUp(binding, 'errors.sn_empty');
      // Another gateway may have that address by now.
      else if (picked.serialNo && serialNo !== picked.serialNo) {
        this.giveUp(binding, 'gateway.bind_failed', NOTICE_MS);
      } else this.bindGatewayToServer(binding, serialNo, randomNo);
    });
  }

  private bindGatewayToServer(binding: Visit, serialNo: string, randomNo: string): void {
    const homeId = this.home.getHomeId();
    if (!homeId) return this.giveUp(binding, 'errors.home_not_found');
    // The limit is set before the request is made. When it passes, giveUp() ends binding and with
    // it the subscription added below, so a late answer is no longer heard.
    binding.after(BIND_LIMIT_MS, () => this.giveUp(binding, `errors.${NOT_YET}`));
    binding.add(
      bindInCloud(() => this.api.bindGateway(homeId, serialNo, randomNo)).subscribe((code) => {
        const onBound = () => this.onBound(binding, serialNo);
        // Shows an alert instead of the notice of giveUp(), with the code itself only if it is a
        // known one.
        const refused = (isKnown: boolean) => {
          binding.unsubscribe();
          this.presentAlertMessage(isKnown ? code : 'not_known');
        };
        // Any code but 200 goes to ifRefused(), which is given both endings, since a refusal
        // needn't mean that the binding failed.
        if (code === 200) onBound();
        else this.ifRefused(serialNo, onBound, refused, binding);
      }),
    );
  }

  private onBound(binding: Visit, serialNo: string): void {
    // Also ends the time limit, which could otherwise report a failure after the success.
    binding.unsubscribe();
    // The notice stays, or the gateway could be tapped once more.
    this.wait('gateway.binding_gateway');
    // The gateway is bound by now, so a failure here leads to the welcome page and isn't told as a
    // failed binding.
    this.updates.getThingShadowByHttp(
      this.whileShown(() => this.openNaming(serialNo, { type: 'HalvoGateway_KQ4' })),
      this.whileShown(() => this.navigator.navigateRoot('/welcome')),
    );
  }

  /**
   * The attempt is ended before the notice, so none of its timers or answers can follow it.
   */
  private giveUp(binding: Visit, text: string, ms?: number): void {
    binding.unsubscribe();
    this.fail(text, ms);
  }
}
