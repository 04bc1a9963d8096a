import { stepPage } from '../../../service/engmode/steps';
import { Directive, inject, input } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { InstallPage } from './install-page';

/** How long "Bind Success" stands before its page is left. */
const READING_MS = 3000;

/** A page that finds the real device for one device of the template. */
@Directive()
export abstract class SlotPage extends InstallPage {
  protected readonly api = inject(CmdApiService);

  /** Of the template's device. */
  readonly type = input('');
  readonly deviceTplId = input('');
  /** Serial numbers: of the gateway that takes all commands, and of the one that the device joins. */
  readonly masterGatewayId = input('');
  readonly currGatewayId = input('');

  protected bind(serialNo: string) {
    return this.engmode.bindUnConfirmDevice({
      setupId: this.engmode.currSetupId,
      progressGateway: this.currGatewayId(),
      deviceId: this.deviceTplId(),
      serialNo,
    });
  }

  protected onBound(): void {
    this.toast.showSuccessMessageToast('bind');
    this.visit.after(READING_MS, () => this.navigator.navigateBack(stepPage('batch-add-device')));
  }
}
