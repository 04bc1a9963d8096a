/*
 * Shows an infrared hub with its remotes and leads to the page for adding another. The remotes are
 * picked out of the home's device list by the id of the hub, so the cards follow that list. Adding
 * passes a row of checks, for normal mode, the right to edit and a room, and the first that fails
 * ends it.
 */
import { Component, computed, inject } from '@angular/core';
import { RoomPictureComponent } from '../../../components/room-picture/room-picture.component';
import { setStatusBarText } from '../../../platform/status-bar';
import { CustomToastService } from '../../../service/custom-toast.service';
import { isInfraredRemote } from '../../../service/device/type-lists';
import { DEVICES } from '../../../service/home/home-knowledge';
import type { Card } from '../../home/card-list';
import { EquipCardComponent } from '../../home/equip-card/equip-card.component';
import { ShareModule } from '../../share/share.module';
import { DevicePanel } from '../panel-frame/device-panel';

/** An infrared hub, with the remotes that it holds. */
@Component({
  selector: 'app-ir-controller',
  templateUrl: './ir-controller.component.html',
  styleUrl: './ir-controller.component.scss',
  imports: [ShareModule, EquipCardComponent, RoomPictureComponent],
})
export class IrControllerComponent extends DevicePanel {
  private readonly toast = inject(CustomToastService);

  protected readonly room = computed(() => this.uiData.getRoomById(this.roomId() ?? ''));
  /**
   * Read as a flag: a number other than 0 counts as low, while 0 or a missing value does not.
   */
  protected readonly lowBattery = computed(() => !!Number(this.device().payload?.batteryLevel));
  /**
   * Each remote gets a signal of its own as its card, with `openStatus` set to 2 whatever the
   * device holds.
   */
  protected readonly equipments = computed(() =>
    this.uiData
      .getDevices()
      .filter(({ type, irDeviceId }) => isInfraredRemote(type) && irDeviceId === this.deviceId())
      .map((remote) => computed<Card>(() => ({ ...remote, openStatus: 2 }))),
  );

  /** Remotes come with the rooms: without these, a hub only seems to have none. */
  protected readonly isKnown = computed(() => this.uiData.isKnown(...DEVICES));

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    if (this.navigator.hasPane()) return;
    setStatusBarText('light');
    // Runs when the visit ends, so the light text does not stay behind on the next page.
    this.visit.add(() => setStatusBarText('dark'));
  }

  async onAddDevice(): Promise<void> {
    if (!this.uiData.isNormalMode())
      return this.toast.showModuleErrorToast('engmode', 'not_supply');
    if (!this.discover.canDeviceEdit(this.device())) return;
    // Another phone may have just put it into one.
    if (!this.roomId() && !(await this.knowledge.ensure(this.visit, 'rooms'))) return;
    // Read again, since waiting for the rooms may have brought one. A hub that still has none ends
    // in the toast.
    const roomId = this.roomId();
    if (roomId) this.navigator.open('/device/infrared/type', { roomId });
    else this.toast.showErrorToast('bind_device_to_room_first');
  }
}
