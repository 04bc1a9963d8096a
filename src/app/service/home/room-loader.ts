import { Injectable, inject } from '@angular/core';
import { parseJson } from '../../utils/parse-json';
import { isRecord, list } from '../../utils/shape';
import { HttpApiService } from '../api/http-api.service';
import { MessageService } from '../helper/message.service';
import { LogService } from '../log.service';
import { type CloudRoom, cloudRoom } from '../model/home';
import { StorageService } from '../storage.service';
import { HOME_MODEL } from './home-model.token';
import { HomeStore } from './home-store';
import { RoomBackgrounds } from './room-backgrounds';

type Callback = () => void;

/** Fetches the rooms, and with them what the user calls the devices. */
@Injectable({ providedIn: 'root' })
export class RoomLoader {
  private readonly api = inject(HttpApiService);
  private readonly storage = inject(StorageService);
  private readonly home = inject(HomeStore);
  private readonly model = inject(HOME_MODEL);
  private readonly backgrounds = inject(RoomBackgrounds);
  private readonly messages = inject(MessageService);
  private readonly log = inject(LogService);

  /** Calls neither callback when the app has gone on to another home in the meantime. */
  updateRoomsFromCloud(homeId: string, onDone?: Callback, onFail?: Callback): void {
    const take = (rooms: CloudRoom[] | undefined, isOld = false) => {
      if (homeId !== this.home.getHomeId()) return;
      if (rooms)
        this.storage.setLocalStorageItem(
          `${homeId}_rooms`,
          JSON.stringify({ code: 200, body: rooms }),
        );
      this.take(rooms, onDone, onFail, isOld ? undefined : homeId);
    };
    this.api
      .getRooms(homeId)
      .subscribe((reply) =>
        take(reply?.code === 200 ? reply.body : undefined, reply?.message === 'offline'),
      );
  }

  /** Answers from what the phone has kept, and then asks the cloud in any case. */
  getRoomsFromCache(homeId: string, onDone?: Callback, onFail?: Callback): void {
    const kept = parseJson(this.storage.getLocalStorageItem(`${homeId}_rooms`));
    const rooms = isRecord(kept) && Array.isArray(kept['body']) ? kept['body'] : undefined;
    this.take(rooms && list(cloudRoom)(rooms), onDone, onFail);
    this.updateRoomsFromCloud(homeId);
  }

  /** @param toldOf the home whose rooms these are, when the cloud has told them just now */
  private take(
    rooms: CloudRoom[] | undefined,
    onDone?: Callback,
    onFail?: Callback,
    toldOf?: string,
  ): void {
    if (!rooms) {
      this.log.log('RoomLoader updateRoomsFromCloud failed');
      onFail?.();
      return;
    }
    this.model.descriptions = {
      names: Object.assign({}, ...rooms.map(({ deviceNames }) => deviceNames)),
      icons: Object.assign({}, ...rooms.map(({ icons }) => icons)),
    };
    this.model.rooms = rooms
      .map(({ roomId, roomName, deviceIds }) => ({
        id: roomId,
        name: roomName,
        devlists: deviceIds,
        image: this.backgrounds.getRoomBgImage(roomId),
      }))
      .sort((one, other) => floor(one.name) - floor(other.name));
    if (toldOf) this.model.confirm('rooms', toldOf);
    this.backgrounds.syncRoomBg();
    onDone?.();
    this.messages.sendMessage({ source: 'app', action: 'update_room' });
  }
}

/** Rooms without a floor come last. */
const floor = (roomName: string): number => {
  const index = parseInt(roomName, 10);
  return Number.isNaN(index) ? Number.MAX_SAFE_INTEGER : index;
};
