import { Directive, computed, inject, input, signal } from '@angular/core';
import { CommonService } from '../../../service/common.service';
import { type RoomGroup, groupByRoom } from '../../../service/home/room-groups';
import type { DeviceRecord, Equipment } from '../../../service/model/device';
import type { LinkageRecord } from '../../../service/model/scene';
import { defaultName } from '../detail/editor-rules';
import { GatewayEditor, type GatewayWrite } from '../gateway-editor';
import * as rules from './members';

interface Form {
  name: string;
  members: readonly rules.Member[];
}

/** What sets linkages and light groups apart. All texts are keys. */
export interface MembersKind {
  title: string;
  lead: string;
  /** With a number, the name of a new one. */
  stem: string;
  /** For `appSecurity`. */
  nameRule: string;
  max: number;
  tooMany: string;
  takes(device: Readonly<DeviceRecord>): boolean;
  type?: 'group';
  icon?: string;
}

/** A name, and channels that belong together. The template stands in `<members-frame [page]="this">`. */
@Directive()
export abstract class MembersEditor extends GatewayEditor {
  readonly common = inject(CommonService);

  /** None for a new one. */
  readonly id = input('');

  abstract readonly about: MembersKind;
  protected readonly kind = 'linkage';
  /** What the gateway has just added. */
  protected added?: LinkageRecord;

  private readonly stored = computed(() => this.all().find(({ id }) => id === this.id()));
  /** Until the user changes something, the page follows the gateway. */
  private readonly own = signal<Form | undefined>(undefined);
  private readonly untouched = computed<Form>(() => {
    const stored = this.stored();
    if (stored) return { name: stored.name ?? '', members: rules.membersOf(stored) };
    const stem = this.texts.get(this.about.stem) + (this.texts.language === 'zh' ? '' : ' ');
    return { name: defaultName(stem, (name) => this.isTaken(name)), members: [] };
  });
  readonly form = computed(() => this.own() ?? this.untouched());
  readonly isThere = computed(() => !this.id() || !!this.stored() || !!this.own());
  protected readonly isChanged = computed(() => !isSame(this.form(), this.untouched()));

  /** With the names that they bear now. */
  protected readonly members = computed(() =>
    this.form().members.map((member) => {
      const key = rules.keyOf(member);
      const channel = this.channels(this.uiData.getDeviceParts(member.id)).find(
        (each) => rules.keyOf(each) === key,
      );
      const { floorName, roomName } = this.uiData.getDeviceRoomName(member.id);
      const room = roomName && `${floorName}·${roomName}`;
      return { ...rules.asMember(channel ?? member), key, room, isGone: !channel };
    }),
  );

  /** What can still be added; nothing while the sheet is closed. */
  readonly offered = signal<RoomGroup<Equipment>[] | undefined>(undefined);

  onName(name: string): void {
    this.own.set({ ...this.form(), name });
  }

  onPick(channel: Equipment): void {
    if (!this.offered()) return;
    this.offered.set(undefined);
    const { name, members } = this.form();
    this.own.set({ name, members: [...members, rules.asMember(channel)] });
  }

  onSave(): void {
    const name = this.form().name.trim();
    const members = this.members().filter(({ isGone }) => !isGone);
    const form = { name, members };
    const fault = this.faultOf(form);
    if (fault) return this.toast.showErrorToast(fault);
    const id = this.id();
    if (id && isSame(form, this.untouched())) return this.navigator.pop();

    this.own.set(this.form());
    const { type, icon } = this.about;
    const { devlists, payload } = rules.storedMembers(members);
    const enable = this.stored()?.enable ?? 1;
    const before = this.all().map((other) => other.id);
    const isThis = (record: LinkageRecord) =>
      (id ? record.id === id : !before.includes(record.id)) &&
      isSame(form, { name: record.name ?? '', members: rules.membersOf(record) });
    this.write(id ? 'edit' : 'add', {
      send: () =>
        id
          ? this.api.editLinkage(Number(id), name, devlists, payload, enable, type)
          : this.api.addLinkage(name, devlists, payload, type, icon),
      isDone: () => !!(this.added = this.all().find(isThis)),
    });
  }

  protected onAdd(): void {
    const taken = this.form().members.map(rules.keyOf);
    const devices = this.uiData.getDevices().filter(this.about.takes);
    const free = this.channels(devices).filter((each) => !taken.includes(rules.keyOf(each)));
    const titleOf = (name: string) => this.uiData.getNameWithFloor(name);
    this.offered.set(groupByRoom(free, this.uiData.getRooms(), titleOf));
  }

  protected onRemove(key: string): void {
    const { name, members } = this.form();
    this.own.set({ name, members: members.filter((member) => rules.keyOf(member) !== key) });
  }

  protected deletion(): GatewayWrite {
    // It stays in sight until the page goes.
    this.own.set(this.form());
    return {
      send: () => this.api.deleteLinkage(Number(this.id()), this.about.type),
      isDone: () => !this.stored(),
    };
  }

  private all(): LinkageRecord[] {
    return this.about.type ? this.uiData.getLightGroups() : this.uiData.getLinkages();
  }

  private channels(devices: readonly Readonly<DeviceRecord>[]): Equipment[] {
    const channels = devices.flatMap(rules.channelsOf);
    this.uiData.updateTouchPanelLightsName(channels);
    return channels;
  }

  private isTaken(name: string): boolean {
    return this.all().some((other) => other.name === name && other.id !== this.id());
  }

  private faultOf({ name, members }: Form): string | undefined {
    if (!this.id() && this.all().length >= this.about.max) return this.about.tooMany;
    if (!name) return 'no_linkage_name';
    if (this.common.isHasSpecialChar(name)) return 'name_input_special_char';
    if (this.isTaken(name)) return 'linkage_name_repeat';
    return members.length < 2 ? 'too_few_members' : undefined;
  }
}

const isSame = (one: Form, other: Form) =>
  one.name === other.name && rules.areSame(one.members, other.members);
