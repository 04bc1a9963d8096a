import { Component, computed, signal } from '@angular/core';
import { phoneKind } from '../../../platform/phone';
import { HotspotHelpComponent } from '../../device/set-up/hotspot-help.component';
import { NearbySearchComponent } from '../../device/set-up/nearby-search.component';
import { WifiSettingsLinkComponent } from '../../device/set-up/wifi-settings-link.component';
import { ShareModule } from '../../share/share.module';
import { GatewayDialogComponent } from '../gateway-dialog/gateway-dialog.component';
import { GatewayProgressDialogComponent } from '../gateway-progress-dialog/gateway-progress-dialog.component';
import { GatewayReplaceDialogComponent } from '../gateway-replace-dialog/gateway-replace-dialog.component';
import { HotspotSearch } from './flows/hotspot-search';
import { OnboardingFlow } from './flows/onboarding-flow';
import { SSID_HEAD, isGatewayHotspot } from '../../../utils/hotspot';
import { type Progress, STEPS, rowsOf } from './flows/steps';
import { gatewayType } from './gateway-type';
import { OnboardingPage } from './onboarding-page';

/** Gets the phone onto a gateway's hotspot, and shows how the set-up over it goes. */
@Component({
  selector: 'app-gateway',
  templateUrl: './gateway.component.html',
  styleUrls: ['../../device/set-up/set-up.scss', './gateway.component.scss'],
  imports: [
    ShareModule,
    GatewayDialogComponent,
    GatewayProgressDialogComponent,
    GatewayReplaceDialogComponent,
    HotspotHelpComponent,
    NearbySearchComponent,
    WifiSettingsLinkComponent,
  ],
})
export class GatewayComponent extends OnboardingPage {
  protected readonly someHotspot = `${SSID_HEAD}XXXX`;
  protected readonly isScanning = signal(phoneKind() === 'android');
  protected readonly hotspots = signal<{ name: string }[]>([]);
  protected readonly isRunning = signal(false);
  private readonly progress = signal<Progress>({});
  protected readonly steps = computed(() => {
    // A change of the uplink binds nothing.
    const steps = this.app.record.formPage === 'change_con_type' ? STEPS.slice(0, -1) : STEPS;
    return rowsOf(this.progress(), (key) => this.texts.get(key), steps);
  });
  /** Once the cloud has heard from the gateway, it is in the home. */
  protected readonly canCancel = computed(() => this.progress().connect_wireless !== 'success');

  protected flow?: OnboardingFlow;
  protected readonly search = signal<HotspotSearch | undefined>(undefined);

  /** Over another network, the gateway would be asked in vain. */
  protected goOn(): void {
    const { toast, wifi } = this.app;
    const start = this.whileShown(() => this.flow?.start());
    const decide = (name: string) =>
      isGatewayHotspot(name) ? start() : toast.showErrorToast('not_on_hotspot');
    wifi.getCurrentWifi(this.whileShown(decide), start);
  }

  protected look(search: HotspotSearch): void {
    this.isScanning.set(true);
    this.hotspots.set([]);
    search.start();
  }

  /** Back to the form, where another password can be typed. */
  protected cancel(): void {
    if (this.app.record.connectType === 'wired') this.onBack();
    else this.navigator.navigateBack('/manage/gateway/wireless');
  }

  protected reconnect(): void {
    this.app.record.searchesAnew = this.progress().connect_gateway !== 'success';
    this.onBack();
  }

  protected override onShow(): void {
    const run = this.beginRun('/manage/gateway');
    const flow = new OnboardingFlow(
      run,
      {
        showProgress: (progress) => this.progress.set(progress),
        setRunning: (isRunning) => this.isRunning.set(isRunning),
        openNaming: (serialNo) => this.openNaming(serialNo),
      },
      gatewayType(this.type()),
    );
    this.flow = flow;
    this.isRunning.set(false);
    if (phoneKind() !== 'android') return;

    const search = new HotspotSearch(run, {
      offer: (names) => this.hotspots.set(names.map((name) => ({ name }))),
      giveUp: () => this.isScanning.set(false),
      onJoined: () => {
        this.isScanning.set(false);
        flow.start();
      },
    });
    this.search.set(search);
    this.look(search);
  }
}
