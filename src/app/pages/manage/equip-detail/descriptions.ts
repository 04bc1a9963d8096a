import { Injectable, inject } from '@angular/core';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { getGatewayType } from '../../../service/device/type-lists';
import { HomeService } from '../../../service/home.service';
import { HOME_MODEL } from '../../../service/home/home-model.token';
import { RoomLoader } from '../../../service/home/room-loader';
import { type HubChange, RemoteStore } from '../../../service/infrared/remote-store';
import type { DeviceRecord } from '../../../service/model/device';
import type { Sent } from '../../../service/writes/records';
import { Writes } from '../../../service/writes/writes';
import { Visit } from '../../../utils/visit';
import { GatewayDescriptions } from './gateway-descriptions';
import { ShownDevice } from './shown-device';

export type Description = Partial<Pick<DeviceRecord, 'name' | 'icon'>>;

/** How a change ends. */
export interface Outcomes {
  /** For one that is made in the background: no notice is shown, and this runs in any case, with the failure. */
  tell?(failure?: TextCode): void;
  // These don't run once the page was left.
  done?(): void;
  /** Runs after the user has been told. */
  failed?(): void;
}

interface Request {
  sent: Sent;
  /** By the rooms as they are read then. */
  isDone(): boolean;
}

/** What the cloud keeps of a device, or an installer's gateway: its room, and there its name and icon. */
@Injectable()
export class Descriptions {
  private readonly api = inject(HttpApiService);
  private readonly gateway = inject(GatewayDescriptions);
  private readonly home = inject(HomeService);
  private readonly model = inject(HOME_MODEL);
  private readonly remotes = inject(RemoteStore);
  private readonly rooms = inject(RoomLoader);
  private readonly shown = inject(ShownDevice);
  private readonly toast = inject(CustomToastService);
  private readonly writes = inject(Writes);

  /**
   * The cloud takes name and icon only together, and a list of channels only whole: so they
   * are read first, and `change` is made of what is there now.
   */
  save(id: string, change: (now: DeviceRecord) => Description, outcomes: Outcomes): void {
    if (!this.shown.isNormalMode()) return this.gateway.save(change, outcomes);
    if (this.home.getDeviceById(id)?.type === 'IRControl')
      return this.saveHub(id, change, outcomes);
    this.write(outcomes, () => {
      const now = this.home.getDeviceById(id);
      const roomId = this.home.getDeviceRoomId(id);
      if (!now) return 2009;
      if (!roomId) return 'bind_device_to_room_first';
      const { name = '', icon = '' } = { ...now, ...change(now) };
      const { homeId } = this.shown;
      const link = getGatewayType(now.type);
      return {
        sent: this.api.renameDeviceInRoom(homeId, roomId, id, link, icon, name),
        isDone: () => {
          const { names, icons } = this.model.descriptions;
          return names[id] === name && icons[id] === icon;
        },
      };
    });
  }

  /** An infrared hub's icon is the list of its remotes, which other pages change, too. */
  saveHub(id: string, change: HubChange, outcomes: Outcomes): void {
    const end = this.begin(outcomes);
    void this.remotes.updateIRDevicesInRoom(id, change).then(end);
  }

  /** Puts the page's device into the room; one that is in none yet takes this description along. */
  move(target: string, { name = '', icon = '' }: Description): void {
    if (!this.shown.isNormalMode()) return void this.gateway.move(target);
    const { id, type } = this.shown.device();
    const { homeId } = this.shown;
    const link = getGatewayType(type);
    const request = () => {
      const source = this.shown.roomId();
      const sent = source
        ? this.api.moveDeviceToAnotherRoom(homeId, source, target, link, id)
        : this.api.createDeviceInRoom({
            ...{ homeId, roomId: target, type: link, icon },
            ...{ deviceId: id, deviceName: name },
          });
      return { sent, isDone: () => this.home.getDeviceRoomId(id) === target };
    };
    this.write({}, request, 2009);
  }

  /** Puts up the waiting notice. What it returns ends it, with the failure if there was one. */
  private begin({ tell, done, failed }: Outcomes): (failure?: TextCode) => void {
    if (tell) return tell;
    const end = this.shown.startWait();
    return (failure) =>
      end(() => {
        if (failure === undefined) return done?.();
        this.toast.showErrorToast(failure);
        failed?.();
      });
  }

  /** @param refusal what the user hears in place of the cloud's own code */
  private write(outcomes: Outcomes, request: () => Request | TextCode, refusal?: TextCode): void {
    const { homeId } = this.shown;
    const end = this.begin(outcomes);
    // The change is made, whether or not the rooms can be read again.
    const succeed = () => end();
    const send = async () => {
      const asked = request();
      if (typeof asked !== 'object') return end(asked);
      const isDone = async () => ((await this.rooms.read(homeId)) ? asked.isDone() : undefined);
      let fault: TextCode = 2009;
      const isWritten = await this.writes.send(new Visit(), 'edit', asked.sent, isDone, {
        notice: false,
        errors: (failure) => (failure === 'unknown' ? undefined : refusal),
        say: (code) => (fault = code),
      });
      if (isWritten) this.home.updateRoomsFromCloud(homeId, succeed, succeed);
      else end(fault);
    };
    this.home.updateRoomsFromCloud(
      homeId,
      () => void send(),
      () => end(1100),
    );
  }
}
