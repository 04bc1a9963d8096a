/*
 * Lists the curtains of the constructed rooms and opens the detail page of the one tapped; going
 * back runs through leaveTryOut instead of the plain way back.
 */
import { Component, computed } from '@angular/core';
import { isCurtainKind } from '../../../service/engmode/template-devices';
import type { TemplateDevice } from '../../../service/model/template';
import { ShareModule } from '../../share/share.module';
import { InstallPage } from '../installing/install-page';
import { leaveTryOut } from '../installing/leave-try-out';
import { RoomTilesComponent, keepDevices } from '../installing/room-tiles.component';

/** The curtains of the installed template: each is set up on its own page. */
@Component({
  selector: 'app-curtain-setting',
  templateUrl: './curtain-list.html',
  imports: [ShareModule, RoomTilesComponent],
})
export class CurtainSettingComponent extends InstallPage {
  protected readonly floors = computed(() =>
    keepDevices(this.engmode.getConstructedRooms(), isCurtainKind),
  );

  override onBack(): void {
    leaveTryOut(this.engmode, this.navigator);
  }

  /**
   * The detail page gets the deviceId under the name id; the template's own id of the device isn't
   * passed.
   */
  protected onViewDetail({ deviceId: id }: TemplateDevice): void {
    this.navigator.navigateForward('/manage/equip/detail', { id, cantDel: true });
  }
}
