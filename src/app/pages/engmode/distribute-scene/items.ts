import { isNeedTransformDevice } from '../../../service/device/type-derivation';
import { isZigbeeDevice } from '../../../service/device/type-lists';
import {
  ALWAYS,
  formatUTCValidTime,
  getValidTimeScope,
} from '../../../service/intelligent/clock-time';
import { formatAutomation, formatScene } from '../../../service/intelligent/editing-form';
import { storedActions } from '../../../service/intelligent/stored-actions';
import { Surroundings } from '../../../service/intelligent/stored-steps';
import type { DeviceRecord } from '../../../service/model/device';
import type {
  BatchInstallProgress,
  DistributionSchedule,
  SetupGatewayState,
} from '../../../service/model/installation';
import type {
  CloudScene,
  EditingScene,
  SceneAction,
  SceneStep,
  SceneTrigger,
} from '../../../service/model/scene';
import type { TemplateScene, WorkingContent } from '../../../service/model/template';
import { isRecord, text } from '../../../utils/shape';
import { isScenePanel, keysOf, sceneOfKey } from '../wizard/key-bindings';

export type Planned = Pick<WorkingContent, 'devices' | 'scenes' | 'automation'>;

export interface Item {
  kind: 'scene' | 'automation';
  /** As screens show it, with the ids of the template. */
  shown: EditingScene;
}

/** A command that brings a device into the state that a scene sets. */
export interface Alignment {
  id: string;
  type: DeviceRecord['type'];
  payload: object;
  gateway: string;
}

/** What stands in the home for a device of the template. */
interface Counterpart {
  serialNo: string;
  modelId?: string;
  name?: string;
  type?: string;
  icon?: string;
  gatewayId?: string;
}

/** Thrown for an id of the template that has nothing in the home. */
class Missing extends Error {}

/** The scenes and automations of a template, and the records by which the cloud makes them in the home. */
export class Items {
  /** The scenes that do anything, then the automations. */
  readonly all: readonly Item[];
  private readonly master?: SetupGatewayState;

  constructor(
    private readonly planned: Planned,
    private readonly gateways: readonly SetupGatewayState[],
    private readonly joined: BatchInstallProgress['finish'],
    ranges: Surroundings['ranges'],
  ) {
    const { devices, scenes, automation } = planned;
    const around = new Surroundings(devices, ranges, scenes, true);
    this.master = gateways.find(({ isMaster, serialNo }) => isMaster === 1 && serialNo);
    this.all = [
      ...scenes
        .filter(({ lists }) => lists.length)
        .map((scene): Item => ({ kind: 'scene', shown: formatScene(scene, around) })),
      ...automation.map((each): Item => ({
        kind: 'automation',
        shown: formatAutomation(each, around),
      })),
    ];
  }

  /** The cloud compares a scene with how these devices stand when it is made. */
  alignments({ kind, shown }: Item): Alignment[] {
    const gateway = this.master?.serialNo;
    if (kind !== 'scene' || !gateway) return [];
    return this.sceneOf(shown).lists.flatMap(({ type, id, device, payload }) => {
      const real = type === 'device' ? this.find(id) : undefined;
      return real && isNeedTransformDevice(real.modelId) && isRecord(payload)
        ? { id: real.serialNo, type: device?.type ?? '', payload, gateway }
        : [];
    });
  }

  /**
   * Undefined where an id of the template would be left in it.
   * @param created what the cloud has made of the scenes
   */
  request({ kind, shown }: Item, created: DistributionSchedule['sceneList']) {
    try {
      return kind === 'scene'
        ? this.formatSceneParams(shown)
        : this.formatAutoParam(shown, created);
    } catch (error) {
      if (error instanceof Missing) return undefined;
      throw error;
    }
  }

  /** An automation that would only have run scenes which aren't made. */
  isIdle({ kind, shown }: Item): boolean {
    return kind === 'automation' && !shown.actions.some((step) => this.doesAnything(step));
  }

  /**
   * What was made before a device was swapped, and still names the removed one: its id in the home, by its item.
   * @param made all scenes and automations of the home
   */
  outdated(made: readonly CloudScene[]): Map<Item, string> {
    const isInstalled = (serial?: string) =>
      [...this.joined, ...this.gateways].some(({ serialNo }) => serialNo === serial);
    const devicesIn = (steps: readonly (SceneTrigger | SceneAction)[]) =>
      steps.filter(({ device }) => device).map(({ id }) => id);
    return new Map(
      this.all.flatMap((item) => {
        const type = item.kind === 'scene' ? 'scene' : 'auto';
        const its = made.find(
          ({ sceneName, sceneType }) => sceneName === item.shown.name && sceneType === type,
        );
        if (!its) return [];
        const named = devicesIn([
          ...storedActions<SceneTrigger>(its.trigger),
          ...storedActions(its.action),
        ]);
        const { conditions, actions } = item.shown;
        const isNamed = (id?: string) => named.includes(this.find(id)?.serialNo);
        // By hand, the installer may have put in a device that isn't of the template.
        const lacksAny = !devicesIn([...conditions, ...actions]).every(isNamed);
        return lacksAny && !named.every(isInstalled) ? [[item, its.id]] : [];
      }),
    );
  }

