import { Injectable, inject } from '@angular/core';
import { channelIcons } from '../../utils/device-icon-util';
import { isEqual } from '../../utils/is-equal';
import { layOver } from '../../utils/lay-over';
import { Queues } from '../../utils/queue';
import { Visit } from '../../utils/visit';
import { HttpApiService } from '../api/http-api.service';
import type { TextCode } from '../custom-toast.service';
import { getGatewayType } from '../device/type-lists';
import { HomeService } from '../home.service';
import type { DeviceRecord } from '../model/device';
import type { Sent } from '../writes/records';
import { within } from '../writes/settle';
import { Writes } from '../writes/writes';
import { HOME_MODEL } from './home-model.token';
import { getIRDevices } from './infrared';
import { RoomLoader } from './room-loader';

export type Description = Partial<Pick<DeviceRecord, 'name' | 'icon'>>;

/** Makes it of the device as it is now; nothing when that can't be done. */
export type Describe = (now: DeviceRecord) => Description | undefined;

const TRIES = 3;
const LOOK_MS = 4000;

/**
 * What the cloud keeps of a device: its room, and there its name and icon. One change after the other, each made
 * on a fresh read: the cloud takes name and icon only together, and a list of channels or remotes only whole.
 * All calls answer why not.
 */
@Injectable({ providedIn: 'root' })
export class DevicePlaces {
  private readonly api = inject(HttpApiService);
  private readonly home = inject(HomeService);
  private readonly model = inject(HOME_MODEL);
  private readonly rooms = inject(RoomLoader);
  private readonly writes = inject(Writes);
  private readonly queues = new Queues();

  /** @param change is made again where another phone, which wrote at the same moment, has undone it */
  describe(id: string, change: Describe): Promise<TextCode | undefined> {
    return this.inTurn(id, async (homeId) => {
      for (let tries = 0; tries < TRIES; tries++) {
        const now = this.home.getDeviceById(id);
        const roomId = this.roomOf(id);
        if (now && !roomId) return 'bind_device_to_room_first';
        const changed = now && change(now);
        if (!changed || !roomId) return 2009;

        const { name = '', icon = '' } = { ...now, ...changed };
        const call = changed.icon === undefined ? 'renameDeviceInRoom' : 'setDeviceIconInRoom';
        const sent = this.api[call](homeId, roomId, id, getGatewayType(now.type), icon, name);
        const failure = await this.send(homeId, sent, () => {
          const { names, icons } = this.model.descriptions;
          return names[id] === name && icons[id] === icon;
        });
        if (failure || homeId !== this.home.getHomeId()) return failure;
        const isRead = await within(this.rooms.read(homeId), LOOK_MS);
        if (homeId !== this.home.getHomeId()) return undefined;
        if (!isRead) {
          // It is stored all the same.
          const { names, icons } = this.model.descriptions;
          this.model.descriptions = {
            names: { ...names, [id]: name },
            icons: { ...icons, [id]: icon },
          };
        }
        const stored = this.home.getDeviceById(id);
        if (!stored || !isUndone(now, { name, icon }, stored)) return undefined;
      }
      return 2009;
    });
  }

  /** @param described what a device that is in no room yet takes along */
  move(
    { id, type: deviceType }: Pick<DeviceRecord, 'id' | 'type'>,
    target: string,
    { name: deviceName = '', icon = '' }: Description = {},
  ): Promise<TextCode | undefined> {
    return this.inTurn(id, async (homeId) => {
      const source = this.roomOf(id);
      if (source === target) return undefined;
      const type = getGatewayType(deviceType);
      const sent = source
        ? this.api.moveDeviceToAnotherRoom(homeId, source, target, type, id)
        : this.api.createDeviceInRoom({
            homeId,
            roomId: target,
            deviceId: id,
            type,
            icon,
            deviceName,
          });
      const isThere = () => this.roomOf(id) === target;
      const failure = await this.send(homeId, sent, isThere, 2009);
      if (!failure) await this.rooms.read(homeId);
      return failure;
    });
  }

  /** A sub-gateway has a room, too, and is no device of the lists. */
  private roomOf(id: string): string | undefined {
    return this.model.rooms.find(({ devlists }) => devlists.includes(id))?.id;
  }

  private inTurn(id: string, change: (homeId: string) => Promise<TextCode | undefined>) {
    const homeId = this.home.getHomeId() ?? '';
    return this.queues.run(id, async () =>
      (await this.rooms.read(homeId)) ? change(homeId) : 1100,
    );
  }

  /** @param refusal what the user hears in place of the cloud's own code */
  private async send(homeId: string, sent: Sent, isShown: () => boolean, refusal?: TextCode) {
    const isDone = async () => ((await this.rooms.read(homeId)) ? isShown() : undefined);
    let fault: TextCode = 2009;
    const isWritten = await this.writes.send(new Visit(), 'edit', sent, isDone, {
      notice: false,
      errors: (failure) => (failure === 'unknown' ? undefined : refusal),
      say: (code) => (fault = code),
    });
    return isWritten ? undefined : fault;
  }
}

/** What people change one by one: the name, the icon, and in it each channel or remote. */
const partsOf = ({ name, icon }: Description): Record<string, unknown> => ({
  name,
  icon,
  ...channelIcons(icon),
  ...Object.fromEntries(getIRDevices({ icon }).map((remote) => [remote.id, remote])),
});

/**
 * Whether a part that was changed is as it was before: another phone has written what it had read then. Anything
 * else there is what somebody has chosen later, and holds.
 */
function isUndone(before: Description, written: Description, stored: Description): boolean {
  const [was, is, now] = [before, written, stored].map(partsOf);
  return Object.keys({ ...was, ...is }).some(
    (part) =>
      !isEqual(was[part], is[part]) && isEqual(layOver(is[part], was[part], now[part]), now[part]),
  );
}
