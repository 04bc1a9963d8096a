/*
 * Lists the devices named in the address that the home still has, and deletes them one by one. A
 * tap passes through onDelete, which checks rights and loads what is known of the device's uses,
 * then askToDelete, and on confirmation `delete`, which asks the cloud and hands over to onGone.
 * The user may leave during a wait, so the visit is checked again after it. When no child is left,
 * the page goes back.
 */
import { Component, computed, inject, input } from '@angular/core';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { CloudRemoval } from '../../../service/home/cloud-removal';
import { HomeKnowledge, USERS } from '../../../service/home/home-knowledge';
import { Ownership } from '../../../service/home/ownership';
import type { DeviceRecord } from '../../../service/model/device';
import { References } from '../../../service/references';
import { TextService } from '../../../service/text.service';
import { parseJson } from '../../../utils/parse-json';
import { list, record, text } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { delHeaderText } from '../../share/delete-question';
import { usedInText } from '../equip-detail/removal-texts';

/** The Bluetooth devices that must go before the home's last smart socket can. */
@Component({
  selector: 'app-equip-children',
  templateUrl: './equip-children.component.html',
  imports: [ShareModule],
})
export class EquipChildrenComponent extends VisitedPage {
  private readonly cloud = inject(HttpApiService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly ownership = inject(Ownership);
  private readonly references = inject(References);
  private readonly removal = inject(CloudRemoval);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  readonly sub_devices = input('');

  /** Those of the address that the home still has, as it calls them. */
  readonly children = computed(() => {
    // The address carries a JSON list of objects, of which only the ids are used; the records
    // themselves come from the home.
    const ids = list(record({ id: text }))(parseJson(this.sub_devices())).map(({ id }) => id);
    const all = this.home.getSPSChilds({ id: '', type: 'BlemeshGateway' });
    return all.filter(({ id }) => ids.includes(id));
  });

  async onDelete(child: DeviceRecord): Promise<void> {
    if (!this.ownership.isOwner()) return;
    if (!this.discover.canHomeEdit()) return;
    // Taken before the wait, so that the check below concerns the visit in which the user tapped.
    const { visit } = this;
    const isKnown = await this.knowledge.look(visit, ...USERS);
    if (!visit.closed) this.askToDelete(child, isKnown);
  }

  private askToDelete({ id, name = '' }: DeviceRecord, isKnown: boolean): void {
    const scenes = this.uiData.getDeviceScenes(id);
    // An empty list of scenes means "unused" only if the look-up succeeded; otherwise the dialog
    // says that the uses are unknown.
    const unused = isKnown ? 'room_detail.del_info' : 'manage.uses_unknown';
    this.toast.showAlertDialog(
      delHeaderText(name, this.texts),
      scenes.length ? usedInText(scenes, this.texts) : unused,
      { text: 'confirm', role: 'destructive', handler: () => void this.delete(id) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private async delete(id: string): Promise<void> {
    const { visit } = this;
    // The dialog may be answered after the page has been left; then nothing is deleted.
    if (visit.closed) return;
    // Fixed before the request, so that onGone can notice a change of home in the meantime.
    const homeId = this.home.getHomeId() ?? '';
    const roomId = this.uiData.getDeviceRoomId(id) ?? '';
    const waiting = this.toast.waitDuring(visit);
    let fault: TextCode | undefined;
    const request = this.cloud.deleteDeviceInSps(homeId, id, roomId);
    // The fault is only noted here and shown after the waiting sign has been taken away.
    const isGone = await this.removal.remove(id, request, (code) => (fault = code));
    // Stands before the check of the visit: the home must forget the device even if the user has
    // left the page.
    if (isGone) this.onGone(homeId, id);
    if (visit.closed) return;
    waiting.unsubscribe();
    if (fault) this.toast.showErrorToast(fault);
    if (!isGone) return;
    this.toast.showSuccessMessageToast('delete_device');
    if (!this.children().length) this.onBack();
  }

  private onGone(homeId: string, id: string): void {
    // If another home is open by now, its references and rooms are left alone.
    if (homeId !== this.home.getHomeId()) return;
    this.references.deviceGone({ id });
    this.home.updateRoomsFromCloud(homeId);
  }
}
