import { computed, inject, signal } from '@angular/core';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { DEVICES } from '../../../service/home/home-knowledge';
import { groupByRoom } from '../../../service/home/room-groups';
import type { Equipment } from '../../../service/model/device';
import { lampKey, lampOf } from '../../../service/security/bindings';
import { placeText } from '../../../service/security/headlines';

type Entry = Pick<Equipment, 'id' | 'switchIndex'>;

/**
 * A choice among devices or channels, room by room. It holds only what the user has touched: all else
 * follows what is stored. Needs an injection context.
 */
export class Ticks {
  private readonly uiData = inject(UIDataService);
  private readonly touched = signal<ReadonlyMap<string, boolean>>(new Map());
  private readonly storedKeys = computed(() => new Set(this.stored()));

  /** The floor is named only in a home that has several. */
  readonly rooms = computed(() => {
    const rooms = this.uiData.getRooms();
    const nameOf = this.uiData.getFormatRoomName;
    const isFlat = new Set(rooms.map(({ name }) => nameOf(name).floorName)).size === 1;
    return groupByRoom(this.offered(), rooms, (name) =>
      isFlat ? nameOf(name).roomName : placeText(nameOf(name)),
    );
  });
  /** Before that, a home without any says nothing. */
  readonly areKnown = computed(() => this.uiData.isKnown(...DEVICES));
  /** None is stored, or all of them are gone; else there are some that can't be shown. */
  readonly areNone = computed(() =>
    this.stored().every((key) => this.uiData.isGone(lampOf(key).id, ...DEVICES)),
  );
  /** Each once, also when two rooms list it. */
  readonly listed = computed(() => {
    const entries = this.rooms().flatMap((room) => room.entries);
    return [...new Map(entries.map((entry) => [lampKey(entry), entry])).values()];
  });

  /** @param stored by `lampKey`, which for a whole device is its id */
  constructor(
    private readonly offered: () => readonly Equipment[],
    private readonly stored: () => readonly string[],
  ) {}

  has(entry: Entry): boolean {
    return this.touched().get(lampKey(entry)) ?? this.storedKeys().has(lampKey(entry));
  }

  /** Ticks them all, or none when all are ticked. */
  toggle(entries: readonly Entry[]): void {
    const isTicked = !entries.every((entry) => this.has(entry));
    const changes = entries.map((entry) => [lampKey(entry), isTicked] as const);
    this.touched.update((touched) => new Map([...touched, ...changes]));
  }

  chosen(): Equipment[] {
    return this.listed().filter((entry) => this.has(entry));
  }

  /** What is to be stored: what the user can't see stays, as what another phone has just added, unless it is gone. */
  chosenKeys(isGone: (id: string) => boolean): string[] {
    const listed = new Set(this.listed().map(lampKey));
    const others = this.stored().filter((key) => !listed.has(key) && !isGone(lampOf(key).id));
    return [...this.chosen().map(lampKey), ...others];
  }

  isChanged(): boolean {
    return this.listed().some((entry) => this.has(entry) !== this.storedKeys().has(lampKey(entry)));
  }
}
