/*
 * Keeps, in the phone's storage, which picture and which default look each room has, and the file
 * names of the user's photos. Pictures and looks lie as one JSON record per key, home id first and
 * room id below, and are read and written for the current home. The photo files lie apart, under a
 * key of the user's own. Setting a picture changes the stored record and the rooms in the model
 * alike.
 */
import { Injectable, computed, inject } from '@angular/core';
import { isEqual } from '../../utils/is-equal';
import { parseJson } from '../../utils/parse-json';
import { DEFAULT_ROOM_IMAGE, type RoomImage } from '../model/home';
import { StorageService } from '../storage.service';
import { HOME_MODEL } from './home-model.token';
import { HomeStore } from './home-store';
import { type RoomLooks, roomLooks } from './room-looks';

type Pictures = Record<string, RoomImage>;

const PICTURES = 'roomBgList';
const LOOKS = 'roomLooks';
const FILES = 'roomBgCacheList';

/** The pictures behind the rooms. They belong to the phone and outlive a sign-out; photos are offered to their user only. */
@Injectable({ providedIn: 'root' })
export class RoomBackgrounds {
  private readonly storage = inject(StorageService);
  private readonly home = inject(HomeStore);
  private readonly model = inject(HOME_MODEL);

  /** How each room's default picture looks. */
  readonly looks = computed<RoomLooks>(() =>
    roomLooks(
      this.model.rooms.map(({ id }) => id),
      this.ofHome<RoomLooks>(LOOKS),
    ),
  );

  getRoomBgImage(roomId: string): RoomImage {
    return this.pictures()[roomId] ?? DEFAULT_ROOM_IMAGE;
  }

  setRoomBgImage(roomId: string, image: RoomImage): void {
    this.write(PICTURES, { ...this.pictures(), [roomId]: image });
    this.model.rooms = this.model.rooms.map((room) =>
      room.id === roomId ? { ...room, image } : room,
    );
  }

  deleteRoomBg(roomId: string): void {
    this.keep((id) => id !== roomId);
  }

  /** Forgets the pictures of rooms that are gone, and keeps the looks of the others. */
  syncRoomBg(): void {
    const looks = this.looks();
    if (!isEqual(looks, this.ofHome(LOOKS))) this.write(LOOKS, looks);
    const rooms = new Set(this.model.rooms.map(({ id }) => id));
    // With no rooms in the model this would drop every picture of the home, so the rooms must be
    // known first.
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
    // An unknown name gives -1, with which toSpliced would take out the last file.
    if (place >= 0) this.writeFiles(files.toSpliced(place, 1));
  }

  private keep(wanted: (roomId: string) => boolean): void {
    const pictures = Object.entries(this.pictures());
    const left = pictures.filter(([roomId]) => wanted(roomId));
    // Filtering can only shorten the list, so equal lengths mean that nothing went and nothing
    // need be written.
    if (left.length < pictures.length) this.write(PICTURES, Object.fromEntries(left));
  }

  private pictures(): Pictures {
    return this.ofHome<Pictures>(PICTURES) ?? {};
  }

  private ofHome<Kept>(key: string): Kept | undefined {
    return this.all<Kept>(key)[this.home.getHomeId() ?? ''];
  }

  private all<Kept>(key: string): Partial<Record<string, Kept>> {
    return parseJson(this.storage.getLocalStorageItem(key)) || {};
  }

  private write(key: string, kept: Pictures | RoomLooks): void {
    const homeId = this.home.getHomeId();
    // Without a home there is no key to write under.
    if (!homeId) return;
    // The whole record is read again and spread first, so that the entries of other homes survive.
    this.storage.setLocalStorageItem(key, JSON.stringify({ ...this.all(key), [homeId]: kept }));
  }

  private writeFiles(files: string[]): void {
    this.storage.setLocalStorageItem(this.storage.ownKey(FILES), JSON.stringify(files));
  }
}
