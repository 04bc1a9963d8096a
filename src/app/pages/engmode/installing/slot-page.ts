import { stepPage } from '../../../service/engmode/steps';
import { Directive, computed, inject, input } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import type { PageParams } from '../../../service/navigator/navigator.service';
import { placedIn } from './joined';
import { InstallPage } from './install-page';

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

  /** Where it belongs: "1F·Living room", and what it switches there. */
  protected readonly place = computed(() => {
    const isIt = ({ id }: { id: string }) => id === this.deviceTplId();
    const room = this.engmode.toInstallRooms.find(({ devices }) => devices?.some(isIt));
    const names = room?.devices?.find(isIt)?.iconDevice.map(({ name }) => name) ?? [];
    return { room: room && placedIn(room), name: names.join(' ') };
  });

  protected bind(serialNo: string) {
    return this.engmode.bindUnConfirmDevice({
      setupId: this.engmode.currSetupId,
      progressGateway: this.currGatewayId(),
      deviceId: this.deviceTplId(),
      serialNo,
    });
  }

  /** @param next what this page is to do after it; else it leads back */
  protected onBound(next?: PageParams): void {
    // Leaving takes the page's notices away.
    this.visit.unsubscribe();
    this.toast.showSuccessMessageToast('bind', undefined, true);
    if (next) this.navigator.navigateForward('/engmode/bind-confirm-deivce', next);
    else this.navigator.navigateBack(stepPage('batch-add-device'));
  }
}