  /** The scene panels whose keys run scenes: their ids in the home, by those in the template. */
  keyPanels(): Map<string, string> {
    const made = this.planned.scenes.filter(({ lists }) => lists.length);
    const ids = this.planned.devices
      .filter(isScenePanel)
      .filter((panel) => keysOf(panel).some((key) => sceneOfKey(panel, key, made)))
      .map(({ id }) => id);
    const joined = this.joined.filter(({ deviceId }) => ids.includes(deviceId));
    return new Map(joined.map(({ deviceId, serialNo }) => [deviceId, serialNo]));
  }

  private formatSceneParams(shown: EditingScene) {
    const { id, name, icon, actionNum, lists } = this.sceneOf(shown);
    const { serialNo: gateway, homeId } = this.main();
    const action = lists.map((entry) => {
      if (!entry.device) return entry.classify === 'security' ? { ...entry, gateway } : entry;
      const real = this.counterpart(entry.id);
      // Of a gateway's own lights, the cloud tells nothing.
      const { name, type, icon } = { ...entry.device, ...real };
      const device = { name, type, icon };
      return { ...entry, deviceId: entry.id, id: real.serialNo, gateway, device };
    });
    const { conditions } = shown;
    return { id, icon, actionNum, homeId, conditions, sceneName: name, sceneType: 'scene', action };
  }

  private formatAutoParam(shown: EditingScene, created: DistributionSchedule['sceneList']) {
    const stored = this.planned.automation.find(({ id }) => id === shown.id)!;
    const { serialNo: main, homeId } = this.main();
    const notice = storedActions(stored.action).find(({ type }) => type === 'notification');
    const action = shown.actions.flatMap((step): object | object[] => {
      const { type, id, device } = step;
      const byMain = { ...step, gateway: main, classify: type };
      if (type === 'notification') return { ...byMain, payload: notice?.payload };
      if (type === 'scene') {
        if (!this.doesAnything(step)) return [];
        const sceneId = created.find((scene) => scene.id === text(id))?.sceneId;
        if (!sceneId) throw new Missing();
        return { ...byMain, id: sceneId };
      }
      if (!device) return step;
      const real = { name: device.name, type: device.type, ...this.counterpart(id) };
      return {
        ...step,
        id: real.serialNo,
        type: real.type,
        classify: 'device',
        gateway: this.getItemGatewayId(id) ?? main,
        device: { ...real, deviceId: id, gateway: main },
      };
    });
    return {
      id: stored.id,
      icon: stored.icon,
      logic: stored.logic,
      enable: 1,
      homeId,
      sceneName: stored.name,
      sceneType: 'auto',
      action,
      trigger: storedActions<SceneTrigger>(stored.trigger).map((trigger) =>
        trigger.device ? { ...trigger, id: this.counterpart(trigger.id).serialNo } : trigger,
      ),
      validTime: getValidTimeScope(formatUTCValidTime(shown.validTime ?? ALWAYS)),
    };
  }

  /** A scene without actions is never made, and one may have been deleted since. */
  private doesAnything({ type, id }: SceneStep): boolean {
    const isIt = (scene: TemplateScene) => scene.id === text(id) && !!scene.lists.length;
    return type !== 'scene' || this.planned.scenes.some(isIt);
  }

  /** The bound gateway that serves a device of the radio network. */
  private getItemGatewayId(id?: string): string | undefined {
    const device = this.joined.find(({ deviceId }) => deviceId === id);
    if (!device?.gatewayId || !isZigbeeDevice(device.type)) return undefined;
    return this.find(device.gatewayId)?.serialNo;
  }

  private sceneOf({ id }: EditingScene) {
    return this.planned.scenes.find((scene) => scene.id === id)!;
  }

  private main(): SetupGatewayState {
    if (!this.master) throw new Missing();
    return this.master;
  }

  private find(id?: string): Counterpart | undefined {
    return (
      this.joined.find(({ deviceId, serialNo }) => deviceId === text(id) && serialNo) ??
      this.gateways.find(({ gatewayId, serialNo }) => gatewayId === text(id) && serialNo)
    );
  }

  private counterpart(id?: string): Counterpart {
    const real = this.find(id);
    if (!real) throw new Missing();
    return real;
  }
}
