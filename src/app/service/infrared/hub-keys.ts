import { Injectable, inject } from '@angular/core';
import { Observable, first } from 'rxjs';
import { record, text } from '../../utils/shape';
import { Visit } from '../../utils/visit';
import { CmdApiService } from '../cmd/cmd-api.service';
import { ControlService, type Order } from '../cmd/control.service';
import { CustomToastService } from '../custom-toast.service';
import { CmdMgrEvent } from '../event/cmd-events';
import { EventBusService } from '../event/event-bus.service';
import { HomeService } from '../home.service';
import type { DeviceRecord } from '../model/device';
import type { ReplyEvent } from '../model/reply-event';
import type { InfraredPayload } from '../model/scene';
import { TextService } from '../text.service';
import { withRepairedKey } from './learned-keys';
import { RemoteStore } from './remote-store';
import { RemoteUsers } from './remote-users';

const HUB = 'IRControl';
const LEARNING_SECONDS = 60;
const NOTHING_SEEN = '17';
/** Until a hub that was called off has said that its time is over. */
const LAST_WORD_MS = 5_000;

const learningResult = record({ id: text, payload: record({ Id: text, Status: text }) });

export interface Learned {
  /** The id under which the hub keeps the code; empty when it has none. */
  id: string;
  /** The hub's time has run out. */
  isOver: boolean;
}

/** What a hub is told: to send a key, and to learn one from an appliance's own remote. */
@Injectable({ providedIn: 'root' })
export class HubKeys {
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly controls = inject(ControlService);
  private readonly home = inject(HomeService);
  private readonly store = inject(RemoteStore);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly users = inject(RemoteUsers);
  private repair = new Visit();
  private readonly calledOff = new Map<string, number>();

  /**
   * No answer is awaited. Like the next two: false when it failed at once, and the user has heard so.
   * @param order when another key is a control of its own, and what follows
   */
  sendCommand(hubId: string, payload: InfraredPayload, order: Partial<Order> = {}): boolean {
    const control = `${hubId} ${order.control ?? JSON.stringify(payload)}`;
    const send = () => this.api.controlDevicePayload(hubId, HUB, payload);
    return this.controls.send({ ...order, control, send });
  }

  activate(hubId: string, key: string): boolean {
    const send = () => this.api.configDevicePayload(hubId, HUB, { key });
    return this.controls.send({ control: hubId, send });
  }

  startLearning(hubId: string, left: () => void): boolean {
    const payload = { learn: LEARNING_SECONDS };
    const send = () => this.api.configDevicePayload(hubId, HUB, payload);
    return this.controls.send({ control: hubId, send, left });
  }

  /** A hub has no word for it: it is given one last second. */
  stopLearning(hubId: string): void {
    this.calledOff.set(hubId, Date.now());
    this.api.configDevicePayload(hubId, HUB, { learn: 1 });
  }

  /**
   * How the learning that is under way ends. Every phone of a home hears all its devices; some gateways
   * don't say which one answers.
   */
  resultsOf(hubId: string): Observable<Learned> {
    return new Observable((receiver) =>
      this.bus.subscribe(CmdMgrEvent.DeviceCfgResult, ({ data }: ReplyEvent) => {
        const { id, payload } = learningResult(data);
        if (id && id !== hubId) return;
        const isOver = payload.Status === NOTHING_SEEN && !this.isLastWord(hubId);
        if (payload.Id || isOver) receiver.next({ id: payload.Id, isOver });
      }),
    );
  }

  /** Learns a code in the place of one of the library's. One that comes too late is still taken. */
  repairKey(visit: Visit, remote: DeviceRecord, key: string): boolean {
    const hubId = remote.irDeviceId ?? '';
    this.repair.unsubscribe();
    const repair = (this.repair = new Visit());
    visit.add(repair);
    if (repair.closed) return false;
    return this.startLearning(hubId, () => this.awaitRepair(repair, visit, remote, key));
  }

  private awaitRepair(repair: Visit, visit: Visit, remote: DeviceRecord, key: string): void {
    if (repair.closed) return;
    const wait = this.toast.waitDuring(repair, {
      message: this.texts.get('infrared.learning'),
      canLeave: true,
    });
    const giveUp = () => {
      if (wait.closed) return;
      wait.unsubscribe();
      this.showLearningTimeout();
    };
    repair.after(LEARNING_SECONDS * 1000, giveUp);
    const onResult = ({ id, isOver }: Learned) => {
      if (isOver) giveUp();
      if (!id) return;
      repair.unsubscribe();
      void this.replace(visit, remote, key, id);
    };
    repair.add(
      this.resultsOf(remote.irDeviceId ?? '')
        .pipe(first())
        .subscribe(onResult),
    );
  }

  private async replace(
    visit: Visit,
    remote: DeviceRecord,
    key: string,
    id: string,
  ): Promise<void> {
    if (!(await this.store.updateIRCommand(visit, remote, withRepairedKey(id, key)))) return;
    this.users.follow(remote, this.home.getDeviceById(remote.id) ?? remote);
  }

  showLearningTimeout(): void {
    this.toast.showModuleErrorToast('infrared', 'learning_timeout');
  }

  /** The end of a learning that was called off may come when the next one has begun. */
  private isLastWord(hubId: string): boolean {
    return Date.now() - (this.calledOff.get(hubId) ?? 0) < LAST_WORD_MS;
  }

  /** For as long as the page is shown, the user hears when a gateway doesn't take a list of remotes. */
  addEventListener(visit: Visit): void {
    const onCfgDeviceIcon = ({ data }: ReplyEvent) => {
      if (data['error'] === 0) return;
      this.toast.showModuleErrorToast('infrared', 'infrared_device_save_failed');
    };
    visit.add(this.bus.subscribe(CmdMgrEvent.DeviceCfgIconRsp, onCfgDeviceIcon));
  }
}
