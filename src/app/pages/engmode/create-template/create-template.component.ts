/*
 * Edits the house of a template: floors, rooms and each room's devices. Rooms are replaced as a
 * whole through setRooms, while floors is a signal of its own, so a floor can be shown before it
 * has rooms; house joins both by the floor's name. Picking devices works on a copy in picking,
 * which reaches the rooms only on confirmation. Going on checks the names and the limits first and
 * only then gives the devices their names.
 */
import { stepOf } from '../../../service/engmode/steps';
import { Component, ElementRef, computed, inject, signal } from '@angular/core';
import { SeriesDevicesComponent } from '../../../components/series-devices/series-devices.component';
import type { DeviceType } from '../../../service/device/device-types';
import type { TemplateDevice } from '../../../service/model/template';
import { frameByFrame } from '../../../utils/frame-by-frame';
import { ShareModule } from '../../share/share.module';
import { NameInputComponent } from '../wizard/name-input.component';
import { type Room, devicesOf } from '../wizard/rooms';
import { WizardStep } from '../wizard/wizard-step';
import {
  MAX_ROOMS,
  houseFault,
  namedIds,
  newRoom,
  nextDeviceId,
  nextRoomId,
  roomFault,
  withFloor,
} from './house';
import { nameDevices, newDevice, sortDevices } from './new-device';

const GROUND_FLOOR = 2;
const PER_FRAME = 7;
const FAULTS = { empty: 'engmode.no_empty_room_name', repeated: 'engmode.duplicate_room_name' };

/** Step 1: the floors, their rooms, and what each room holds. */
@Component({
  selector: 'app-create-template',
  templateUrl: './create-template.component.html',
  styleUrl: './create-template.component.scss',
  imports: [ShareModule, NameInputComponent, SeriesDevicesComponent],
})
export class CreateTemplateComponent extends WizardStep {
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly step = stepOf('create-template');
  protected readonly floorList = this.engmode.getFloorList();
  /** A floor without rooms stays only while the page is shown. */
  protected readonly floors = signal<readonly string[]>([]);
  private readonly drawn = frameByFrame(this.rooms, PER_FRAME);
  protected readonly house = computed(() => {
    const rooms = this.drawn();
    return this.floors().map((name) => ({
      name,
      rooms: rooms.filter(({ floor }) => floor === name),
    }));
  });
  /** The text under each refused name, by the room's id. */
  protected readonly faults = signal<Partial<Record<string, string>>>({});
  /** The tile that the next tap removes. */
  protected readonly marked = signal('');

  protected readonly floorDialog = signal<{ renamed?: string; chosen?: string } | undefined>(
    undefined,
  );
  protected readonly toDelete = signal<{ what: 'room' | 'floor'; id: string } | undefined>(
    undefined,
  );
  /** The room whose devices are being picked, with those that it would have. */
  protected readonly picking = signal<Room | undefined>(undefined);
  private named: ReadonlySet<string> = new Set();

  override onBack(): void {
    const { engmode } = this;
    const view = { id: engmode.getTemId(), name: engmode.newTemplateName };
    if (engmode.getOnUpload()) this.goBack('/engmode/view-template', view);
    else super.onBack();
  }

  /**
   * A template without rooms gets one per name in a comma-separated text, with ids from 1 up, all
   * on one floor. The floors are then taken from the rooms, each once, so a floor left empty
   * earlier is gone.
   */
  protected enter(): void {
    if (!this.rooms().length) {
      const names = this.texts.get('engmode.default_tpl_rooms').split(',');
      const floor = this.floorList[GROUND_FLOOR];
      this.setRooms(names.map((name, index) => newRoom(index + 1, name, floor)));
    }
    this.floors.set([...new Set(this.rooms().map(({ floor }) => floor))]);
    this.checkNames();
  }

  protected nextStep(): void {
    this.checkNames();
    const fault = houseFault(this.rooms());
    if (fault) {
      // The index has to count rooms as they are drawn, floor after floor, to match the .room
      // elements. A fault without a wrong name, such as too many gateways, gives -1, finds no
      // element and scrolls nowhere.
      const shown = this.house().flatMap(({ rooms }) => rooms);
      const wrong = shown.findIndex(({ id }) => this.faults()[id]);
      this.page.querySelectorAll('.room')[wrong]?.scrollIntoView({ block: 'center' });
      return this.refuse(fault);
    }
    // Device names begin with the room's name, so they wait until the room names have passed.
    this.setRooms(this.rooms().map((room) => nameDevices(room, this.texts)));
    this.goForward(this.step.next);
  }

  // Floors.

