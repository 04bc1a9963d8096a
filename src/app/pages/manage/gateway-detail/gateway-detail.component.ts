import { Component, computed, inject, signal } from '@angular/core';
import { HubComponent } from '../../../components/hub/hub.component';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { CloudRemoval } from '../../../service/home/cloud-removal';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { Ownership } from '../../../service/home/ownership';
import { isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import { UpgradeOTAService } from '../../../service/upgrade-ota.service';
import {
  FirmwareStatus,
  gatewayVersions,
  readHubReport,
} from '../../../service/upgrade-ota/job-rules';
import { Visit } from '../../../utils/visit';
import { delHeaderText } from '../../share/delete-question';
import { gatewayLoss } from '../../share/gateway-loss';
import { ShareModule } from '../../share/share.module';
import { showFailure } from '../../share/show-failure';
import { HubPage } from '../hub-page';
import { GatewayUpgrade } from './gateway-upgrade';

/** Time to read that it is done. */
const LEAVE_MS = 2000;

/** A hub: its firmware, its serial number, and the way out of the home. */
@Component({
  selector: 'app-gateway-detail',
  templateUrl: './gateway-detail.component.html',
  styleUrl: './gateway-detail.component.scss',
  imports: [ShareModule, HubComponent],
})
export class GatewayDetailComponent extends HubPage {
  private readonly api = inject(HttpApiService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly ota = inject(UpgradeOTAService);
  private readonly ownership = inject(Ownership);
  private readonly removal = inject(CloudRemoval);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly updates = inject(GlobalUpdateService);

  protected readonly Status = FirmwareStatus;
  protected readonly upgrade = new GatewayUpgrade();
  protected readonly isNormalMode = computed(() => this.uiData.isNormalMode());
  protected readonly isAsking = signal(false);
  protected readonly menuVisible = signal(false);
  protected readonly lit = computed(() => {
    const { status, progress = 0 } = this.upgrade.state();
    return status === FirmwareStatus.unknown || status === FirmwareStatus.waiting
      ? 0
      : status === FirmwareStatus.updating
        ? progress
        : 100;
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.upgrade.installed.set(gatewayVersions(this.hub()));
    if (this.isNormalMode()) this.onCheckVersion();
    else this.upgrade.state.set({ status: FirmwareStatus.latest });
  }

  protected doOTAUpdateAlert(): void {
    if (!this.isNormalMode() || this.isAsking() || this.discover.showOfflineMessage()) return;
    if (this.upgrade.state().status === FirmwareStatus.unknown) return this.onCheckVersion();
    const hub = this.hub();
    if (hub && this.discover.isDeviceOffline({ ...hub, id: this.serialNo(), type: 'Gateway_COO' }))
      return;
    this.upgrade.doOTAUpdateAlert();
  }

  protected onManageGateway(): void {
    this.navigator.open('/manage/gateway_manage', { id: this.serialNo() });
  }

  protected async deviceDeleteVerification(): Promise<void> {
    this.menuVisible.set(false);
    const { visit } = this;
    if (!this.ownership.isOwner() || !(await this.knowledge.ensure(visit, 'things'))) return;
    this.toast.showAlertDialog(
      delHeaderText(this.texts.get('device_type.Gateway_COO'), this.texts),
      [
        this.texts.get('room_detail.del_info'),
        ...gatewayLoss(this.serialNo(), this.home, this.texts),
      ].join('\n'),
      {
        text: 'confirm',
        role: 'destructive',
        handler: () => void (visit.closed || this.onDelDevice()),
      },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private onCheckVersion(): void {
    const serialNo = this.serialNo();
    this.upgrade.state.set({ status: FirmwareStatus.unknown });
    this.isAsking.set(true);
    const asking = this.ota.getOTAVersion(serialNo).subscribe((reply) => {
      this.isAsking.set(false);
      if (!isFresh(reply)) return showFailure(this.toast, reply?.code === 200 ? null : reply);
      const { jobId, jobStatus } = reply.body;
      const offer = readHubReport(reply.body);
      if (offer)
        this.upgrade.offer(this.visit, { serialNo, jobId, jobStatus, target: 'gateway' }, offer);
    });
    this.visit.add(asking);
  }

  /** Seen through also when the page is left: nothing that the app holds of the home is true any more. */
  private async onDelDevice(): Promise<void> {
    const homeId = this.home.getHomeId() ?? '';
    const serialNo = this.serialNo();
    const waiting = this.toast.waitDuring(new Visit());
    const request = this.api.deleteGateway(homeId, serialNo);
    let fault: TextCode | undefined;
    const isGone = await this.removal.remove(serialNo, request, (code) => (fault = code));
    waiting.unsubscribe();
    if (fault) this.toast.showErrorToast(fault);
    if (!isGone) return;
    this.updates.getThingShadowByHttp();
    this.toast.showSuccessMessageToast('delete_device');
    this.wayOut.leadOn(new Visit(), LEAVE_MS, () => {
      if (homeId === this.home.getHomeId()) this.navigator.navigateRoot('/welcome', { homeId });
    });
  }
}
