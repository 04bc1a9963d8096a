import { Injectable, inject } from '@angular/core';
import { isRecord } from '../../utils/shape';
import { Visit } from '../../utils/visit';
import { CustomToastService, type TextCode } from '../custom-toast.service';
import { type Describe, DevicePlaces } from '../home/device-places';
import { getIRDevices, withRemote } from '../home/infrared';
import type { DeviceRecord } from '../model/device';
import type { KeysChange } from './learned-keys';

/** Writes a hub's list of remotes, which is its icon. */
@Injectable({ providedIn: 'root' })
export class RemoteStore {
  private readonly places = inject(DevicePlaces);
  private readonly toast = inject(CustomToastService);

  /** Answers why not. */
  updateIRDevicesInRoom(hubId: string, change: Describe): Promise<TextCode | undefined> {
    return this.places.describe(hubId, change);
  }

  /** The same under the waiting notice. A failure is told also when the page was left meanwhile. */
  async save(visit: Visit, hubId: string, change: Describe): Promise<boolean> {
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
}
