import { Injectable, inject } from '@angular/core';
import { Observable, filter, firstValueFrom, map, switchMap } from 'rxjs';
import { HttpApiService } from '../../service/api/http-api.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { keyCount } from '../../service/device/channels';
import { HomeService } from '../../service/home.service';
import { HomeKnowledge } from '../../service/home/home-knowledge';
import { IntelligentService } from '../../service/intelligent.service';
import type { DeviceRecord } from '../../service/model/device';
import { type Result, isFresh } from '../../service/model/result';
import type { EditingScene } from '../../service/model/scene';
import { TextService } from '../../service/text.service';
import type { Sent } from '../../service/writes/records';
import { Writes } from '../../service/writes/writes';
import { Visit } from '../../utils/visit';

/** A key as the cloud has it bound. */
export interface BoundKey {
  /** The key's number in the cloud and on the device. */
  readonly element: number;
  readonly sceneId?: string;
}

/** A key that runs one of the home's manual scenes. */
export interface SceneKey extends BoundKey {
  /** Absent when the key is free, also because its scene was deleted. */
  readonly scene?: Pick<EditingScene, 'id' | 'name' | 'icon'>;
}

type Device = Pick<DeviceRecord, 'id' | 'type'>;
type SceneOfKey = (element: number) => string | undefined;

/** Its first element is the light itself. */
const isDimmer = ({ type }: Device): boolean => type === 'Dimmer_Switch_1gang';

export function keyElements(device: Device): number[] {
  if (isDimmer(device)) return [2, 3];
  return Array.from({ length: keyCount(device.type) }, (_, index) => index + 1);
}

const boundKeys = (device: Device, sceneOf: SceneOfKey): readonly BoundKey[] =>
  keyElements(device).map((element) => ({ element, sceneId: sceneOf(element) }));

/** Which scenes the keys of scene switches, of the scene controller and of dimmers run: the cloud knows. */
@Injectable({ providedIn: 'root' })
export class SceneKeysService {
  private readonly api = inject(HttpApiService);
  private readonly home = inject(HomeService);
  private readonly intelligent = inject(IntelligentService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly writes = inject(Writes);

  /** All keys of the device, in their order; none when the cloud doesn't answer, which the user hears. */
  load(device: Device): Observable<readonly BoundKey[]> {
    return this.toast.waitFor(this.read(device), { canLeave: true }).pipe(
      map((answer) => {
        if (answer?.code !== 200) {
          this.toast.showErrorToast(answer?.code ?? 1109);
          return [];
        }
        return boundKeys(device, answer.body);
      }),
    );
  }

  /** The same, quietly, each time that the phone may have missed something. */
  news(device: Device): Observable<readonly BoundKey[]> {
    return this.knowledge.reloaded.pipe(
      switchMap(() => this.read(device)),
      filter(isFresh),
      map(({ body }) => boundKeys(device, body)),
    );
  }

  /** With their scenes. Live: one that another phone has just made is taken for a scene until it is known. */
  withScenes(keys: readonly BoundKey[]): SceneKey[] {
    const scenes = this.intelligent.getSceneList();
    const unknown = { name: this.texts.get('scene.manual'), icon: '' };
    return keys.map((key) => {
      const { sceneId: id } = key;
      const scene = scenes.find((each) => each.id === id);
      if (scene || !id || this.knowledge.isGone(id, 'scenes')) return { ...key, scene };
      return { ...key, scene: { ...unknown, id } };
    });
  }

  /** Whether the key runs the scene from now on; if not, the user has heard why. */
  bind(device: Device, element: number, sceneId: string): Observable<boolean> {
    const { api, homeId } = this;
    const request = isDimmer(device)
      ? api.bindDimmerSwitchScene({ homeId, deviceId: device.id, element, sceneId })
      : api.bindSceneSwitch(homeId, sceneId, device.id, element);
    return this.write(request, device, element, sceneId);
  }

  unbind(device: Device, element: number): Observable<boolean> {
    const request = isDimmer(device)
      ? this.api.unbindDimmerSwitchScene(this.homeId, device.id, element)
      : this.api.unbindSceneSwitch(this.homeId, device.id, element);
    return this.write(request, device, element);
  }

  private get homeId(): string {
    return this.home.getHomeId() ?? '';
  }

  private write(
    request: Sent,
    device: Device,
    element: number,
    sceneId?: string,
  ): Observable<boolean> {
    const isDone = async () => {
      const answer = await firstValueFrom(this.read(device));
      return isFresh(answer) ? (answer.body(element) || undefined) === sceneId : undefined;
    };
    return new Observable((receiver) => {
      const visit = new Visit();
      receiver.add(visit);
      void this.writes.send(visit, 'edit', request, isDone).then((done) => {
        receiver.next(done);
        receiver.complete();
      });
    });
  }

  private read(device: Device): Observable<Result<SceneOfKey> | null> {
    const { id } = device;
    if (!isDimmer(device)) {
      return this.api
        .getSceneSwitchList(this.homeId, id)
        .pipe(map((reply) => reply && { ...reply, body: (key) => reply.body[key]?.autoId }));
    }
    return this.api.getDimmerSwitchSceneList(this.homeId, id).pipe(
      map((reply) => {
        const sceneOf: SceneOfKey = (key) =>
          reply?.body.sceneBindConfigs.find(({ element }) => element === key)?.sceneId;
        return reply && { ...reply, body: sceneOf };
      }),
    );
  }
}
