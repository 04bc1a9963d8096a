import { Injectable, inject } from '@angular/core';
import type { Visit } from '../utils/visit';
import { CustomToastService, type TextCode } from './custom-toast.service';
import { HomeService } from './home.service';
import type { Describe } from './home/device-places';
import { getIRDevices, hasRoomFor, movedHub, remoteId, withRemote } from './home/infrared';
import { type Asker, CodeLibrary } from './infrared/code-library';
import { HubKeys } from './infrared/hub-keys';
import { type IrCodeSet, getPayload, stateKeys } from './infrared/key-payload';
import { RemoteStore } from './infrared/remote-store';
import { RemoteUsers } from './infrared/remote-users';
import { SentStates } from './infrared/sent-states';
import { DeviceTimers } from './intelligent/device-timers';
import { lacksInfraredCode } from './intelligent/stored-form';
import type { DeviceRecord, NewIds } from './model/device';
import type { SceneStep } from './model/scene';
import { NavigatorService } from './navigator/navigator.service';
import { References } from './references';

/** What is known of a remote before it is added. */
export type NewRemote = Pick<DeviceRecord, 'type' | 'name' | 'command'> &
  Pick<DeviceRecord, 'typeId' | 'brandId' | 'brandName'> & { irDeviceId: string; rid: string };

/** Infrared remotes: their codes, their hubs' keys, and their lists. docs/infrared.md tells how they meet. */
@Injectable({ providedIn: 'root' })
export class InfraredService {
  readonly library = inject(CodeLibrary);
  readonly keys = inject(HubKeys);
  readonly remotes = inject(RemoteStore);
  readonly users = inject(RemoteUsers);

  private readonly home = inject(HomeService);
  private readonly navigator = inject(NavigatorService);
  private readonly references = inject(References);
  private readonly sentStates = inject(SentStates);
  private readonly timers = inject(DeviceTimers);
  private readonly toast = inject(CustomToastService);

  getCodeList(id?: string, rid?: string, asker?: Asker): Promise<IrCodeSet[] | undefined> {
    return this.library.getCodeList(id, rid, asker);
  }

  /**
   * The actions, each remote's with the code for its state; nothing when one of those can't be had.
   * @param isExact takes no key that leaves the swing out
   */
  async withCodes(
    actions: readonly SceneStep[],
    { isExact = false } = {},
  ): Promise<SceneStep[] | undefined> {
    const coded = [...actions];
    for (const [place, action] of actions.entries()) {
      if (!lacksInfraredCode(action)) continue;
      const { device = {}, payload: state } = action;
      // One that the library doesn't know has no codes there.
      const codes = device.id && device.rid ? await this.getCodeList(device.id, device.rid) : [];
      if (!codes) return undefined;
      const [key, substitute] = stateKeys(device, state);
      const sent = getPayload(device, codes[0], key, isExact ? undefined : substitute);
      if (!sent) return void this.toast.showModuleErrorToast('infrared', 10001);
      coded[place] = { ...action, infraredCode: { state, sent } };
    }
    return coded;
  }

  /** Whether the hub's list can take it. When not, the user has heard so. */
  hasRoomFor(toAdd: NewRemote): boolean {
    const hub = this.home.getDeviceById(toAdd.irDeviceId);
    const hasRoom = hasRoomFor(hub ?? {}, this.recordOf(toAdd));
    if (!hasRoom) this.toast.showAlertErrorToast('ir_icon_length_limit');
    return hasRoom;
  }

  /**
   * A new remote goes on to be named, and is stored there.
   * @param deviceId the remote that gets these codes instead; its panel is opened anew
   */
  addIRDevices(visit: Visit, toAdd: NewRemote, deviceId = ''): void {
    const twin = getIRDevices(this.home.getDeviceById(toAdd.irDeviceId)).find(
      ({ id, rid }) => String(rid) === toAdd.rid && id !== deviceId,
    );
    // Its room is part of its id, and the hub may have moved since.
    const remote = this.recordOf(toAdd, twin?.roomId);
    const goOn = () => {
      if (visit.closed) return;
      if (deviceId) void this.replace(visit, deviceId, remote);
      else this.toDeviceConfigPage(remote);
    };
    if (twin) this.showSameIrdeviceWarning(goOn);
    else if (deviceId || this.hasRoomFor(toAdd)) goOn();
  }

