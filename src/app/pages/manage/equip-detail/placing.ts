import { Injectable, inject } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { GatewayRooms } from '../../../service/cmd/gateway-rooms';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { isInfraredRemote } from '../../../service/device/type-lists';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { movedHub } from '../../../service/home/infrared';
import { Visit } from '../../../utils/visit';
import { Descriptions } from './descriptions';
import { Naming } from './naming';
import { ShownDevice } from './shown-device';

/** Moves the device to another room. */
@Injectable()
export class Placing {
  private readonly api = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly descriptions = inject(Descriptions);
  private readonly naming = inject(Naming);
  private readonly rooms = inject(GatewayRooms);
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
    if (!id) return this.toast.showErrorToast(2009);
    // The names that move are the saved ones.
    this.naming.forget();
    if (type === 'IRControl' && this.uiData.hasIRControlDevice(target)) {
      this.toast.showErrorToast('already_has_ir_device');
    } else if (this.naming.checkDeviceName(target)) {
      this.toast.showErrorToast('device_name_duplicate');
    } else if (this.shown.isNormalMode()) {
      const channels = this.naming.channels();
      this.descriptions.move(target, {
        name,
        icon: channels.length ? JSON.stringify(channels) : icon,
      });
    } else {
      void this.moveOnGateway(target);
    }
  }

  private async moveOnGateway(target: string): Promise<void> {
    const device = this.shown.device();
    const { id, type } = device;
    const source = this.shown.roomId();
    const end = this.shown.startWait();
    const remotes = type === 'IRControl' && movedHub(device, target);
    const failure =
      (remotes && (await this.saveRemotes(id, remotes))) ||
      (await this.rooms.move(id, target, source));
    end(() => failure && this.toast.showErrorToast(failure));
  }

  /** The failure, if there was one. */
  private saveRemotes(id: string, remotes: string): Promise<TextCode | undefined> {
    const send = () => this.api.configDeviceIcon(id, 'IRControl', remotes);
    const effect = this.commands.until(() => this.uiData.getDeviceById(id)?.icon === remotes);
    return new Promise((tell) =>
      this.commands.wait(new Visit(), { send, effect }, ({ failure, road }) =>
        tell(failure && (road ?? 2009)),
      ),
    );
  }
}
