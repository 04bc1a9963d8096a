import { Injectable, inject } from '@angular/core';
import { Queue } from '../../utils/queue';
import { Visit } from '../../utils/visit';
import { HttpApiService } from '../api/http-api.service';
import { CustomToastService, type TextCode } from '../custom-toast.service';
import { HomeService } from '../home.service';
import { HOME_MODEL } from '../home/home-model.token';
import { getIRDevices, withRemote } from '../home/infrared';
import { RoomLoader } from '../home/room-loader';
import type { DeviceRecord } from '../model/device';
import { isRecord } from '../../utils/shape';
import { Writes } from '../writes/writes';
import type { KeysChange } from './learned-keys';

/** Makes the hub's new list (its `icon`) or name of the hub as it is now; nothing when that can't be done. */
export type HubChange = (
  hub: DeviceRecord,
) => Partial<Pick<DeviceRecord, 'name' | 'icon'>> | undefined;

/** The only one who writes a hub's list of remotes. The cloud takes it only whole, and together with the hub's name. */
@Injectable({ providedIn: 'root' })
export class RemoteStore {
  private readonly api = inject(HttpApiService);
  private readonly home = inject(HomeService);
  private readonly model = inject(HOME_MODEL);
  private readonly rooms = inject(RoomLoader);
  private readonly toast = inject(CustomToastService);
  private readonly writes = inject(Writes);
  private readonly queues = new Map<string, Queue>();

  /** One change after the other, each made of what the cloud has when its turn comes. Answers why not. */
  updateIRDevicesInRoom(hubId: string, change: HubChange): Promise<TextCode | undefined> {
    const homeId = this.home.getHomeId() ?? '';
    const queue = this.queues.get(hubId) ?? new Queue();
    this.queues.set(hubId, queue);
    return queue.run(() => this.write(homeId, hubId, change));
  }

  /** The same under the waiting notice. A failure is told also when the page was left meanwhile. */
  async save(visit: Visit, hubId: string, change: HubChange): Promise<boolean> {
    const wait = this.toast.waitDuring(visit);
    const failure = await this.updateIRDevicesInRoom(hubId, change);
    wait.unsubscribe();
    if (failure) this.toast.showErrorToast(failure);
    return !failure;
  }

  updateIRCommand(visit: Visit, remote: DeviceRecord, change: KeysChange): Promise<boolean> {
    return this.save(visit, remote.irDeviceId ?? '', (hub) => {
      const now = getIRDevices(hub).find(({ id }) => id === remote.id);
      const command = change(Array.isArray(now?.command) ? now.command.filter(isRecord) : []);
      return now && command && { icon: withRemote(hub, { ...now, command }) };
    });
  }

  private async write(
    homeId: string,
    hubId: string,
    change: HubChange,
  ): Promise<TextCode | undefined> {
    if (!(await this.rooms.read(homeId))) return 1100;
    const hub = this.home.getDeviceById(hubId);
    const roomId = this.home.getDeviceRoomId(hubId);
    if (hub && !roomId) return 'bind_device_to_room_first';
    const changed = hub && change(hub);
    if (!changed || !roomId) return 2009;

    const { name = '', icon = '' } = { ...hub, ...changed };
    const request = this.api.setDeviceIconInRoom(homeId, roomId, hubId, 'gateway', icon, name);
    const isStored = async () => {
      if (!(await this.rooms.read(homeId))) return undefined;
      const { names, icons } = this.model.descriptions;
      return names[hubId] === name && icons[hubId] === icon;
    };
    let fault: TextCode = 2009;
    const say = (code: TextCode) => (fault = code);
    const words = { notice: false, say } as const;
    if (!(await this.writes.send(new Visit(), 'edit', request, isStored, words))) return fault;
    if (homeId !== this.home.getHomeId()) return undefined;
    // It is stored, whether or not the rooms can be read again.
    const { names, icons } = this.model.descriptions;
    this.model.descriptions = {
      names: { ...names, [hubId]: name },
      icons: { ...icons, [hubId]: icon },
    };
    this.rooms.updateRoomsFromCloud(homeId);
    return undefined;
  }
}
