/*
 * Waits for the user to confirm the cable, then leaves the set-up to a `WiredFlow`. Each showing
 * of the page prepares a new flow, the button starts it, and the button stays disabled until the
 * flow times out or the page is shown again.
 */
import { Component, signal } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { GatewayDialogComponent } from '../gateway-dialog/gateway-dialog.component';
import { UplinkPictureComponent } from '../gateway-network-type/uplink-picture.component';
import { GatewayReplaceDialogComponent } from '../gateway-replace-dialog/gateway-replace-dialog.component';
import { WIRED_PAGE } from '../gateway/flows/set-up-run';
import { WiredFlow } from '../gateway/flows/wired-flow';
import { OnboardingPage } from '../gateway/onboarding-page';

/** Has the user plug the cable in, and finishes the gateway's set-up over it. */
@Component({
  selector: 'app-gateway-wired',
  templateUrl: './gateway-wired.component.html',
  styleUrl: '../../device/set-up/set-up.scss',
  imports: [
    ShareModule,
    GatewayDialogComponent,
    GatewayReplaceDialogComponent,
    UplinkPictureComponent,
  ],
})
export class GatewayWiredComponent extends OnboardingPage {
  protected readonly buttonDisable = signal(false);
  private flow?: WiredFlow;

  /** The page below would link to the hotspot again, and come here. */
  override onBack(): void {
    this.navigator.navigateBack('/manage/gateway-config');
  }

  protected override onShow(): void {
    this.buttonDisable.set(false);
    // Only prepared here. Nothing is sent before `afterSelectEthernet` starts it.
    this.flow = new WiredFlow(this.beginRun(WIRED_PAGE), () => this.onTimeout());
  }

  protected afterSelectEthernet(): void {
    // Disabled before the start, so that a second tap can't start the same flow twice.
    this.buttonDisable.set(true);
    this.flow?.start();
  }

  private onTimeout(): void {
    this.buttonDisable.set(false);
    // `backToConfig` is called right here and returns the handler; the tap on the button runs that
    // later.
    const back = { text: 'get_it', handler: this.backToConfig() };
    this.toast.showAlertDialog(
      'errors.connect_timeout',
      'errors.check_isp',
      back,
      undefined,
      false,
    );
  }
}
