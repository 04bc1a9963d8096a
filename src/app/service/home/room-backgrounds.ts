import { Injectable, inject } from '@angular/core';
import { parseJson } from '../../utils/parse-json';
import { DEFAULT_ROOM_IMAGE, type RoomImage } from '../model/home';
import { StorageService } from '../storage.service';
import { HOME_MODEL } from './home-model.token';
import { HomeStore } from './home-store';

type Pictures = Record<string, RoomImage>;

const PICTURES = 'roomBgList';
const FILES = 'roomBgCacheList';

/** The pictures behind the rooms. They belong to the phone and outlive a sign-out; photos are offered to their user only. */
@Injectable({ providedIn: 'root' })
export class RoomBackgrounds {
  private readonly storage = inject(StorageService);
  private readonly home = inject(HomeStore);
  private readonly model = inject(HOME_MODEL);

  getRoomBgImage(roomId: string): RoomImage {
    return this.pictures()[roomId] ?? DEFAULT_ROOM_IMAGE;
  }

  setRoomBgImage(roomId: string, image: RoomImage): void {
    this.write({ ...this.pictures(), [roomId]: image });
    this.model.rooms = this.model.rooms.map((room) =>
      room.id === roomId ? { ...room, image } : room,
    );
  }

  deleteRoomBg(roomId: string): void {
    this.keep((id) => id !== roomId);
  }

  /** Forgets the pictures of rooms that are gone. */
  syncRoomBg(): void {
    const rooms = new Set(this.model.rooms.map(({ id }) => id));
    this.keep((id) => rooms.has(id));
  }

  /** The files of the pictures that the user has taken. */
  getRoomBgCache(): string[] {
    const files = parseJson(this.storage.getLocalStorageItem(this.storage.ownKey(FILES)));
    return Array.isArray(files) ? files : [];
  }

  setRoomBgCache(fileName: string): void {
    this.writeFiles([...this.getRoomBgCache(), fileName]);
  }

  delRoomBgCache(fileName: string): void {
    const files = this.getRoomBgCache();
    const place = files.indexOf(fileName);
    if (place >= 0) this.writeFiles(files.toSpliced(place, 1));
  }

  private keep(wanted: (roomId: string) => boolean): void {
    const pictures = Object.entries(this.pictures());
    const left = pictures.filter(([roomId]) => wanted(roomId));
    if (left.length < pictures.length) this.write(Object.fromEntries(left));
  }

  private all(): Record<string, Pictures> {
    return (parseJson(this.storage.getLocalStorageItem(PICTURES)) || {}) as Record<
      string,
      Pictures
    >;
  }

  private pictures(): Pictures {
    return this.all()[this.home.getHomeId() ?? ''] ?? {};
  }

  private write(pictures: Pictures): void {
    const homeId = this.home.getHomeId();
    if (!homeId) return;
    this.storage.setLocalStorageItem(
      PICTURES,
      JSON.stringify({ ...this.all(), [homeId]: pictures }),
    );
  }

  private writeFiles(files: string[]): void {
    this.storage.setLocalStorageItem(this.storage.ownKey(FILES), JSON.stringify(files));
  }
}
