import { Injectable, inject } from '@angular/core';
import { UIDataService } from '../helper/ui-data.service';
import { getIRDevices } from '../home/infrared';
import { CmdApiService } from './cmd-api.service';

/** The rooms that the gateway keeps, for an installer. Each call answers whether its command has left. */
@Injectable({ providedIn: 'root' })
export class GatewayRooms {
  private readonly api = inject(CmdApiService);
  private readonly uiData = inject(UIDataService);

  addDeviceToRoom(id: string, roomId: string): boolean {
    return this.editRoom(roomId, (ids) => [...new Set([...ids, id])]);
  }

  delDeviceFromRoom(id: string, roomId: string): boolean {
    return this.editRoom(roomId, (ids) => ids.filter((other) => other !== id));
  }

  /** The gateway knows nothing of infrared remotes. */
  private editRoom(roomId: string, change: (ids: readonly string[]) => string[]): boolean {
    const room = this.uiData.getRoomById(roomId);
    if (!room) return false;
    const remotes = this.uiData
      .getDevices()
      .flatMap((device) => (device.irDeviceId ? device : getIRDevices(device)));
    const ids = change(room.devlists).filter((id) => !remotes.some((remote) => remote.id === id));
    return this.api.editRoom(Number.parseInt(roomId, 10), room.name, ids);
  }
}
