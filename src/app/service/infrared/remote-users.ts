import { Injectable, inject } from '@angular/core';
import { isEqual } from '../../utils/is-equal';
import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import { Visit } from '../../utils/visit';
import { without } from '../../utils/without';
import { HttpApiService } from '../api/http-api.service';
import type { TextCode } from '../custom-toast.service';
import { HomeService } from '../home.service';
import { CloudLists } from '../intelligent/cloud-lists';
import { DeviceTimers, NO_GATEWAY } from '../intelligent/device-timers';
import { isAbout, storedActions, withActions } from '../intelligent/stored-actions';
import type { DeviceRecord } from '../model/device';
import type {
  CloudScene,
  GatewayAutomation,
  SceneAction,
  StepDevice,
  StepPayload,
} from '../model/scene';
import type { Records } from '../writes/records';
import { type Words, Writes } from '../writes/writes';
import { CodeLibrary } from './code-library';
import { type IrCodeSet, getPayload, stateKeys } from './key-payload';

type Change = (action: SceneAction) => SceneAction;

/**
 * Whatever sends for an infrared remote: the cloud's scenes and automations, and the gateway's timers. They hold
 * the code itself, and the remote's id. When one of these changes, they follow, and nothing else in them changes.
 */
@Injectable({ providedIn: 'root' })
export class RemoteUsers {
  private readonly api = inject(HttpApiService);
  private readonly cloud = inject(CloudLists);
  private readonly home = inject(HomeService);
  private readonly library = inject(CodeLibrary);
  private readonly timers = inject(DeviceTimers);
  private readonly writes = inject(Writes);

  private readonly scenes: Records<CloudScene> = {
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

  /** The remote has other codes, or one of its keys was repaired. */
  follow(before: DeviceRecord, now: DeviceRecord): void {
    this.changeAll(this.asNow(before, now));
  }

  /** A key that the hub has learned was learned anew. */
  followKey(hubId: string, before: string, selfcode: string): void {
    this.changeAll((action) =>
      action.id === hubId &&
      isRecord(action.payload) &&
      String(action.payload['selfcode']) === before
        ? { ...action, payload: { ...action.payload, selfcode } }
        : action,
    );
  }

  /**
   * No page shows the timers of a remote that isn't there. So they follow before it is stored, and go back if one
   * of them can't, or `store` answers why it failed.
   */
  async moveTimers(
    before: DeviceRecord,
    now: DeviceRecord,
    store: () => Promise<TextCode | undefined>,
  ): Promise<TextCode | undefined> {
    if (!(await this.timers.renew())) return NO_GATEWAY;
    const timers = this.timers.of(before);
    const follow = this.asNow(before, now);
    const fault =
      (await this.timers.changeAll(timers, (timer) => withActions(timer, follow))) ??
      (await store());
    if (fault) await this.timers.changeAll(timers, withActionsOf);
    return fault;
  }

  private changeAll(change: Change): void {
    const words = { errors: () => 'key_in_scene' };
    void this.change(this.scenes, change, words);
    void this.change(this.timers, change, words);
  }

  private async change<Stored extends { id: string; action?: string }>(
    records: Records<Stored>,
    change: Change,
    words: Words<Stored>,
  ): Promise<void> {
    const follow = (stored: Stored) => withActions(stored, change);
    await records.renew();
    for (const stored of records.list().filter((each) => follow(each) !== each)) {
      await this.writes.change(new Visit(), records, stored.id, follow, {
        notice: false,
        ...words,
      });
    }
  }

  private asNow(before: DeviceRecord, now: DeviceRecord): Change {
    const [codes] = this.library.knownCodeList(now.rid);
    return (action) => {
      if (!isAbout(action, before)) return action;
      const changed = withRemote(action, now, codes);
      return isEqual(changed, action) ? action : changed;
    };
  }
}

/** A gateway may write the same list in another way. */
const withActionsOf = (timer: GatewayAutomation, before: GatewayAutomation): GatewayAutomation =>
  isEqual(storedActions(timer.action), storedActions(before.action))
    ? timer
    : { ...timer, action: before.action };

/** By these an action knows its remote; each holds some of them. */
const KNOWN_BY = ['id', 'rid', 'typeId', 'brandId', 'brandName', 'command'] as const;

function withRemote(action: SceneAction, now: DeviceRecord, codes?: IrCodeSet): SceneAction {
  const device: StepDevice = { ...action.device };
  const own = KNOWN_BY.filter((field) => field in device).map((field) => [field, now[field]]);
  const payload = isRecord(action.payload) ? action.payload : {};
  // A manual scene keeps the chosen state beside the code.
  const chosen = isRecord(payload['device']) ? payload['device'] : device;
  const state = chosen['payload'] as StepPayload | undefined;
  const isKnown = !!state || now.type !== 'a_c';
  const sent = isKnown && getPayload(now, codes, ...stateKeys(now, state));
  return {
    ...action,
    payload: sent ? { ...without(payload, 'code', 'selfcode'), ...sent } : action.payload,
    device: { ...device, ...Object.fromEntries(own) },
  };
}
