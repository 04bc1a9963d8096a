/*
 * Lists floor by floor the curtain switches among the devices that the installing page works on,
 * and passes a chosen one on to the device detail page with the engmode flag set.
 */
import { stepPage } from '../../../service/engmode/steps';
import { Component, computed } from '@angular/core';
import type { TemplateDevice } from '../../../service/model/template';
import { ShareModule } from '../../share/share.module';
import { InstallPage } from '../installing/install-page';
import { RoomTilesComponent, keepDevices } from '../installing/room-tiles.component';

const CURTAIN_SWITCHES = ['Curtain_1gang', 'Curtain_2gang'];

/** The curtain switches of the template, without the motors. */
@Component({
  selector: 'app-upload-progress',
  templateUrl: '../curtain-setting/curtain-list.html',
  imports: [ShareModule, RoomTilesComponent],
})
export class UploadProgressComponent extends InstallPage {
  protected readonly floors = computed(() => {
    const floors = this.engmode.getConstructedRooms();
    // Without devices to install, the floors pass unfiltered.
    if (!this.engmode.toInstallDevices.length) return floors;
    // Whole type strings must match, so 'Curtain_1gang' stays while a longer or shorter type is
    // dropped.
    return keepDevices(floors, ({ type }) => CURTAIN_SWITCHES.includes(type));
  });

  override onBack(): void {
    this.navigator.navigateBack(stepPage('complete'));
  }

  protected onViewDetail({ deviceId: id, name }: TemplateDevice): void {
    this.navigator.navigateForward('/manage/equip/detail', { engmode: true, id, name });
  }
}
