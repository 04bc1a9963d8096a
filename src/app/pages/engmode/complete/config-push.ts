import type { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { getDeviceType } from '../../../service/device/type-lists';
import type {
  TemplateAutomation,
  TemplateDevice,
  WorkingContent,
} from '../../../service/model/template';
import { parseJson } from '../../../utils/parse-json';
import { isRecord, text } from '../../../utils/shape';
import { Visit } from '../../../utils/visit';
import { RUNS_SCENE, keysOf, sceneOfKey } from '../wizard/key-bindings';

/** What a gateway is given for one lot of commands: it tells nobody when it is through. */
const PAUSE_MS = 20_000;
const SCENE_SWITCHES = [
  'SceneSwitch_2gang',
  'SceneSwitch_4gang',
  'SceneSwitch_6gang',
  'SceneController',
];

export type Pushed = Pick<WorkingContent, 'rooms' | 'devices' | 'scenes' | 'automation'>;

export interface PushPeers {
  api: Pick<
    CmdApiService,
    'configDeviceIcon' | 'addRoom' | 'addScene' | 'addAutomation' | 'configDevicePayload'
  >;
  /** The number under which the gateway has made the scene of this name. */
  sceneId(name: string): string | undefined;
  onStage(stage: 'upload_room_and_scene' | 'get_gateway'): void;
  /** Icons, rooms and scenes have left the phone. */
  onUploaded(): void;
  onEnd(isDone: boolean): void;
}

type Step = Record<string, unknown>;

const stepsIn = (stored?: string): Step[] => {
  const list: unknown = parseJson(stored);
  return Array.isArray(list) ? list.filter(isRecord) : [];
};

const isScene = ({ type }: Step) => type === 'scene';

/**
 * Writes a template whose devices have all joined into the gateway. It ends at the first command that finds
 * no road; started again, it sends only what hasn't gone out.
 */
export class ConfigPush {
  private readonly sent = new Set<string>();
  /** Scenes that an automation needs, and the gateway hasn't told of. */
  private readonly lost = new Set<string>();
  private run?: Visit;

  constructor(
    private readonly template: Pushed,
    private readonly peers: PushPeers,
  ) {}

  start(): void {
    if (this.run) return;
    const run = (this.run = new Visit());
    const { peers } = this;
    const needsScenes = this.template.automation.some(({ action }) =>
      stepsIn(action).some(isScene),
    );
    peers.onStage('upload_room_and_scene');
    const hasLeft = this.sendIcons() && this.sendRooms() && this.sendScenes();
    if (!hasLeft || !(needsScenes || this.sendAutomations())) return this.end(false);
    peers.onUploaded();
    run.after(PAUSE_MS, () => peers.onStage('get_gateway'));
    run.after(2 * PAUSE_MS, () => {
      const finish = () => this.end(this.sendKeys());
      if (!needsScenes) finish();
      else if (this.sendAutomations()) run.after(PAUSE_MS, finish);
      else this.end(false);
    });
  }

  stop(): void {
    this.run?.unsubscribe();
    this.run = undefined;
  }

  private end(isDone: boolean): void {
    this.stop();
    this.peers.onEnd(isDone);
  }

  private once(what: string, send: () => boolean): boolean {
    if (!this.sent.has(what) && send()) this.sent.add(what);
    return this.sent.has(what);
  }

  private sendIcons(): boolean {
    return this.template.devices
      .filter((device) => ['switch', 'curtain', 'socket'].includes(getDeviceType(device)))
      .every(({ id, deviceId = '', type, icon = '' }) =>
        this.once(`icon ${id}`, () => this.peers.api.configDeviceIcon(deviceId, type, icon)),
      );
  }

  private sendRooms(): boolean {
    return this.template.rooms.every(({ id, fullName, devlists }) =>
      this.once(`room ${id}`, () => this.peers.api.addRoom(fullName, devlists)),
    );
  }

  private sendScenes(): boolean {
    const { peers } = this;
    return this.template.scenes.every(({ id, name, lists, icon = '' }) => {
      if (this.lost.delete(id) && !peers.sceneId(name)) this.sent.delete(`scene ${id}`);
      const actions = lists.map((action) => this.withDeviceId({ ...action }));
      return this.once(`scene ${id}`, () => peers.api.addScene(name, actions, icon));
    });
  }

  private sendAutomations(): boolean {
    return this.template.automation.every((automation) =>
      this.once(`automation ${automation.id}`, () => this.sendAutomation(automation)),
    );
  }

  private sendAutomation(automation: TemplateAutomation): boolean {
    const { name, logic, icon = '', validTime } = automation;
    const [trigger, action] = [automation.trigger, automation.action].map((stored) =>
      stepsIn(stored).flatMap((step) =>
        isScene(step) ? this.withSceneId(step) : [this.withDeviceId(step)],
      ),
    );
    if ([...trigger, ...action].some((step) => isScene(step) && !step['id'])) return false;
    const times = parseJson(validTime) || {};
    const joining = logic === 'or' ? 'or' : 'and';
    return this.peers.api.addAutomation(name, trigger, action, times, joining, icon);
  }

  private withDeviceId(step: Step): Step {
    const device = this.template.devices.find(({ id }) => id === text(step['id']));
    return device ? { ...step, id: device.deviceId } : step;
  }

  /** The template's own number is never left in: on the gateway it means another scene. */
  private withSceneId(step: Step): Step[] {
    const scene = this.template.scenes.find(({ id }) => id === text(step['id']));
    if (!scene) return [];
    const id = this.peers.sceneId(scene.name);
    if (!id) this.lost.add(scene.id);
    return [{ ...step, id }];
  }

  private sendKeys(): boolean {
    return this.template.devices
      .filter(({ type }) => SCENE_SWITCHES.includes(type))
      .every((device) => keysOf(device).every((key) => this.sendKey(device, key)));
  }

  private sendKey(device: TemplateDevice, key: number): boolean {
    const scene = sceneOfKey(device, key, this.template.scenes);
    const sceneId = scene && this.peers.sceneId(scene.name);
    if (!sceneId) return true;
    const type = device.type === 'SceneController' ? 'SceneSwitch_6gang' : device.type;
    const payload = { [key]: { mode: RUNS_SCENE, sceneId: Number(sceneId) } };
    return this.once(`key ${device.id}/${key}`, () =>
      this.peers.api.configDevicePayload(device.deviceId ?? '', type, payload),
    );
  }
}
