import { Injectable, inject } from '@angular/core';
import type { TextCode } from '../custom-toast.service';
import { EngmodeService } from '../engmode.service';
import { UIDataService } from '../helper/ui-data.service';
import type { RoomRecord } from '../model/home';
import { GatewayCalls } from '../writes/gateway-calls';
import type { Records, Sent } from '../writes/records';
import { Writes } from '../writes/writes';
import { Visit } from '../../utils/visit';
import { CmdApiService } from './cmd-api.service';

const NO_GATEWAY = 2014;

type GatewayRoom = Pick<RoomRecord, 'id' | 'name' | 'devlists'>;

/** The rooms that the gateway keeps, for an installer, to be written with `Writes`. */
@Injectable({ providedIn: 'root' })
export class GatewayRooms implements Records<GatewayRoom> {
  private readonly api = inject(CmdApiService);
  private readonly calls = inject(GatewayCalls);
  private readonly engmode = inject(EngmodeService);
  private readonly uiData = inject(UIDataService);
  private readonly writes = inject(Writes);

  readonly kind = 'room';
  readonly hasUniqueNames = true;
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

  /**
   * Into the new room before out of the old one: half of it leaves no device without a room. Goes on when the
   * page is left, and gives what the user should hear when it fails.
   */
  async move(id: string, target: string, source?: string): Promise<TextCode | undefined> {
    const failure = await this.change(target, (ids) => (ids.includes(id) ? ids : [...ids, id]));
    return failure || !source ? failure : this.takeOut(id, source);
  }

  takeOut(id: string, roomId: string): Promise<TextCode | undefined> {
    return this.change(roomId, (ids) => ids.filter((other) => other !== id));
  }

  private async change(
    roomId: string,
    change: (ids: string[]) => string[],
  ): Promise<TextCode | undefined> {
    let fault: TextCode | undefined;
    await this.writes.change(
      new Visit(),
      this,
      this.numberOf(roomId),
      (room) => ({ ...room, devlists: change(room.devlists) }),
      {
        notice: false,
        errors: (failure) => (failure === 'unread' ? NO_GATEWAY : undefined),
        say: (code) => (fault = code),
      },
    );
    return fault;
  }

  /** A template counts its rooms by itself. */
  private numberOf(roomId: string): string {
    if (this.uiData.keeper() === 'gateway') return roomId;
    const name = this.uiData.getRoomById(roomId)?.name;
    return this.list().find((room) => room.name === name)?.id ?? '';
  }
}
