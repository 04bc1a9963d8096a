import { Injectable, computed, inject, signal } from '@angular/core';
import { CommonService } from '../../../service/common.service';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { keyCount, ownChannel } from '../../../service/device/channels';
import {
  isFreeLocationDevice,
  isInfraredRemote,
  isPanelGateway,
} from '../../../service/device/type-lists';
import { UIDataService } from '../../../service/helper/ui-data.service';
import type { Description } from '../../../service/home/device-places';
import { getIRDevices, withRemote } from '../../../service/home/infrared';
import type { DeviceRecord } from '../../../service/model/device';
import { TextService } from '../../../service/text.service';
import { NameSaving } from '../../share/name-saving';
import { type ChannelTile, canChooseIcon, getSubDeviceIconInfo, identityOf } from './channel-tiles';
import { Descriptions, type Outcomes } from './descriptions';
import { ShownDevice } from './shown-device';

/** A name and an icon on the page: those of a channel, or the card's. */
export interface NameTile {
  name: string;
  icon: string;
  canChooseIcon: boolean;
  /** What is wrong with the name, as a key. */
  mark?: string;
}

const SPECIAL = 'errors.name_input_special_char';
const DUPLICATE = 'device.duplicate_msg';

type ByTile = Readonly<Partial<Record<number, string>>>;

/** The names and icons of the device and its channels. The card counts as the only tile. */
@Injectable()
export class Naming {
  private readonly common = inject(CommonService);
  private readonly descriptions = inject(Descriptions);
  private readonly saving = inject(NameSaving);
  private readonly shown = inject(ShownDevice);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  private readonly told: Outcomes = { done: () => this.toast.showSuccessMessageToast('edit') };

  /** What was typed and isn't saved yet: no report takes it from under the finger. */
  private readonly typed = signal<ByTile>({});
  private readonly marks = signal<ByTile>({});
  private readonly hasChannels = computed(() => identityOf(this.shown.device()) === 'channels');
  /** As they are saved; none for a device with one name. */
  readonly channels = computed(() =>
    this.hasChannels() ? this.channelsOf(this.shown.device()) : [],
  );

  /** The one name that its user knows it by, if there is one. A panel stands before its two lights. */
  readonly ownName = computed(() => {
    const device = this.shown.device();
    const [first, ...others] = this.channels();
    if (first) return others.length && !isPanelGateway(device.type) ? '' : first.name;
    return identityOf(device) === 'keys' && keyCount(device.type) > 1 ? '' : (device.name ?? '');
  });

  readonly tiles = computed<NameTile[]>(() => {
    const device = this.shown.device();
    const { name = '', type, icon } = device;
    const card = { name, icon: (canChooseIcon(device) && icon) || type };
    return (this.hasChannels() ? this.channels() : [card]).map((tile, index) => ({
      name: this.typed()[index] ?? tile.name,
      icon: tile.icon,
      canChooseIcon: canChooseIcon(device, index),
      mark: this.marks()[index],
    }));
  });

  /** @param hadSpecialChar also one that was taken out of the field again */
  inputName(index: number, name: string, hadSpecialChar: boolean): void {
    this.typed.update((typed) => ({ ...typed, [index]: name }));
    this.mark(index, hadSpecialChar ? SPECIAL : undefined);
  }

  /** The focus has left a name's field. */
  onEditName(index: number): void {
    const typed = this.typed()[index];
    if (typed === undefined) return;
    const name = this.hasChannels() ? typed : typed.trim();
    if (!name) {
      this.forget(index);
      this.refuse(index, 'empty_device_name');
    } else if (name === (this.channels()[index] ?? this.shown.device()).name) {
      this.forget(index);
      // The other of two equal names is free now.
      if (Object.values(this.typed()).some(Boolean)) this.saveChannelNames();
    } else if (this.common.isHasSpecialChar(name)) {
      this.refuse(index, 'name_input_special_char');
    } else if (this.hasChannels()) {
      this.saveChannelNames();
    } else if (!this.isTaken()) {
      this.saveNames(() => ({ name }));
    }
  }

  /** Whether the room has one of the names already; marks those. */
  checkDeviceName(roomId = ''): boolean {
    const { id } = this.shown.device();
    const tiles = this.tiles();
    const taken = tiles.map(({ name }, index) =>
      this.hasChannels()
        ? this.uiData.duplicateDeviceName(name, roomId, id, index + 1, tiles)
        : this.uiData.duplicateDeviceName(name.trim(), roomId, id),
    );
    this.marks.set({ ...taken.map((isTaken) => (isTaken ? DUPLICATE : undefined)) });
    return taken.includes(true);
  }

