import { Injectable, inject } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { GatewayRooms } from '../../../service/cmd/gateway-rooms';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import type { Description } from '../../../service/home/device-places';
import { movedHub } from '../../../service/home/infrared';
import type { DeviceRecord } from '../../../service/model/device';
import { Visit } from '../../../utils/visit';
import type { Outcomes } from './descriptions';
import { ShownDevice } from './shown-device';

/** What an installer's gateway keeps of the page's device: its name, its icon and its room. */
@Injectable()
export class GatewayDescriptions {
  private readonly api = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly rooms = inject(GatewayRooms);
  private readonly shown = inject(ShownDevice);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  save(change: (now: DeviceRecord) => Description, { tell, done }: Outcomes): void {
    const device = this.shown.device();
    const { id, type, realType = type } = device;
    const { name = '', icon } = change(device);
    const hasArrived = (now?: DeviceRecord) => (icon ? now?.icon === icon : now?.name === name);
    const command = {
      send: () =>
        icon ? this.api.configDeviceIcon(id, realType, icon) : this.api.renameDevice(id, name),
      effect: this.commands.until(() => hasArrived(this.uiData.getDeviceById(id))),
    };
    if (!tell) return this.commands.confirm(this.shown.visit, { ...command, done });
    this.commands.wait(new Visit(), command, ({ failure, road }) =>
      tell(failure && (road ?? 2009)),
    );
  }

  async move(target: string): Promise<void> {
    const device = this.shown.device();
    const { id, type } = device;
    const source = this.shown.roomId();
    const end = this.shown.startWait();
    const remotes = type === 'IRControl' && movedHub(device, target, this.uiData.getDevices());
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
