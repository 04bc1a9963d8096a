/*
 * Checks whether the home's gateway answers, shows how many rooms, devices, scenes and automations
 * it holds, and leads to the pages for trying it out. Entering turns the trial on in the engmode
 * service and starts the check; only an answer of 1 brings the counts. They are then taken again
 * whenever the app reports an added or deleted scene. Going back turns the trial off, while the
 * ways forward leave it on.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { HubComponent } from '../../../components/hub/hub.component';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CmdProxyService } from '../../../service/cmd/cmd-proxy.service';
import { MessageService } from '../../../service/helper/message.service';
import { ShareModule } from '../../share/share.module';
import { type HomeCounts, HomeCountsComponent } from '../installing/home-counts.component';
import { InstallPage } from '../installing/install-page';

/** What the home's gateway holds, and the ways to try it out. */
@Component({
  selector: 'app-gateway-management',
  templateUrl: './gateway-management.component.html',
  styleUrl: './gateway-management.component.scss',
  imports: [ShareModule, HomeCountsComponent, HubComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GatewayManagementComponent extends InstallPage {
  private readonly api = inject(CmdApiService);
  private readonly messages = inject(MessageService);
  private readonly proxy = inject(CmdProxyService);

  protected readonly counts = signal<HomeCounts | undefined>(undefined);
  protected readonly hasAnswered = signal(false);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.engmode.setIsTrial(true);
    // `goToTrialMode` and `goToGatewayInfo` set this flag, so it is taken back when the page is
    // entered again.
    this.engmode.setGatewayTrialFlag(false);
    this.api.gatewayInfo();
    this.proxy.addEventListener();
    // It fails when a newer check takes its place.
    const check = this.proxy.checkGatewayData().catch(() => undefined);
    this.waitFor(check, (answer) => {
      // 1 shows the counts and 0 tells of a timeout. A check that was replaced gives undefined,
      // which shows neither, so the user gets no notice for it.
      this.hasAnswered.set(answer === 1);
      if (answer === 1) this.followCounts();
      else if (answer === 0) this.toast.showErrorToast('gateway_timeout');
    });
  }

  /** Left on, the trial would stand in for the templates, and then for the home. */
  override onBack(): void {
    this.engmode.setIsTrial(false);
    this.navigator.navigateBack('/engmode');
  }

  protected goToTrialMode(): void {
    this.engmode.setGatewayTrialFlag(true);
    this.engmode.clearInEngmode();
    this.navigator.navigateForward('/engmode/trial-mode', { from: 'gateway-management' });
  }

  protected goToSignalDetection(): void {
    this.navigator.navigateForward('/engmode/signal-quality-detection', { from: 'gateway-manage' });
  }

  protected goToGatewayInfo(): void {
    this.engmode.setGatewayTrialFlag(true);
    this.navigator.navigateForward('/manage/gateway-detail');
  }

  /**
   * Begins only after the check has succeeded, so the first count doesn't show numbers from before
   * the answer.
   */
  private followCounts(): void {
    this.count();
    this.visit.add(
      this.messages.getMessage().subscribe(({ source, action }) => {
        if (source === 'app' && (action === 'add_scene' || action === 'delete_scene')) this.count();
      }),
    );
  }

  private count(): void {
    const { roomsNumber: room, devicesNumber: device, scenesNumber: scene } = this.proxy;
    // A snapshot: the numbers are copied from the proxy now, and later changes there show only
    // after another call.
    this.counts.set({ room, device, scene, auto: this.engmode.getAutomations(false).length });
  }
}