  private recordOf(toAdd: NewRemote, room?: string): DeviceRecord {
    const roomId = room ?? this.home.getDeviceRoomId(toAdd.irDeviceId) ?? '';
    return { roomId, alive: 1, ...toAdd, id: remoteId(toAdd.rid, roomId), payload: {} };
  }

  private async replace(visit: Visit, deviceId: string, remote: DeviceRecord): Promise<void> {
    const before = this.home.getDeviceById(deviceId);
    if (!before) return this.toast.showErrorToast(2009);
    const wait = this.toast.waitDuring(visit);
    const change = (hub: DeviceRecord) => {
      const old = getIRDevices(hub).find(({ id }) => id === deviceId);
      const named = { ...remote, name: old?.name, icon: old?.icon };
      return old && { icon: withRemote(hub, named, false, deviceId) };
    };
    const store = () => this.store(remote, change);
    const fault = await this.users.moveTimers(before, remote, store);
    wait.unsubscribe();
    if (fault) return this.toast.showErrorToast(fault);
    this.users.follow(before, remote);
    // The home has the old one no more: its panel can't wait for the stars.
    void this.renumber(new Map([[deviceId, remote.id]]));
    if (visit.closed) return;
    this.navigator.freshCurrtentPage('', { isTestRC: false, deviceId: remote.id });
  }

  /** Puts a remote into its hub's list, with an id that no other hub has. Answers why not. */
  async store(
    remote: DeviceRecord,
    change: Describe = (hub) => ({ icon: withRemote(hub, remote) }),
  ): Promise<TextCode | undefined> {
    const { id, irDeviceId = '' } = remote;
    const holdsId = (hub: DeviceRecord) => getIRDevices(hub).some((other) => other.id === id);
    const other = this.home
      .getDevicesOfType('IRControl')
      .find((hub) => hub.id !== irDeviceId && holdsId(hub));
    // It was in this room once, and its remotes couldn't follow it.
    const fault = other && (await this.followHub(other.id));
    return fault ?? this.remotes.updateIRDevicesInRoom(irDeviceId, change);
  }

  /**
   * After a hub has moved: its room is part of its remotes' ids, and the next hub in the old room could have one
   * of the same. Answers why they stay as they are.
   */
  async followHub(hubId: string): Promise<TextCode | undefined> {
    if (!getIRDevices(this.home.getDeviceById(hubId)).length) return undefined;
    const ids = new Map<string, string>();
    const fault = await this.remotes.updateIRDevicesInRoom(hubId, (hub) => {
      const roomId = this.home.getDeviceRoomId(hubId) ?? '';
      const icon = movedHub(hub, roomId, this.home.getDevicesOfType('IRControl'));
      const moved = getIRDevices({ icon });
      getIRDevices(hub).forEach(({ id }, place) => ids.set(id, moved[place].id));
      return icon ? { icon } : undefined;
    });
    if (!fault) await this.renumber(ids);
    return fault;
  }

  private async renumber(ids: NewIds): Promise<void> {
    if ([...ids].every(([before, now]) => before === now)) return;
    this.sentStates.move(ids);
    await this.references.devicesRenumbered(ids);
  }

  /** Its timers go first: without it, nobody could end them. Answers why it is still there. */
  async deleteRemote(remote: DeviceRecord): Promise<TextCode | undefined> {
    const change = (hub: DeviceRecord) => {
      const held = getIRDevices(hub);
      // Another phone may have moved the hub, which gives its remotes new ids. Two may have the same codes.
      const now =
        held.find(({ id }) => id === remote.id) ??
        held.find(({ rid, name }) => rid === remote.rid && name === remote.name);
      return { icon: withRemote(hub, now ?? remote, true) };
    };
    const fault =
      (await this.timers.deleteOf(remote)) ??
      (await this.remotes.updateIRDevicesInRoom(remote.irDeviceId ?? '', change));
    if (!fault) this.references.deviceGone(remote);
    return fault;
  }

  private showSameIrdeviceWarning(handler: () => void): void {
    this.toast.showAlertDialog(
      '',
      'alert.same_irdevice_warning',
      { text: 'alert.confirm', handler },
      { text: 'alert.cancel', role: 'cancel' },
    );
  }

  private toDeviceConfigPage(device: DeviceRecord): void {
    const { rid: id, type, irDeviceId = '', name } = device;
    const roomId = this.home.getDeviceRoomId(irDeviceId);
    const params = { id, roomId, type, device, irDeviceId, name };
    this.navigator.open('/device/device-detail-wifi', params);
  }
}
