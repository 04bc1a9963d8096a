import { Injectable, computed, inject, signal } from '@angular/core';
import { CommonService } from '../../../service/common.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { canDeviceChangeIcon } from '../../../service/device/icons';
import { getDeviceShowType } from '../../../service/device/show-type';
import { getDeviceType, isInfraredRemote, isWifiDevice } from '../../../service/device/type-lists';
import { UIDataService } from '../../../service/helper/ui-data.service';
import type { ChannelTile } from '../../manage/equip-detail/channel-tiles';
import type { NewThing } from './first-names';

type Mark = 'special' | 'duplicate' | undefined;

/** The names, icons and room that the user is giving to something new. Its page provides it. */
@Injectable()
export class NewNames {
  private readonly common = inject(CommonService);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  private id = '';
  /** What the app itself has called it is good enough, however long it is. */
  private proposed: readonly string[] = [];
  private hasChannels = false;
  private readonly isSound = signal(false);

  /** An installer's names have no blanks, and he hears of each fault by a notice. */
  isForInstaller = false;

  readonly thing = signal<NewThing>({ type: 'ThirdPartyDevice', name: '' });
  readonly shownType = computed(() => getDeviceShowType(this.thing(), 'name'));
  /** One for each channel, or one for the whole device. */
  readonly fields = signal<readonly ChannelTile[]>([]);
  readonly marks = signal<readonly Mark[]>([]);
  readonly roomId = signal('');
  readonly roomName = computed(() => this.uiData.getRoomNameById(this.roomId())?.roomName ?? '');
  /** The room may have been deleted on another phone meanwhile. */
  readonly canSave = computed(() => !!this.roomName() && this.isSound());

  begin(id: string, thing: NewThing, channels: ChannelTile[] | undefined, roomId = ''): void {
    this.id = id;
    this.hasChannels = !!channels;
    this.thing.set(thing);
    const icon = thing.type === 'group' ? 'Light_1gang' : thing.type;
    this.fields.set(channels ?? [{ name: thing.name, icon }]);
    this.proposed = this.fields().map(({ name }) => name.trim());
    // A remote is where its hub is.
    const only = () => (isInfraredRemote(thing.type) ? undefined : this.uiData.getOnlyRoom()?.id);
    this.chooseRoom(this.uiData.getRoomById(roomId) ? roomId : (only() ?? ''));
  }

  /** As cloud and gateway keep them: the names of channels stand in the icon text. */
  description(): { name: string; icon: string } {
    const fields = this.fields();
    if (!this.hasChannels) return fields[0];
    return { name: this.thing().name, icon: fields.length ? JSON.stringify(fields) : '' };
  }

  canChooseIcon({ supportIcon }: ChannelTile): boolean {
    const thing = this.thing();
    const isFixed = isWifiDevice(thing.type) || getDeviceType(thing) === 'curtain';
    return supportIcon ?? (!isFixed && canDeviceChangeIcon(thing.type));
  }

  chooseIcon(index: number, icon: string): void {
    this.change(index, { icon });
  }

  chooseRoom(roomId: string): void {
    this.roomId.set(roomId);
    this.check();
  }

  type(index: number, name: string): void {
    this.change(index, { name });
    const marks = this.marks().map((mark) => (mark === 'duplicate' ? undefined : mark));
    marks[index] = undefined;
    this.marks.set(marks);
    // A tap on a disabled button doesn't leave the field, so the buttons can't wait for that.
    const isMended = this.fields().every((field) => !this.faultOf(field));
    if (isMended && !this.duplicates().includes(true)) this.isSound.set(true);
  }

  /** Tells what is wrong with the name whose field was left, or with the first that has a fault. */
  check(only?: number): boolean {
    this.fields.update((all) => all.map((field) => ({ ...field, name: field.name.trim() })));
    const faults = this.fields().map((field) => this.faultOf(field));
    const marks = this.duplicates().map((isTaken, index): Mark => {
      if (faults[index] === 'name_special_char' && !this.isForInstaller) return 'special';
      return isTaken ? 'duplicate' : undefined;
    });
    const told = only ?? faults.findIndex(Boolean);
    const fault = faults[told];
    if (fault && marks[told] !== 'special') this.toast.showErrorToast(fault);
    this.marks.set(marks);
    this.isSound.set(![...faults, ...marks].some(Boolean));
    return this.isSound();
  }

  /** All that must hold before saving. When not, the user has heard why. */
  isReady(): boolean {
    const roomId = this.roomId();
    if (!this.roomName()) {
      this.toast.showErrorToast('please_select_room');
      return false;
    }
    const isSecondHub =
      this.thing().type === 'IRControl' &&
      this.uiData.hasIRControlDevice(roomId) &&
      !this.uiData.isDeviceInRoom(this.id, roomId);
    if (isSecondHub) this.toast.showErrorToast('already_has_ir_device');
    return !isSecondHub && this.check();
  }

  private faultOf({ name }: ChannelTile): string | undefined {
    if (!name.trim()) return 'empty_device_name';
    if (this.proposed.includes(name.trim())) return undefined;
    if (!this.common.nameLengthLegal(name, 'device_name')) return 'device_name_length';
    return this.common.isHasSpecialChar(name) ? 'name_special_char' : undefined;
  }

  private duplicates(): boolean[] {
    const fields = this.fields();
    const roomId = this.roomId();
    const isInRoom = this.uiData.isDeviceInRoom(this.id, roomId);
    return fields.map(({ name }, index) => {
      if (this.hasChannels) {
        const hasTwin = !!name && fields.some((other, at) => at !== index && other.name === name);
        return hasTwin || this.uiData.duplicateDeviceName(name, roomId, this.id, index + 1, fields);
      }
      // After a save that got half way, it must not stand in its own way.
      if (isInRoom && this.uiData.getDeviceById(this.id)?.name === name) return false;
      return this.uiData.duplicateDeviceName(name, roomId, this.id);
    });
  }

  private change(index: number, change: Partial<ChannelTile>): void {
    this.fields.update((all) => all.map((it, at) => (at === index ? { ...it, ...change } : it)));
  }
}
