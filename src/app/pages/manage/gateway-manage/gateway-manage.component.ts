import { Component, computed, inject, signal } from '@angular/core';
import { HubComponent } from '../../../components/hub/hub.component';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CmdGatewayEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import type { FirmwareVersionReport } from '../../../service/model/firmware';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { isFresh } from '../../../service/model/result';
import { UpgradeOTAService } from '../../../service/upgrade-ota.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import { ShareModule } from '../../share/share.module';
import { HubPage } from '../hub-page';
import { SubGatewayComponent } from './sub-gateway/sub-gateway.component';

type ModeReply = ReplyEvent<{ payload?: { wired?: unknown } }>;

/** How a hub is on the network, and its sub-gateways. */
@Component({
  selector: 'app-gateway-manage',
  templateUrl: './gateway-manage.component.html',
  styleUrl: './gateway-manage.component.scss',
  imports: [ShareModule, HubComponent, SubGatewayComponent],
})
export class GatewayManageComponent extends HubPage {
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly ota = inject(UpgradeOTAService);
  private readonly updates = inject(GlobalUpdateService);
  private readonly userInfo = inject(UserInfoService);

  protected readonly tabs = ['gateway_manage.master_gateway', 'gateway_manage.child_gateway'];
  protected readonly activeTab = signal(0);
  protected readonly gtMode = signal<'mode_unknown' | 'wired' | 'wireless'>('mode_unknown');
  protected readonly isGatewayAlive = computed(() => this.hub()?.alive === 1);
  protected readonly updateInfo = signal<FirmwareVersionReport | undefined>(undefined);
  protected readonly isAsking = signal(false);
  /** Those that the report of versions names, else those of the home. */
  protected readonly subGateways = computed(() => {
    const told = this.updateInfo()?.subgateway ?? {};
    // So the cloud says that there is none.
    if (Object.values(told).some((it) => !it.type && !it.version && !it.latestVersion)) return [];
    return Object.keys(told).length
      ? Object.keys(told)
      : this.home.getSubGatewaysOf(this.serialNo());
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const onMode = ({ gateway = this.serialNo(), data }: ModeReply) => {
      if (gateway === this.serialNo()) this.gtMode.set(data.payload?.wired ? 'wired' : 'wireless');
    };
    this.visit.add(this.bus.subscribe(CmdGatewayEvent.ConnQueryRsp, onMode));
    this.api.connectGateway(this.userInfo.getClientId() ?? '', this.serialNo());
    this.updates.getThingShadowByHttp();
    this.checkVersions();
  }

  protected checkVersions(): void {
    if (!this.serialNo()) return;
    this.isAsking.set(true);
    const asking = this.ota.getOTAVersion(this.serialNo()).subscribe((reply) => {
      this.isAsking.set(false);
      if (isFresh(reply)) this.updateInfo.set(reply.body);
    });
    this.visit.add(asking);
  }

  protected onChangeMode(): void {
    this.navigator.navigateForward('/manage/gateway/network-type', {
      from: 'change_con_type',
      serialNo: this.serialNo(),
    });
  }

  protected onReset(): void {
    this.navigator.open('/manage/gateway-reset', {
      gatewayType: 'Gateway_COO',
      id: this.serialNo(),
    });
  }
}
