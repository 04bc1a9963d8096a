import { Injectable, inject } from '@angular/core';
import { defer, map, of, switchMap } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import type { Records, Sent } from '../writes/records';
import { HOME_MODEL } from './home-model.token';
import { HomeStore } from './home-store';
import { RoomLoader } from './room-loader';

/** A room as the cloud takes it: its name has the floor in front, "2-Kitchen". */
export interface NamedRoom {
  id: string;
  name: string;
}

/** In place of the cloud's answer, when a room wasn't deleted because devices are in it. */
export const HOLDS_DEVICES = -1;
const NOT_READ = 0;

/** The rooms of the home, to be written with `Writes`. */
@Injectable({ providedIn: 'root' })
export class CloudRooms implements Records<NamedRoom> {
  private readonly api = inject(HttpApiService);
  private readonly loader = inject(RoomLoader);
  private readonly model = inject(HOME_MODEL);
  private readonly store = inject(HomeStore);

  readonly kind = 'room';
  readonly list = () => this.model.rooms.map(({ id, name }) => ({ id, name }));
  readonly isTold = () => this.model.toldRooms.at(this.homeId) > 0;
  readonly renew = () => this.loader.read(this.homeId);

  /** A yes without a body has made nothing. */
  readonly add = ({ name }: NamedRoom): Sent =>
    this.api
      .addRoom(name, this.homeId)
      .pipe(map((reply) => (reply?.code === 200 && !reply.body ? null : reply)));

  readonly edit = ({ id, name }: NamedRoom): Sent => this.api.modifyRoom(this.homeId, id, name);

  /** With a room, the cloud forgets what its devices are called, and an infrared hub's remotes. */
  readonly delete = (id: string): Sent =>
    defer(this.renew).pipe(
      switchMap((isRead) => {
        if (isRead && !this.holdsDevices(id)) return this.api.deleteRoom(id, this.homeId);
        return of({ code: isRead ? HOLDS_DEVICES : NOT_READ, body: undefined });
      }),
    );

  /** Also some that this phone has never heard of. Sub-gateways stay with their hub. */
  private holdsDevices(id: string): boolean {
    const { rooms, subGateways = {} } = this.model;
    const room = rooms.find((each) => each.id === id);
    return !!room?.devlists.some((device) => !Object.hasOwn(subGateways, device));
  }

  private get homeId(): string {
    return this.store.getHomeId() ?? '';
  }
}
