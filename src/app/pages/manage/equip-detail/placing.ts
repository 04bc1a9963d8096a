/*
 * Checks whether the shown device may change rooms and passes an accepted move on to Descriptions.
 * canMove judges the device alone, while onCheckRoom judges the chosen room, where an IRControl
 * finds no place beside another and a name already in use is refused. Choosing the present room
 * ends without a word.
 */
import { Injectable, inject } from '@angular/core';
import { CustomToastService } from '../../../service/custom-toast.service';
import { isInfraredRemote } from '../../../service/device/type-lists';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { Descriptions } from './descriptions';
import { Naming } from './naming';
import { ShownDevice } from './shown-device';

/** Moves the device to another room. */
@Injectable()
export class Placing {
  private readonly descriptions = inject(Descriptions);
  private readonly naming = inject(Naming);
  private readonly shown = inject(ShownDevice);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  /** The user has heard why not. */
  canMove(): boolean {
    if (!this.shown.canHomeEdit()) return false;
    const isRemote = isInfraredRemote(this.shown.device().type);
    if (isRemote) this.toast.showErrorToast('ir_can_not_change_room');
    return !isRemote;
  }

  onCheckRoom(target: string): void {
    const { id, type, name, icon } = this.shown.device();
    if (!this.shown.canHomeEdit() || target === this.shown.roomId()) return;
    // The id is empty when ShownDevice has no record left to show.
    if (!id) return this.toast.showErrorToast(2009);
    // The names that move are the saved ones.
    this.naming.forget();
    if (type === 'IRControl' && this.uiData.hasIRControlDevice(target)) {
      this.toast.showErrorToast('already_has_ir_device');
    } else if (this.naming.checkDeviceName(target)) {
      this.toast.showErrorToast('device_name_duplicate');
    } else {
      // Channels travel as JSON in the icon field; without any, the device keeps the icon it had.
      const channels = this.naming.channels();
      this.descriptions.move(target, {
        name,
        icon: channels.length ? JSON.stringify(channels) : icon,
      });
    }
  }
}
