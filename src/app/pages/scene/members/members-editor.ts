/*
 * Edits one named set of device channels, a linkage or a light group, and describes how to write
 * it to the gateway. The stored record, or a default for a new one, gives the untouched form; the
 * first change lays the user's own copy over it, and from then on the page shows that copy. The
 * subclass's `about` decides texts, limits, which devices may take part and which stored list is
 * read. A pick runs from `onAdd` through `offered` to `onPick`; a save checks the form, drops
 * members that are gone and then goes out by way of `records`.
 */
import { Directive, computed, inject, input, signal } from '@angular/core';
import { CommonService } from '../../../service/common.service';
import { HomeService } from '../../../service/home.service';
import { DEVICES, HomeKnowledge } from '../../../service/home/home-knowledge';
import { type RoomGroup, groupByRoom } from '../../../service/home/room-groups';
import type { DeviceRecord, Equipment } from '../../../service/model/device';
import type { LinkageRecord } from '../../../service/model/scene';
import type { NameKind } from '../../../utils/input-rules';
import { languageRow } from '../../../utils/languages';
import { defaultName } from '../detail/editor-rules';
import type { Records } from '../../../service/writes/records';
import { GatewayEditor } from '../gateway-editor';
import * as rules from './members';

interface Form {
  /** Empty for a new one. */
  id: string;
  name: string;
  members: readonly rules.Member[];
  /**
   * Nothing in this class changes it: it is carried along so that an edit sends back the value
   * that was read.
   */
  enable: number;
}

/** What sets linkages and light groups apart. All texts are keys. */
export interface MembersKind {
  title: string;
  lead: string;
  /** With a number, the name of a new one. */
  stem: string;
  nameRule: NameKind;
  /**
   * Checked for a new one only, so those that exist can still be edited when the list is full.
   */
  max: number;
  tooMany: string;
  /**
   * Asked for a whole device, before it is split into channels.
   */
  takes(device: Readonly<DeviceRecord>): boolean;
  /**
   * Its presence alone makes this a light group: it picks the stored list and the record kind, and
   * goes along with each write.
   */
  type?: 'group';
  icon?: string;
}

/** A name, and channels that belong together. The template stands in `<app-members-frame [page]="this">`. */
@Directive()
export abstract class MembersEditor extends GatewayEditor<Form> {
  private readonly common = inject(CommonService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);

  /** None for a new one. */
  readonly id = input('');

  abstract readonly about: MembersKind;
  private readonly stored = computed(() => this.all().find(({ id }) => id === this.id()));
  /** Until the user changes something, the page follows the gateway. */
  private readonly own = signal<Form | undefined>(undefined);
  /**
   * Follows the stored list, so a change on the gateway shows here at once while `own` is unset. A
   * new one starts without members, switched on, under a name built from the stem and a check for
   * names already taken.
   */
  private readonly untouched = computed<Form>(() => {
    const stored = this.stored();
    if (stored) return formOf(stored);
    const stem = this.texts.get(this.about.stem) + languageRow(this.texts.language).gap;
    const name = defaultName(stem, (each) => this.isTaken(each));
    return { id: '', name, members: [], enable: 1 };
  });
  /** What the user has begun to change. */
  private opened?: Form;
  readonly form = computed(() => this.own() ?? this.untouched());
  /**
   * With an id that is no longer in the list, the page counts as gone, unless the user has begun
   * to change it: then `own` keeps the form up.
   */
  readonly isThere = computed(() => !this.id() || !!this.stored() || !!this.own());
  protected readonly isChanged = computed(() => !isSame(this.form(), this.untouched()));

  /** With the names that they bear now. */
  protected readonly members = computed(() =>
    this.form().members.map((member) => {
      const key = rules.keyOf(member);
      // Looks for the live channel of each stored member. Where one is found, its present name and
      // icon replace the stored ones; otherwise the stored member is shown.
      const channel = this.channels(this.uiData.getDeviceParts(member.id)).find(
        (each) => rules.keyOf(each) === key,
      );
      const { floorName, roomName } = this.uiData.getDeviceRoomName(member.id);
      const room = roomName && `${floorName}·${roomName}`;
      // A channel that isn't found is not enough to call a member gone: `uiData.isGone` has to say
      // so too. This matters because `onSave` drops the members marked here.
      const isGone = !channel && this.uiData.isGone(member.id, ...DEVICES);
      return { ...rules.asMember(channel ?? member), key, room, isGone };
    }),
  );

  /** What can still be added; nothing while the sheet is closed. */
  readonly offered = signal<RoomGroup<Equipment>[] | undefined>(undefined);

  protected get records(): Records<Form> {
    const { api, calls } = this;
    const { type, icon } = this.about;
    return {
      kind: type ? 'light-group' : 'linkage',
      list: () => this.all().map(formOf),
      renew: () => calls.renew('linkage'),
      hasUniqueNames: true,
      keyOf: rules.memberKey,
      // The order and the names of members don't count: a 2, b 1 and b 1, a 2 both become the
      // sorted keys "a 1"-style, here "a 2" and "b 1". Name and `enable` do count.
      essence: ({ members, ...form }) => ({ ...form, members: members.map(rules.keyOf).sort() }),
      add: ({ name, members }) => {
        const { devlists, payload } = rules.storedMembers(members);
        const send = () => api.addLinkage(name, devlists, payload, type, icon);
        return calls.write(send, 'linkage/add/rsp');
      },
      // Unlike `add`, this sends `enable` but no icon.
      edit: ({ id, name, members, enable }) => {
        const { devlists, payload } = rules.storedMembers(members);
        const send = () => api.editLinkage(Number(id), name, devlists, payload, enable, type);
        return calls.write(send, 'linkage/edit/rsp');
      },
      delete: (id) => calls.write(() => api.deleteLinkage(Number(id), type), 'linkage/del/rsp'),
    };
  }

