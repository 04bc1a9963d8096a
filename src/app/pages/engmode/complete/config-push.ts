import type { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { getDeviceType } from '../../../service/device/type-lists';
import { storedActions } from '../../../service/intelligent/stored-actions';
import { steps } from '../../../service/intelligent/stored-steps';
import type {
  TemplateAutomation,
  TemplateDevice,
  TemplateScene,
  WorkingContent,
} from '../../../service/model/template';
import { isEqual } from '../../../utils/is-equal';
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

type Kind = 'room' | 'scene' | 'automation';

/** What a scene or an automation does: lists or their JSON text. */
interface Content {
  lists?: unknown;
  trigger?: unknown;
  action?: unknown;
  validTime?: unknown;
  logic?: string;
}

/** What the gateway keeps. The template has other numbers, so it is known by its name. */
interface Kept extends Content {
  id: string;
  name?: string;
  devlists?: readonly string[];
}

export interface PushPeers {
  api: Pick<
    CmdApiService,
    | 'configDeviceIcon'
    | 'addRoom'
    | 'editRoom'
    | 'addScene'
    | 'editScene'
    | 'addAutomation'
    | 'editAutomation'
    | 'configDevicePayload'
  >;
  /** Whether the gateway has told its lists anew. */
  read(): Promise<boolean>;
  kept(kind: Kind): readonly Kept[];
  onStage(stage: 'upload_room_and_scene' | 'get_gateway'): void;
  onEnd(isDone: boolean): void;
}

/** A record of the template. */
interface Planned {
  id: string;
  name: string;
}

type Step = Record<string, unknown>;

const isScene = ({ type }: Step) => type === 'scene';

/** Names and icons are no part of it. */
const essence = ({ lists, trigger, action, validTime, logic }: Content) => ({
  steps: [lists, trigger, action].map((list) =>
    steps(list).map(({ id, payload, delay }) => [text(id), payload, Number(delay) || 0]),
  ),
  times: (isRecord(validTime) ? validTime : parseJson(validTime)) || {},
  isAny: logic === 'or',
});

/**
 * Writes a template whose devices have all joined into the gateway. It ends at the first command that finds
 * no road; started again, also after the app was killed, it adds only what the gateway doesn't have, and
 * changes what only bears the name.
 */
export class ConfigPush {
  /** When it has left. */
  private readonly sent = new Map<string, number>();
  /** What only bore the name. */
  private readonly replaced = new Map<string, object>();
  private run?: Visit;

  constructor(
    private readonly template: Pushed,
    private readonly peers: PushPeers,
  ) {}

  start(): void {
    if (this.run) return;
    const run = (this.run = new Visit());
    this.peers.onStage('upload_room_and_scene');
    void this.push(run).then((isDone) => {
      if (run.closed) return;
      this.stop();
      this.peers.onEnd(isDone);
    });
  }

  stop(): void {
    this.run?.unsubscribe();
    this.run = undefined;
  }

  private async push(run: Visit): Promise<boolean> {
    const { peers, template } = this;
    const pause = (ms: number) => new Promise<void>((go) => run.after(ms, go));
    const needsScenes = template.automation.some(({ action }) =>
      storedActions<Step>(action).some(isScene),
    );
    if (!(await peers.read()) || run.closed) return false;
    if (!this.sendIcons() || !this.sendRooms() || !this.sendScenes()) return false;
    if (!needsScenes && !this.sendAutomations()) return false;
    run.after(PAUSE_MS, () => peers.onStage('get_gateway'));
    await pause(2 * PAUSE_MS);
    // The report of a new scene comes once, and is lost with the road.
    if (!(await peers.read()) || run.closed) return false;
    if (needsScenes) {
      if (!this.sendAutomations()) return false;
      await pause(PAUSE_MS);
    }
    return this.sendKeys() && (!needsScenes || (await peers.read())) && this.isAllKept();
  }

  private isAllKept(): boolean {
    const { rooms, scenes, automation } = this.template;
    return (
      rooms.every(({ id, fullName: name }) => this.has('room', { id, name }, {})) &&
      scenes.every((scene) => this.has('scene', scene, this.sceneContent(scene))) &&
      automation.every((each) => this.has('automation', each, this.automationContent(each)))
    );
  }

  /** What has changed since it was sent is the template's, even if the gateway has put it in its own way. */
  private has(kind: Kind, { id, name }: Planned, content: Content): boolean {
    const kept = this.kept(kind, name);
    if (!kept) return false;
    const [what, does] = [`${kind} ${id}`, essence(kept)];
    if (isEqual(does, essence(content))) return true;
    return this.sent.has(what) && !isEqual(does, this.replaced.get(what));
  }

  private kept(kind: Kind, name: string): Kept | undefined {
    return this.peers.kept(kind).find((each) => each.name === name);
  }

  private once(what: string, send: () => boolean): boolean {
    if (!this.sent.has(what) && send()) this.sent.set(what, Date.now());
    return this.sent.has(what);
  }

  /**
   * What the gateway doesn't show after its time was lost on the way.
   * @param send with the number of what bears the name already
   */
  private put(
    kind: Kind,
    planned: Planned,
    content: Content,
    send: (number?: number) => boolean,
  ): boolean {
    if (this.has(kind, planned, content)) return true;
    const kept = this.kept(kind, planned.name);
    const what = `${kind} ${planned.id}`;
    if (Date.now() - (this.sent.get(what) ?? 0) >= PAUSE_MS) this.sent.delete(what);
    return this.once(what, () => {
      if (!send(kept && Number(kept.id))) return false;
      const before = kept && essence(kept);
      // What a second command leaves as it is was the template's before, in the gateway's own way.
      if (before && !isEqual(before, this.replaced.get(what))) this.replaced.set(what, before);
      else this.replaced.delete(what);
      return true;
    });
  }

  private sendIcons(): boolean {
    return this.template.devices
      .filter((device) => ['switch', 'curtain', 'socket'].includes(getDeviceType(device)))
      .every(({ id, deviceId = '', type, icon = '' }) =>
        this.once(`icon ${id}`, () => this.peers.api.configDeviceIcon(deviceId, type, icon)),
      );
  }

  private sendRooms(): boolean {
    const { api } = this.peers;
    return this.template.rooms.every(({ id, fullName: name, devlists }) => {
      const room = this.kept('room', name);
      const ids = new Set([...(room?.devlists ?? []), ...devlists]);
      if (room && ids.size > (room.devlists?.length ?? 0)) {
        return api.editRoom(Number(room.id), name, [...ids]);
      }
      return this.put('room', { id, name }, {}, () => api.addRoom(name, devlists));
    });
  }

  private sendScenes(): boolean {
    const { api } = this.peers;
    return this.template.scenes.every((scene) => {
      const { name, icon = '' } = scene;
      const content = this.sceneContent(scene);
      return this.put('scene', scene, content, (number) =>
        number
          ? api.editScene(number, name, content.lists, icon)
          : api.addScene(name, content.lists, icon),
      );
    });
  }

  private sceneContent({ lists }: TemplateScene) {
    return { lists: lists.map((action) => this.withDeviceId({ ...action })) };
  }

  private sendAutomations(): boolean {
    const { api } = this.peers;
    return this.template.automation.every((automation) => {
      const { name, icon = '' } = automation;
      const content = this.automationContent(automation);
      const { trigger, action, validTime, logic } = content;
      if ([...trigger, ...action].some((step) => isScene(step) && !step['id'])) return false;
      const fields = [name, trigger, action, validTime, logic, icon] as const;
      return this.put('automation', automation, content, (number) =>
        number ? api.editAutomation(number, ...fields) : api.addAutomation(...fields),
      );
    });
  }

  private automationContent({ trigger, action, validTime, logic }: TemplateAutomation) {
    const [triggers, actions] = [trigger, action].map((stored) =>
      storedActions<Step>(stored).flatMap((step) =>
        isScene(step) ? this.withSceneId(step) : [this.withDeviceId(step)],
      ),
    );
    return {
      trigger: triggers,
      action: actions,
      validTime: parseJson(validTime) || {},
      logic: logic === 'or' ? ('or' as const) : ('and' as const),
    };
  }

  private withDeviceId(step: Step): Step {
    const device = this.template.devices.find(({ id }) => id === text(step['id']));
    return device ? { ...step, id: device.deviceId } : step;
  }

  /** The template's own number is never left in: on the gateway it means another scene. */
  private withSceneId(step: Step): Step[] {
    const scene = this.template.scenes.find(({ id }) => id === text(step['id']));
    return scene ? [{ ...step, id: this.kept('scene', scene.name)?.id }] : [];
  }

  private sendKeys(): boolean {
    return this.template.devices
      .filter(({ type }) => SCENE_SWITCHES.includes(type))
      .every((device) => keysOf(device).every((key) => this.sendKey(device, key)));
  }

  private sendKey(device: TemplateDevice, key: number): boolean {
    const scene = sceneOfKey(device, key, this.template.scenes);
    const sceneId = scene && this.kept('scene', scene.name)?.id;
    if (!sceneId) return true;
    const type = device.type === 'SceneController' ? 'SceneSwitch_6gang' : device.type;
    const payload = { [key]: { mode: RUNS_SCENE, sceneId: Number(sceneId) } };
    return this.once(`key ${device.id}/${key}`, () =>
      this.peers.api.configDevicePayload(device.deviceId ?? '', type, payload),
    );
  }
}
