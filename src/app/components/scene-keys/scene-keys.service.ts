import { Injectable, inject } from '@angular/core';
import { type Observable, map } from 'rxjs';
import { HttpApiService } from '../../service/api/http-api.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { keyCount } from '../../service/device/channels';
import { HomeService } from '../../service/home.service';
import { IntelligentService } from '../../service/intelligent.service';
import type { DeviceRecord } from '../../service/model/device';
import type { Result } from '../../service/model/result';
import type { EditingScene } from '../../service/model/scene';

/** A key that runs one of the home's manual scenes. */
export interface SceneKey {
  /** The key's number in the cloud and on the device. */
  readonly element: number;
  /** Absent when the key is free, also because its scene was deleted. */
  readonly scene?: EditingScene;
}

type Device = Pick<DeviceRecord, 'id' | 'type'>;

/** Its first element is the light itself. */
const isDimmer = ({ type }: Device): boolean => type === 'Dimmer_Switch_1gang';

export function keyElements(device: Device): number[] {
  if (isDimmer(device)) return [2, 3];
  return Array.from({ length: keyCount(device.type) }, (_, index) => index + 1);
}

/** Which scenes the keys of scene switches, of the scene controller and of dimmers run: the cloud knows. */
@Injectable({ providedIn: 'root' })
export class SceneKeysService {
  private readonly api = inject(HttpApiService);
  private readonly home = inject(HomeService);
  private readonly intelligent = inject(IntelligentService);
  private readonly toast = inject(CustomToastService);

  /** All keys of the device, in their order; none when the cloud doesn't answer, which the user hears. */
  load(device: Device): Observable<readonly SceneKey[]> {
    return isDimmer(device)
      ? this.read(
          device,
          this.api.getDimmerSwitchSceneList(this.homeId, device.id),
          ({ sceneBindConfigs }, key) =>
            sceneBindConfigs.find(({ element }) => element === key)?.sceneId,
        )
      : this.read(
          device,
          this.api.getSceneSwitchList(this.homeId, device.id),
          (bound, key) => bound[key]?.autoId,
        );
  }

  /** Whether the key runs the scene from now on; if not, the user has heard why. */
  bind(device: Device, element: number, sceneId: string): Observable<boolean> {
    const reply = isDimmer(device)
      ? this.api.bindDimmerSwitchScene(this.homeId, sceneId, device.id, element)
      : this.api.bindSceneSwitch(this.homeId, sceneId, device.id, element);
    return this.toast.waitFor(reply).pipe(map((answer) => this.isDone(answer)));
  }

  unbind(device: Device, element: number): Observable<boolean> {
    const reply = isDimmer(device)
      ? this.api.unbindDimmerSwitchScene(this.homeId, device.id, element)
      : this.api.unbindSceneSwitch(this.homeId, device.id, element);
    return reply.pipe(map((answer) => this.isDone(answer)));
  }

  private get homeId(): string {
    return this.home.getHomeId() ?? '';
  }

  private read<Body>(
    device: Device,
    reply: Observable<Result<Body> | null>,
    sceneIdOf: (body: Body, element: number) => string | undefined,
  ): Observable<readonly SceneKey[]> {
    return this.toast.waitFor(reply).pipe(
      map((answer) => {
        if (!this.isDone(answer)) return [];
        const scenes = this.intelligent.getSceneList();
        return keyElements(device).map((element) => {
          const sceneId = sceneIdOf(answer.body, element);
          return { element, scene: scenes.find(({ id }) => id === sceneId) };
        });
      }),
    );
  }

  private isDone<Body>(reply: Result<Body> | null): reply is Result<Body> {
    if (reply?.code === 200) return true;
    this.toast.showErrorToast(reply?.code ?? 1109);
    return false;
  }
}