  protected onAddFloorConfirm(): void {
    const { renamed, chosen } = this.floorDialog() ?? {};
    if (!chosen) return this.refuse('please_select_floor');
    this.floorDialog.set(undefined);
    if (renamed) {
      // Floors and rooms must both change: house matches them by name, and a room with the old
      // label would drop out of sight.
      const relabel = (floor: string) => (floor === renamed ? chosen : floor);
      this.floors.update((floors) => floors.map(relabel));
      this.setRooms(this.rooms().map((room) => ({ ...room, floor: relabel(room.floor) })));
    } else {
      this.floors.update((floors) => withFloor(floors, chosen, this.floorList));
      this.addRoom(chosen);
    }
  }

  protected onConfirmDelete(): void {
    const { what, id } = this.toDelete() ?? {};
    this.toDelete.set(undefined);
    // For a floor, the filter below lets all rooms through and arrange drops those whose floor is
    // no longer listed, so the floor has to go first.
    if (what === 'floor') this.floors.update((floors) => floors.filter((floor) => floor !== id));
    this.arrange(this.rooms().filter((room) => what === 'floor' || room.id !== id));
    this.checkNames();
  }

  // Rooms.

  protected addRoom(floor: string): void {
    const rooms = this.rooms();
    // Highest id plus one, not the count: with rooms 1 and 7 the new one gets 8, also in its name.
    // Put in front, it comes first on its floor.
    const id = nextRoomId(rooms);
    const room = newRoom(id, this.texts.get('add_room.new_room_name') + id, floor);
    if (rooms.length >= MAX_ROOMS) this.toast.showErrorToast('room_max_number');
    else this.arrange([room, ...rooms]);
  }

  protected nameRoom({ id }: Room, name: string): void {
    this.changeRoom(id, { name });
    this.checkNames(id);
  }

  /** @param only while a name is typed, the other rooms keep what they say */
  protected checkNames(only?: string): void {
    const rooms = this.rooms();
    const faults = only ? { ...this.faults() } : {};
    for (const room of rooms.filter(({ id }) => !only || id === only)) {
      // The neighbours count even when only one room is checked. A good name stores undefined,
      // which clears the text left from before.
      const fault = roomFault(room, rooms);
      faults[room.id] = fault && FAULTS[fault];
    }
    this.faults.set(faults);
  }

  // Devices.

  protected addDevice(room: Room): void {
    const { toInstallScenes, toInstallAutoList } = this.engmode;
    this.named = namedIds(this.rooms(), toInstallScenes, toInstallAutoList);
    this.picking.set(room);
  }

  protected chooseDevice(kind: DeviceType): void {
    const room = this.picking()!;
    // The picked devices aren't in the rooms yet, so they join the search; counting some twice
    // doesn't change the highest id. With 12 the highest, the new one gets 13, or 14 if 13 is
    // still named somewhere.
    const id = nextDeviceId([...devicesOf(this.rooms()), ...room.devices], this.named);
    this.picking.set({
      ...room,
      devices: [...room.devices, newDevice(kind, id, room, this.texts)],
    });
  }

  protected delDevice(kind: DeviceType): void {
    this.picking.update((room) => room && { ...room, devices: withoutKind(room, kind) });
  }

  protected onConfirmAddDevice({ id, devices }: Room): void {
    this.picking.set(undefined);
    this.changeRoom(id, { devices: sortDevices(devices) });
  }

  protected onTile(event: Event, room: Room, kind: DeviceType): void {
    // A tap anywhere else takes the mark away.
    event.stopPropagation();
    // The first tap marks, the second removes all devices of that kind in the room. The room's id
    // is part of the mark because other rooms can hold the same kind.
    const isMarked = this.marked() === room.id + kind;
    this.marked.set(isMarked ? '' : room.id + kind);
    if (isMarked) this.changeRoom(room.id, { devices: withoutKind(room, kind) });
  }

  private changeRoom(id: string, change: Partial<Room>): void {
    this.setRooms(this.rooms().map((room) => (room.id === id ? { ...room, ...change } : room)));
  }

  /** Rooms are kept floor after floor, and go with their floor. */
  private arrange(rooms: readonly Room[]): void {
    this.setRooms(this.floors().flatMap((name) => rooms.filter(({ floor }) => floor === name)));
  }
}

/**
 * realType keeps the kind as it was picked; type may be folded, so VeltaCurtain_1gang and
 * Curtain_1gang would look the same there.
 */
const withoutKind = ({ devices }: Room, kind: DeviceType): TemplateDevice[] =>
  devices.filter(({ realType }) => realType !== kind);