  onName(name: string): void {
    this.change({ name });
  }

  onPick(channel: Equipment): void {
    // `onPick` closes the sheet itself, so a second tap on it finds nothing offered and can't add
    // the channel twice.
    if (!this.offered()) return;
    this.offered.set(undefined);
    this.change({ members: [...this.form().members, rules.asMember(channel)] });
  }

  /**
   * Confirms the loss of gone members first, then checks the form without them. Two members of
   * which one is gone thus end in 'too_few_members' and nothing is sent.
   */
  async onSave(): Promise<void> {
    if (!(await this.isSure())) return;
    const there = this.members().filter(({ isGone }) => !isGone);
    const form = this.form();
    const members = form.members.filter((member) =>
      there.some(({ key }) => key === rules.keyOf(member)),
    );
    const now = { ...form, name: form.name.trim(), members };
    const fault = this.faultOf(now);
    if (fault) return this.toast.showErrorToast(fault);
    // A stored one without a difference just closes the page. If gone members were left out, the
    // form differs from the stored one and is written.
    if (now.id && isSame(now, this.untouched())) return this.navigator.pop();
    // An empty change fills `opened`, which the next line needs when the user has changed nothing,
    // as when only gone members drop out. It also stops the form from following the gateway during
    // the write.
    this.change({});
    await this.save(now, this.opened!);
  }

  protected async onAdd(): Promise<void> {
    // The devices are waited for only if nothing is free and they aren't known yet. If they are
    // known and nothing is free, `offered` becomes an empty list, which still counts as an open
    // sheet.
    const isUnread = !this.free().length && !this.uiData.isKnown(...DEVICES);
    if (isUnread && !(await this.knowledge.ensure(this.visit, ...DEVICES))) return;
    this.offered.set(this.free());
  }

  /** What can still take part. */
  private free(): RoomGroup<Equipment>[] {
    const taken = this.form().members.map(rules.keyOf);
    // The main gateway links them, and reaches none that hangs on another.
    const devices = this.uiData
      .getDevices()
      .filter((device) => this.about.takes(device) && !this.home.getOwnGateway(device));
    // Compared by key, so one channel of a device can be taken while its others are still offered.
    const free = this.channels(devices).filter((each) => !taken.includes(rules.keyOf(each)));
    const titleOf = (name: string) => this.uiData.getNameWithFloor(name);
    return groupByRoom(free, this.uiData.getRooms(), titleOf);
  }

  protected onRemove(key: string): void {
    const { members } = this.form();
    this.change({ members: members.filter((member) => rules.keyOf(member) !== key) });
  }

  protected recordId(): string {
    return this.id();
  }

  protected override delete(): Promise<void> {
    // It stays in sight until the page goes.
    this.change({});
    return super.delete();
  }

  /** Those that are gone are left out. */
  private async isSure(): Promise<boolean> {
    // Without gone members, or outside normal mode, there is nothing to confirm. Otherwise the
    // devices must be had first; a false answer ends the save.
    const isLosing = this.members().some(({ isGone }) => isGone);
    if (!isLosing || !this.uiData.isNormalMode()) return true;
    return this.knowledge.ensure(this.visit, ...DEVICES);
  }

  private change(change: Partial<Form>): void {
    // `opened` is taken at the first change only, before `own` is set, and stays the state that
    // the user started from even if the gateway's record changes later.
    if (!this.own()) this.opened = this.untouched();
    this.own.set({ ...this.form(), ...change });
  }

  private all(): LinkageRecord[] {
    return this.about.type ? this.uiData.getLightGroups() : this.uiData.getLinkages();
  }

  private channels(devices: readonly Readonly<DeviceRecord>[]): Equipment[] {
    const channels = devices.flatMap(rules.channelsOf);
    this.uiData.updateTouchPanelLightsName(channels);
    return channels;
  }

  /**
   * The record's own name is no clash, so saving it unchanged passes. Neither is a name for which
   * `isTried` answers true for this page.
   */
  private isTaken(name: string): boolean {
    return (
      this.all().some((other) => other.name === name && other.id !== this.id()) &&
      !this.writes.isTried(this, { name })
    );
  }

  /**
   * Gives the key of the first fault, or undefined. It expects a trimmed name: one made of spaces
   * would otherwise pass as not empty.
   */
  private faultOf({ name, members }: Form): string | undefined {
    if (!this.id() && this.all().length >= this.about.max) return this.about.tooMany;
    if (!name) return 'no_linkage_name';
    if (this.common.isHasSpecialChar(name)) return 'name_input_special_char';
    if (this.isTaken(name)) return 'linkage_name_repeat';
    return members.length < 2 ? 'too_few_members' : undefined;
  }
}

/**
 * Only a missing `enable` becomes 1; a stored 0 stays 0.
 */
const formOf = (stored: LinkageRecord): Form => ({
  id: stored.id,
  name: stored.name ?? '',
  members: rules.membersOf(stored),
  enable: stored.enable ?? 1,
});

/**
 * Leaves out `id` and `enable`, and the order and names of the members.
 */
const isSame = (one: Form, other: Form) =>
  one.name === other.name && rules.areSame(one.members, other.members);
