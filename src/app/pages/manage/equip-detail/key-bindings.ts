import { Injectable, computed, inject, signal } from '@angular/core';
import { firstValueFrom, merge, switchMap } from 'rxjs';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { keyCount } from '../../../service/device/channels';
import { isSpsDevice } from '../../../service/device/type-lists';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import type { PerChannel } from '../../../service/model/device';
import { type Result, isFresh } from '../../../service/model/result';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { Writes } from '../../../service/writes/writes';
import { Visit } from '../../../utils/visit';
import { identityOf } from './channel-tiles';
import { ShownDevice } from './shown-device';

/** What a key switches or runs. */
export interface KeyTarget {
  type: string;
  name?: string;
  icon?: string;
  roomName?: string;
}

type Channels = PerChannel<{ deviceId: string; deviceElement: number }[]>;

/** The cloud answers before the smart socket has told the switch. */
const UNBIND_MS = 2000;

/** The keys of auxiliary switches, which know their targets, and of free-location ones, for which the cloud does. */
@Injectable()
export class KeyBindings {
  private readonly api = inject(CmdApiService);
  private readonly cloud = inject(HttpApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly navigator = inject(NavigatorService);
  private readonly shown = inject(ShownDevice);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);
  private readonly writes = inject(Writes);

  private readonly inCloud = signal<Channels | undefined>(undefined);
  /** The bound keys show the mark that frees them. */
  readonly auxiliaryDelete = signal(false);
  /** The cloud hasn't told yet: no key is known to be free. */
  readonly isLoading = computed(() => isSpsDevice(this.shown.device().type) && !this.inCloud());
  /** Nothing for a free key, and for one whose target is gone. */
  readonly keys = computed(() => {
    const { type } = this.shown.device();
    return Array.from({ length: keyCount(type) }, (_, index) =>
      isSpsDevice(type) ? this.boundInCloud(index + 1) : this.boundInDevice(index + 1),
    );
  });

  onEnter(): void {
    this.auxiliaryDelete.set(false);
    const device = this.shown.device();
    if (identityOf(device) !== 'keys' || !isSpsDevice(device.type)) return;
    this.load();
    const changes = merge(this.commands.reportsOf(device.id), this.knowledge.reloaded);
    const news = changes.pipe(switchMap(() => this.read()));
    this.shown.visit.add(news.subscribe((reply) => isFresh(reply) && this.take(reply)));
  }

  /** @param index from 0 */
  onBindDevice(index: number): void {
    if (!this.shown.canDeviceEdit()) return;
    const deviceId = this.shown.device().id;
    if (this.keys()[index]) this.auxiliaryDelete.set(true);
    else this.navigator.open('/manage/bind-device', { deviceId, index: index + 1 });
  }

  onUnbindDevice(index: number): void {
    if (!this.shown.canDeviceEdit()) return;
    const key = index + 1;
    const { id, type, payload } = this.shown.device();
    if (isSpsDevice(type)) return void this.unbindInCloud(id, key);
    const unbound = (entry?: object) => ({ [key]: { ...entry, action: 'Unbind' } });
    const change =
      this.keys()[index]?.type === 'scene'
        ? { sceneBind: unbound(payload?.sceneBind?.[key]) }
        : unbound(payload?.[key]);
    this.commands.confirm(this.shown.visit, {
      send: () => this.api.configDevicePayload(id, type, change),
      effect: this.commands.until(() => !this.keys()[index]),
      look: this.shown.look,
      error: 'unbind_single_error',
      done: () => this.auxiliaryDelete.set(false),
    });
  }

  private async unbindInCloud(id: string, key: number): Promise<void> {
    const { visit, homeId } = this.shown;
    const end = this.shown.startWait();
    const request = this.cloud.unbindDevicesForBleFreeLocation(homeId, id, key);
    const isFree = async () => {
      const reply = await firstValueFrom(this.cloud.getBleFreeLocationBindDevices(homeId, id));
      return isFresh(reply) ? !reply.body[key]?.length : undefined;
    };
    let fault: TextCode = 'unbind_single_error';
    const isUnbound = await this.writes.send(new Visit(), 'delete', request, isFree, {
      notice: false,
      errors: (failure) => (failure === 'unknown' ? undefined : fault),
      say: (code) => (fault = code),
    });
    if (!isUnbound) return end(() => this.toast.showErrorToast(fault));
    this.auxiliaryDelete.set(false);
    visit.after(UNBIND_MS, () => {
      this.inCloud.update((keys) => ({ ...keys, [key]: [] }));
      end(() => this.load());
    });
  }

  private load(): void {
    const loading = this.toast.waitFor(this.read(), { canLeave: true }).subscribe((reply) => {
      if (!this.take(reply)) this.toast.showErrorToast(reply?.code ?? 1109);
    });
    this.shown.visit.add(loading);
  }

  private read() {
    return this.cloud.getBleFreeLocationBindDevices(this.shown.homeId, this.shown.device().id);
  }

  /** A reply that tells nothing leaves the keys as they are known. */
  private take(reply: Result<Channels> | null): boolean {
    if (reply?.code !== 200) return false;
    this.inCloud.set(reply.body);
    return true;
  }

  /** A key may switch several channels: it is called after all, and looks like the last. */
  private boundInCloud(key: number): KeyTarget | undefined {
    const [first, ...others] = (this.inCloud()?.[key] ?? []).map(({ deviceId, deviceElement }) =>
      this.uiData.getBleDeviceInfo(deviceId, deviceElement),
    );
    if (!first) return undefined;
    const all = [first, ...others.filter((target) => !!target)];
    return { ...first, name: all.map(({ name }) => name).join(), icon: all.at(-1)?.icon };
  }

  private boundInDevice(key: number): KeyTarget | undefined {
    const { payload } = this.shown.device();
    const sceneId = payload?.sceneBind?.[key]?.sceneId;
    if (sceneId) return this.uiData.getAuxSceneDeviceInfo(sceneId);
    const address = payload?.[key]?.bindDstAddr;
    return address
      ? this.uiData.getAuxSwithDeviceInfo(payload, String(address), key - 1)
      : undefined;
  }
}
