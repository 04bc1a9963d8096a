import { Injectable, inject } from '@angular/core';
import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import { Visit } from '../../utils/visit';
import { HttpApiService } from '../api/http-api.service';
import { HomeService } from '../home.service';
import { CloudLists } from '../intelligent/cloud-lists';
import type { CloudScene, InfraredPayload } from '../model/scene';
import type { Records } from '../writes/records';
import { Writes } from '../writes/writes';

/**
 * Scenes and automations hold the code that a hub sends for them. When a key is learned anew, they would go on
 * sending the old one, or lose the key: so they get the new code, and nothing else in them changes.
 */
@Injectable({ providedIn: 'root' })
export class KeyUsers {
  private readonly api = inject(HttpApiService);
  private readonly cloud = inject(CloudLists);
  private readonly home = inject(HomeService);
  private readonly writes = inject(Writes);

  private readonly records: Records<CloudScene> = {
    kind: 'scene',
    list: () => this.cloud.all(),
    renew: () => this.cloud.renew(this.home.getHomeId()),
    edit: ({ enable = 1, icon, id, sceneName, sceneType, logic, ...lists }) => {
      const [action, validTime, trigger] = [lists.action, lists.validTime, lists.trigger].map(
        (text) => parseJson(text) || undefined,
      );
      const homeId = this.home.getHomeId() ?? '';
      const when = [sceneType, validTime, logic, trigger] as const;
      return this.api.editScene(enable, icon, homeId, id, sceneName, action, ...when);
    },
  };

  /**
   * @param before what the hub was sent for the key
   * @param selfcode the new code
   */
  follow(hubId: string, before: InfraredPayload | undefined, selfcode: string): void {
    if (!before) return;
    const change = (scene: CloudScene) => withCode(scene, hubId, before, selfcode);
    const errors = () => 'key_in_scene' as const;
    for (const scene of this.cloud.all().filter((each) => change(each) !== each)) {
      const words = { notice: false, errors } as const;
      void this.writes.change(new Visit(), this.records, scene.id, change, words);
    }
  }
}

/** The very same record when it doesn't send that code. */
function withCode(
  scene: CloudScene,
  hubId: string,
  before: InfraredPayload,
  selfcode: string,
): CloudScene {
  const actions = parseJson(scene.action);
  if (!Array.isArray(actions)) return scene;
  let isUser = false;
  const changed = actions.map((action: unknown) => {
    if (!isRecord(action) || action['id'] !== hubId || !isRecord(action['payload'])) return action;
    const { code, selfcode: learned, ...rest } = action['payload'];
    const isSame = before.selfcode
      ? String(learned) === String(before.selfcode)
      : code === before.code;
    if (!isSame) return action;
    isUser = true;
    return { ...action, payload: { ...rest, selfcode } };
  });
  return isUser ? { ...scene, action: JSON.stringify(changed) } : scene;
}
