import { Injectable, inject } from '@angular/core';
import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import { HttpApiService } from '../api/http-api.service';
import { MessageService } from '../helper/message.service';
import { LogService } from '../log.service';
import { type CloudRoom, cloudRooms } from '../model/home';
import { hasNoRight, isFresh } from '../model/result';
import { StorageService } from '../storage.service';
import { copyKey } from '../storage/home-copies';
import { Asking } from './asking';
import { HOME_MODEL } from './home-model.token';
import { HomeList } from './home-list';
import { HomeStore } from './home-store';
import { RoomBackgrounds } from './room-backgrounds';

type Callback = () => void;

/** Fetches the rooms, and with them what the user calls the devices. */
@Injectable({ providedIn: 'root' })
export class RoomLoader {
  private readonly api = inject(HttpApiService);
  private readonly storage = inject(StorageService);
  private readonly home = inject(HomeStore);
  private readonly homes = inject(HomeList);
  private readonly model = inject(HOME_MODEL);
  private readonly backgrounds = inject(RoomBackgrounds);
  private readonly messages = inject(MessageService);
  private readonly log = inject(LogService);
  private readonly asking = new Asking(() => this.catchUp());

  /**
   * Calls neither callback when the app has gone on to another home in the meantime. A kept reply counts only
   * while there are no rooms; without a fresh one, the cloud is asked again.
   */
  updateRoomsFromCloud(homeId: string, onDone?: Callback, onFail?: Callback): void {
    this.ask(homeId, onDone, onFail);
  }

  /** Whether the home has its rooms as they are now. Also answers when the app has gone on to another home. */
  read(homeId: string): Promise<boolean> {
    return new Promise((resolve) => {
      const fail = () => resolve(false);
      this.ask(homeId, () => resolve(true), fail, fail, fail);
    });
  }

  private ask(
    homeId: string,
    onDone?: Callback,
    onFail?: Callback,
    onLeft?: Callback,
    onKept = onDone,
  ): void {
    const question = this.asking.begin();
    this.api.getRooms(homeId).subscribe((reply) => {
      if (homeId !== this.home.getHomeId()) return onLeft?.();
      if (this.asking.isOvertaken(question)) return onDone?.();
      this.model.enter(homeId);
      const rooms = reply?.code === 200 ? reply.body : undefined;
      if (rooms && isFresh(reply)) {
        this.asking.succeed(question);
        const copy = JSON.stringify({ code: 200, body: rooms });
        this.storage.renewLocalStorageItem(copyKey(homeId, 'rooms'), copy);
        return this.take(rooms, onDone, homeId);
      }
      this.log.log('RoomLoader updateRoomsFromCloud failed', reply?.code, reply?.message);
      if (hasNoRight(reply)) this.homes.askWhetherLeft();
      else this.asking.fail(question);
      if (rooms && !this.model.rooms.length) this.take(rooms, onKept);
      else onFail?.();
    });
  }

  /** Asks again if the last question has found no answer. */
  catchUp(): void {
    const homeId = this.home.getHomeId();
    if (homeId && this.asking.hasFailed) this.updateRoomsFromCloud(homeId);
  }

  /** Answers from what the phone has kept, and then asks the cloud in any case. */
  getRoomsFromCache(homeId: string, onDone?: Callback, onFail?: Callback): void {
    this.model.enter(homeId);
    if (this.model.rooms.length) onDone?.();
    else this.takeCopy(homeId, onDone, onFail);
    this.updateRoomsFromCloud(homeId);
  }

  private takeCopy(homeId: string, onDone?: Callback, onFail?: Callback): void {
    const kept = parseJson(this.storage.getLocalStorageItem(copyKey(homeId, 'rooms')));
    const rooms = isRecord(kept) && cloudRooms(this.log)(kept['body']);
    if (rooms) this.take(rooms, onDone);
    else onFail?.();
  }

  /** @param toldOf the home whose rooms these are, when the cloud has told them just now */
  private take(rooms: CloudRoom[], onDone?: Callback, toldOf?: string): void {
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
    if (toldOf) {
      this.model.toldRooms.note(toldOf);
      this.backgrounds.syncRoomBg();
    }
    onDone?.();
    this.messages.sendMessage({ source: 'app', action: 'update_room' });
  }
}

/** Rooms without a floor come last. */
const floor = (roomName: string): number => {
  const index = parseInt(roomName, 10);
  return Number.isNaN(index) ? Number.MAX_SAFE_INTEGER : index;
};
