import { Injectable, inject } from '@angular/core';
import { map } from 'rxjs';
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

/** The rooms of the home, to be written with `Writes`. */
@Injectable({ providedIn: 'root' })
export class CloudRooms implements Records<NamedRoom> {
  private readonly api = inject(HttpApiService);
  private readonly loader = inject(RoomLoader);
  private readonly model = inject(HOME_MODEL);
  private readonly store = inject(HomeStore);

  readonly kind = 'room';
  readonly list = () => this.model.rooms.map(({ id, name }) => ({ id, name }));
  readonly renew = () => this.loader.read(this.homeId);

  /** A yes without a body has made nothing. */
  readonly add = ({ name }: NamedRoom): Sent =>
    this.api
      .addRoom(name, this.homeId)
      .pipe(map((reply) => (reply?.code === 200 && !reply.body ? null : reply)));

  readonly edit = ({ id, name }: NamedRoom): Sent => this.api.modifyRoom(this.homeId, id, name);
  readonly delete = (id: string): Sent => this.api.deleteRoom(id, this.homeId);

  private get homeId(): string {
    return this.store.getHomeId() ?? '';
  }
}
