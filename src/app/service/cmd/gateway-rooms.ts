import { Injectable, inject } from '@angular/core';
import { EngmodeService } from '../engmode.service';
import { UIDataService } from '../helper/ui-data.service';
import { getIRDevices } from '../home/infrared';
import { CmdApiService } from './cmd-api.service';

/** The rooms that the gateway keeps, for an installer. Each call answers whether its command has left. */
@Injectable({ providedIn: 'root' })
export class GatewayRooms {
  private readonly api = inject(CmdApiService);
  private readonly engmode = inject(EngmodeService);
  private readonly uiData = inject(UIDataService);

  addDeviceToRoom(id: string, roomId: string): boolean {
    return this.editRoom(roomId, (ids) => [...new Set([...ids, id])]);
  }

  delDeviceFromRoom(id: string, roomId: string): boolean {
    return this.editRoom(roomId, (ids) => ids.filter((other) => other !== id));
  }

  renameRoom(roomId: string, name: string): boolean {
    return this.editRoom(roomId, (ids) => [...ids], name);
  }

  /** The gateway knows nothing of infrared remotes. */
  private editRoom(
    roomId: string,
    change: (ids: readonly string[]) => string[],
    name?: string,
  ): boolean {
    // The list is written whole, and a trial shows only the devices that it has heard of.
    const room = this.engmode.getIsTrial()
      ? this.uiData.getRoomsWithoutDevicefilter().find(({ id }) => id === roomId)
      : this.uiData.getRoomById(roomId);
    if (!room) return false;
    const remotes = this.uiData
      .getDevices()
      .flatMap((device) => (device.irDeviceId ? device : getIRDevices(device)));
    const ids = change(room.devlists).filter((id) => !remotes.some((remote) => remote.id === id));
    return this.api.editRoom(Number.parseInt(roomId, 10), name ?? room.name, ids);
  }
}
