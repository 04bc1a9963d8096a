import { Injectable, inject } from '@angular/core';
import { number, optional, record, type Shaped } from '../../utils/shape';
import { Visit } from '../../utils/visit';
import { CmdCustomEvent, CmdMassiveEvent, CmdMgrEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';
import { HomeService } from '../home.service';
import { LogService } from '../log.service';
import type { ReplyEvent } from '../model/reply-event';
import { CmdApiService } from './cmd-api.service';
import { ConfirmCommandService } from './confirm-command.service';
import { type QueryReply, listedIn } from './query-reply';

/** 1: the home shows the effect; 0: it didn't in time; -1: no transport took the command. */
export type Confirmation = 1 | 0 | -1;

/** How a caller sends the command in its own way; the answer tells whether it went out. */
type Sender = () => boolean;

/** An installation of many devices: whether one runs (1), and the seconds left. */
const massiveStatus = record({ status: optional(number), restTime: optional(number) });

/** What a gateway keeps, and what of it nobody has put there: the hub, its virtual node, the arming. */
const KEPT = {
  device: {
    topic: CmdMgrEvent.DeviceNewQueryRsp,
    counter: 'devicesNumber',
    builtIn: ['0000000000000000', 'VIRTSECURITYNODE'],
  },
  room: { topic: CmdMgrEvent.RoomQueryRsp, counter: 'roomsNumber', builtIn: [] },
  scene: { topic: CmdMgrEvent.SceneQueryRsp, counter: 'scenesNumber', builtIn: [] },
  automation: { topic: CmdMgrEvent.AutomationQueryRsp, counter: 'autosNumber', builtIn: ['999'] },
  linkage: { topic: CmdMgrEvent.LinkageQueryRsp, counter: 'linkageNumber', builtIn: [] },
} as const;
type Kind = keyof typeof KEPT;

/**
 * Sends commands whose effect must be seen, and tells whether the home came to show it.
 * A newer call of the same operation takes the place of the one before, whose promise fails with -1.
 */
@Injectable({ providedIn: 'root' })
export class CmdProxyService {
  private readonly api = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly home = inject(HomeService);
  private readonly bus = inject(EventBusService);
  private readonly log = inject(LogService);
  /** By operation: ends its last call, if that still waits. */
  private readonly replace = new Map<string, () => void>();
  private replies = new Visit();

  // How much the gateway keeps, by its last good reply; -1 while `getDevices` or `getRooms` waits for one.
  devicesNumber = 0;
  roomsNumber = 0;
  scenesNumber = 0;
  autosNumber = 0;
  linkageNumber = 0;
  /** Which queries the gateway has answered since the last check, with success or without. */
  allDataChecked: Record<Kind, boolean> = noneChecked();
  massiveStatusInfo: Shaped<typeof massiveStatus> | null = null;

  renameDevice(
    id: string,
    name: string,
    send: Sender = () => this.api.renameDevice(id, name),
  ): Promise<Confirmation> {
    const isDone = () => this.home.getDeviceById(id)?.name === name;
    return this.confirm('renameDevice', 20, send, isDone);
  }

  delDevice(id: string, send: Sender = () => this.api.delDevice(id)): Promise<Confirmation> {
    return this.confirm('delDevice', 10, send, () => !this.home.getDeviceById(id));
  }

  factoryResetDevice(
    id: string,
    send: Sender = () => this.api.factoryResetDevice(id),
  ): Promise<Confirmation> {
    return this.confirm('factoryResetDevice', 10, send, () => !this.home.getDeviceById(id));
  }

  /** @param name with the floor in front: "2-Kitchen" */
  addRoom(
    name: string,
    deviceIds: readonly string[] = [],
    send: Sender = () => this.api.addRoom(name, deviceIds),
  ): Promise<Confirmation> {
    return this.confirm('addRoom', 10, send, () => !!this.home.getRoomByName(name));
  }

  renameRoom(
    id: string,
    name: string,
    deviceIds: readonly string[] = [],
    send: Sender = () => this.api.editRoom(Number.parseInt(id, 10), name, deviceIds),
  ): Promise<Confirmation> {
    return this.confirm('renameRoom', 10, send, () => this.home.getRoomById(id)?.name === name);
  }

  /** Asks the gateway for all that it keeps. Needs `addEventListener`, and fills the numbers above. */
  checkGatewayData(): Promise<Confirmation> {
    const send = () => {
      this.allDataChecked = noneChecked();
      this.api.queryDevice();
      this.api.queryScene();
      this.api.queryAutomation();
      this.api.queryRoom();
      this.api.queryLinkage();
      return true;
    };
    const isDone = () => Object.values(this.allDataChecked).every(Boolean);
    return this.confirm('checkGatewayData', 30, send, isDone);
  }

  /** Asks whether the gateway is installing many devices; the answer lies in `massiveStatusInfo`. */
  async getMassiveStatus(): Promise<Confirmation> {
    this.massiveStatusInfo = null;
    this.devicesNumber = -1;
    const end = this.bus.subscribe(
      CmdMassiveEvent.DeviceInstallStatusRsp,
      ({ data: { error, data } }: ReplyEvent) => {
        if (error === 0 && data) this.massiveStatusInfo = massiveStatus(data);
      },
    );
    try {
      const send = () => this.api.massiveStatus();
      return await this.confirm('getMassiveStatus', 30, send, () => !!this.massiveStatusInfo);
    } finally {
      end();
    }
  }

  async getDevices(): Promise<Confirmation> {
    this.devicesNumber = -1;
    this.api.queryDevice();
    return 1;
  }

  async getRooms(): Promise<Confirmation> {
    this.roomsNumber = -1;
    this.api.queryRoom();
    return 1;
  }

  /** Counts what the gateway lists in its replies, until `removeEventListener`. */
  addEventListener(): void {
    this.removeEventListener();
    this.replies = new Visit();
    for (const kind of Object.keys(KEPT) as Kind[]) {
      const onReply = ({ data }: ReplyEvent<QueryReply>) => this.count(kind, data);
      this.replies.add(this.bus.subscribe(KEPT[kind].topic, onReply));
    }
  }

  removeEventListener(): void {
    this.replies.unsubscribe();
  }

  private confirm(
    operation: string,
    seconds: number,
    send: Sender,
    isDone: () => boolean,
  ): Promise<Confirmation> {
    this.replace.get(operation)?.();
    return new Promise((resolve, reject) => {
      const call = new Visit();
      this.replace.set(operation, () => {
        call.unsubscribe();
        reject(-1);
      });
      const command = { send, effect: this.commands.until(isDone), ms: seconds * 1000 };
      this.commands.wait(call, command, ({ failure }) => {
        this.log.log('CmdProxyService', operation, failure ?? 'done');
        resolve(failure === 'unsent' ? -1 : failure ? 0 : 1);
      });
    });
  }

  private count(kind: Kind, reply: QueryReply): void {
    const { error, payload } = reply;
    const { counter, builtIn } = KEPT[kind];
    this.allDataChecked[kind] = true;
    if (error !== 0) {
      this.log.warn('CmdProxyService: the gateway refused the query of', kind, error);
      return;
    }
    this[counter] = Object.entries(listedIn(kind, reply) ?? {}).filter(
      ([id, entry]) =>
        !(builtIn as readonly string[]).includes(id) && entry?.type !== 'SubGateway_COO',
    ).length;
    if (kind === 'room' && payload?.room) this.bus.publish(CmdCustomEvent.MqttGwConnected, true);
  }
}

const noneChecked = (): Record<Kind, boolean> => ({
  device: false,
  room: false,
  scene: false,
  automation: false,
  linkage: false,
});