  onCheckIcon(icon: string, index: number): void {
    this.save((now) =>
      this.hasChannels() ? this.withChannels(now, { [index]: { icon } }) : { icon },
    );
  }

  /** Of a device that is named in a dialog. Each key of a free-location switch has a name of its own. */
  getDeviceName(key = 0): string {
    const device = this.shown.device();
    const own = isFreeLocationDevice(device.type) ? ownChannel(device, key + 1)?.name : undefined;
    return own ?? device.name ?? '';
  }

  /** @param done runs unless the name is refused */
  changeDeviceName(text: string, key = 0, done?: () => void): void {
    const name = text.trim();
    const { id, type } = this.shown.device();
    const outcomes = {
      done: () => {
        done?.();
        this.told.done?.();
      },
    };
    if (!name || name === this.getDeviceName(key)) return done?.();
    if (this.common.isHasSpecialChar(name)) {
      this.toast.showErrorToast('name_input_special_char');
    } else if (this.uiData.duplicateDeviceName(name, this.shown.roomId() ?? '', id)) {
      this.toast.showErrorToast('device_name_duplicate');
    } else if (isFreeLocationDevice(type)) {
      this.save(
        (now) => ({
          name,
          ...this.withChannels(now, { [key]: { name } }, keyCount(type)),
        }),
        outcomes,
      );
    } else {
      this.save(() => ({ name }), outcomes);
    }
  }

  /** Without an index, of all tiles. */
  forget(index?: number): void {
    const without = (all: ByTile) => (index === undefined ? {} : { ...all, [index]: undefined });
    this.typed.update(without);
    this.marks.update(without);
  }

  private refuse(index: number, fault: TextCode): void {
    this.saving.refuse(this.shown.visit, fault, (text) => this.mark(index, text));
  }

  /** The marks tell which, or a notice when the page goes. */
  private isTaken(): boolean {
    const isTaken = this.checkDeviceName(this.shown.roomId());
    if (isTaken) this.saving.refuse(this.shown.visit, 'device_name_duplicate', () => undefined);
    return isTaken;
  }

  private mark(index: number, mark?: string): void {
    this.marks.update((marks) => ({ ...marks, [index]: mark }));
  }

  /** Two channels swap their names in two steps, of which only the second can be saved. */
  private saveChannelNames(): void {
    if (this.isTaken()) return;
    const changes = Object.entries(this.typed())
      .filter(([, name]) => name && !this.common.isHasSpecialChar(name))
      .map(([index, name]) => [index, { name }]);
    const all = Object.fromEntries(changes);
    if (changes.length) this.saveNames((now) => this.withChannels(now, all));
  }

  private channelsOf(device: DeviceRecord): ChannelTile[] {
    const parts = this.uiData.getDeviceParts(device.id);
    return getSubDeviceIconInfo(device, parts, this.texts);
  }

  /** @param least how many entries the list must have; those that are missing are like the first */
  private withChannels(
    device: DeviceRecord,
    changes: Partial<Record<number, Partial<ChannelTile>>>,
    least = 0,
  ): Description {
    const channels = this.channelsOf(device);
    const list = Array.from({ length: Math.max(least, channels.length) }, (_, index) => ({
      ...(channels[index] ?? { ...channels[0], name: device.name }),
      ...changes[index],
    }));
    return { icon: JSON.stringify(list) };
  }

  /** However it ends, the fields then show what is saved. */
  private saveNames(change: (now: DeviceRecord) => Description): void {
    if (!this.shown.canHomeEdit()) return this.forget();
    const typed = Object.entries(this.typed()).map(([index, name]) => [+index, name] as const);
    // The finger may be in the next field already.
    const settle = () =>
      typed.forEach(([index, name]) => this.typed()[index] === name && this.forget(index));
    const answer = new Promise<TextCode | undefined>((tell) => this.save(change, { tell }));
    const say = (text: string) => {
      settle();
      this.mark(typed[0][0], text);
    };
    void this.saving.keep(this.shown.visit, answer, say).then((isSaved) => isSaved && settle());
  }

  private save(change: (now: DeviceRecord) => Description, outcomes: Outcomes = this.told): void {
    if (!this.shown.canHomeEdit()) return;
    const device = this.shown.device();
    if (isInfraredRemote(device.type)) {
      // No gateway knows a remote's name.
      if (!this.shown.isNormalMode() && change(device).name) return this.forget();
      const inHub = (hub: DeviceRecord) => {
        const now = getIRDevices(hub).find(({ id }) => id === device.id);
        return now && { icon: withRemote(hub, { ...now, ...change(now) }) };
      };
      this.descriptions.saveInCloud(device.irDeviceId ?? '', inHub, outcomes);
    } else {
      this.descriptions.save(change, outcomes);
    }
  }
}
