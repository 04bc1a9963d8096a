import { Injectable, inject } from '@angular/core';
import { EngmodeService } from '../engmode.service';
import { UIDataService } from '../helper/ui-data.service';
import { getIRDevices } from '../home/infrared';
import type { RoomRecord } from '../model/home';
import { GatewayCalls } from '../writes/gateway-calls';
import type { Records, Sent } from '../writes/records';
import { CmdApiService } from './cmd-api.service';

type GatewayRoom = Pick<RoomRecord, 'id' | 'name' | 'devlists'>;

/** The rooms that the gateway keeps, for an installer, to be written with `Writes`. */
@Injectable({ providedIn: 'root' })
export class GatewayRooms implements Records<GatewayRoom> {
  private readonly api = inject(CmdApiService);
  private readonly calls = inject(GatewayCalls);
  private readonly engmode = inject(EngmodeService);
  private readonly uiData = inject(UIDataService);

  readonly kind = 'room';
  readonly list = () =>
    this.engmode
      .getRoomsWithoutDevicefilter()
      .map(({ id, name, devlists }) => ({ id, name, devlists }));
  readonly renew = () => this.calls.renew('room');
  readonly add = ({ name, devlists }: GatewayRoom): Sent =>
    this.calls.write(() => this.api.addRoom(name, devlists), 'room/add/rsp');
  readonly edit = ({ id, name, devlists }: GatewayRoom): Sent =>
    this.calls.write(() => this.api.editRoom(Number(id), name, devlists), 'room/edit/rsp');
  readonly delete = (id: string): Sent =>
    this.calls.write(() => this.api.deleteRoom(Number(id)), 'room/del/rsp');

  /** Whether the command has left. */
  addDeviceToRoom(id: string, roomId: string): boolean {
    return this.editRoom(roomId, (ids) => [...new Set([...ids, id])]);
  }

  delDeviceFromRoom(id: string, roomId: string): boolean {
    return this.editRoom(roomId, (ids) => ids.filter((other) => other !== id));
  }

  /** The gateway knows nothing of infrared remotes. */
  private editRoom(roomId: string, change: (ids: readonly string[]) => string[]): boolean {
    // The list is written whole, and a trial shows only the devices that it has heard of.
    const room = this.engmode.getIsTrial()
      ? this.uiData.getRoomsWithoutDevicefilter().find(({ id }) => id === roomId)
      : this.uiData.getRoomById(roomId);
    if (!room) return false;
    const remotes = this.uiData
      .getDevices()
      .flatMap((device) => (device.irDeviceId ? device : getIRDevices(device)));
    const ids = change(room.devlists).filter((id) => !remotes.some((remote) => remote.id === id));
    return this.api.editRoom(Number.parseInt(roomId, 10), room.name, ids);
  }
}
