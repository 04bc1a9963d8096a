import { randomUUID } from 'node:crypto';
import { product } from '../home/building-site.ts';
import { isRecord } from '../home/merge.ts';
import type { DeviceRecord, Payload, SceneRecord } from '../home/records.ts';
import type { SimHome } from '../home/sim-home.ts';
import type { HouseTemplate, TemplateDevice } from './areas/template.ts';
import type { Household } from './households.ts';
import { Refusal } from './refusal.ts';

const STEPS = ['home', 'gateway', 'device', 'scene', 'automation'] as const;

const CREATED = 1;
const FAILED = 2;
const CREATING = 3;
const WORK_TAKES = 1000;

const SCENE_PANEL = /^(Velta)?Scene(Controller|Switch)/;
const ZIGBEE_ID = /^(?!0+$)[\da-f]{16}$/;

type SceneFields = Partial<Record<keyof SceneRecord, unknown>>;

/** A template on its way into a new home. Ids are the template's, serial numbers the home's. */
export class Installation {
  readonly setupId = randomUUID();
  process: (typeof STEPS)[number] = 'home';
  progressGateway = '';

  /** The serial number of the gateway or device that has taken each place. */
  private readonly serials = new Map<string, string>();
  private readonly scenes = new Map<
    string,
    { status: number; failReason?: string; sceneId?: string }
  >();
  private readonly configured = new Set<string>();
  private readonly home: SimHome;
  /** All that isn't a gateway. */
  private readonly places: TemplateDevice[];

  constructor(
    readonly template: HouseTemplate,
    readonly household: Household,
  ) {
    const { rooms = [], devices, gateways } = template.content;
    this.home = household.home;
    this.places = devices.filter(({ id }) => !gateways.some((gateway) => gateway.id === id));
    for (const { fullName } of rooms) this.home.addRoom(fullName);
    for (const { id, type, realType = type, typeName = '' } of this.places) {
      this.home.site.mount({ place: id, realType, typeName });
    }
  }

  /** @param bind takes the real gateway into the home, and gives its serial number */
  bindGateway(gatewayId: string, isMaster: number, bind: () => string): void {
    const planned = this.template.content.gateways.find(({ id }) => id === gatewayId);
    if (!planned) throw new Refusal(400);
    if (this.isTaken(gatewayId)) throw new Refusal(802);
    const serial = bind();
    this.home.things[serial].gateway!.isMaster = isMaster;
    this.settle(planned, serial);
    for (const device of this.home.site.mounted) {
      device.gateway = this.gatewayOf(this.places.find(({ id }) => id === device.place)!);
    }
    this.reach('gateway');
  }

  gatewayStates(): object[] {
    return this.template.content.gateways.map(({ id }) => {
      const serialNo = (this.isTaken(id) && this.serials.get(id)) || '';
      const { isMaster = 0, modelId = '' } = this.home.device(serialNo) ?? {};
      const { homeId } = this.home;
      return { gatewayId: id, status: serialNo ? 1 : 0, isMaster, serialNo, homeId, modelId };
    });
  }

  /** Of one gateway, or of all. */
  joinProgress(serialNo: string): object {
    if (serialNo && !this.gateways.includes(serialNo)) throw new Refusal(400);
    this.progressGateway = serialNo || this.progressGateway;
    const asked = serialNo ? [serialNo] : this.gateways;
    for (const gateway of asked) this.matchPlainCases(gateway);
    const places = this.places.filter((place) => !serialNo || this.gatewayOf(place) === serialNo);
    return {
      confirm: asked.flatMap((gateway) => this.unmatched(gateway)),
      finish: places.flatMap(({ id, name, icon, gatewayId = '' }) => {
        const joined = this.home.device(this.serials.get(id) ?? '');
        if (!joined) return [];
        const { type, modelId } = joined;
        return { deviceId: id, serialNo: joined.id, type, modelId, name, icon, gatewayId };
      }),
      uninstall: places.filter(({ id }) => !this.isTaken(id)).map(({ id }) => ({ deviceId: id })),
      gateways: this.gateways.map((id) => ({ id, alive: this.home.device(id)?.alive ?? 0 })),
    };
  }

  bindDevice(gateway: string, deviceId: string, serialNo: string): void {
    if (this.serials.get(deviceId) === serialNo) return;
    const place = this.openPlaces(gateway).find(({ id }) => id === deviceId);
    const device = this.unmatched(gateway).find(({ id }) => id === serialNo);
    if (!place || !device || !fits(device, place)) throw new Refusal(400);
    this.settle(place, serialNo);
    this.reach('device');
  }

  /** The answer only says that it was heard: how it ends stands in the schedule. */
  create(kind: 'scene' | 'automation', id: string, scene: SceneFields): void {
    const { scenes, automation } = this.template.content;
    if (!(kind === 'scene' ? scenes : automation).some((each) => each.id === id)) {
      throw new Refusal(400);
    }
    this.reach(kind);
    if ((this.scenes.get(id)?.status ?? FAILED) !== FAILED) return;
    this.scenes.set(id, { status: CREATING });
    this.home.timers.later(WORK_TAKES, () => {
      const failReason = this.obstacleTo(scene);
      this.scenes.set(
        id,
        failReason
          ? { status: FAILED, failReason }
          : { status: CREATED, sceneId: this.home.addScene(scene).id },
      );
    });
  }

  schedule(): object {
    const { scenes, automation } = this.template.content;
    const state = ({ id }: { id: string }) => ({ id, status: 0, ...this.scenes.get(id) });
    return { sceneList: scenes.map(state), automationList: automation.map(state) };
  }

  specials(): object[] {
    return this.special.map(({ id, type, name }) => ({
      deviceId: id,
      type,
      name,
      status: this.configured.has(id) ? 1 : 0,
    }));
  }

  /** Gives a gateway its settings, or a scene panel the scenes of its keys. */
  configure(deviceId: string): void {
    const planned = this.special.find(({ id }) => id === deviceId);
    const serial = this.serials.get(deviceId);
    if (!planned || !serial) throw new Refusal(400);
    const gateway = this.home.things[serial] ? serial : this.gatewayOf(planned);
    this.reach('automation');
    if (!this.answers(gateway)) throw new Refusal(590);
    this.home.timers.later(WORK_TAKES, () => {
      for (const [key, binding] of Object.entries(planned.payload ?? {})) {
        const autoId = isRecord(binding) && this.scenes.get(String(binding.sceneId))?.sceneId;
        if (autoId) (this.home.sceneKeys[serial] ??= {})[key] = { autoId };
      }
      this.configured.add(deviceId);
    });
  }

  private get gateways(): string[] {
    return this.template.content.gateways.flatMap(({ id }) => this.serials.get(id) ?? []);
  }

  private get special(): TemplateDevice[] {
    const panels = this.places.filter(({ type }) => SCENE_PANEL.test(type));
    return [...this.template.content.gateways, ...panels];
  }

  /** A device that the template gives to no gateway goes to the main one. */
  private gatewayOf({ gatewayId }: TemplateDevice): string | undefined {
    return gatewayId ? this.serials.get(gatewayId) : this.home.mainGateway;
  }

  private isTaken(id: string): boolean {
    return !!this.home.device(this.serials.get(id) ?? '');
  }

  private openPlaces(gateway: string): TemplateDevice[] {
    return this.places.filter(
      (place) => this.gatewayOf(place) === gateway && !this.isTaken(place.id),
    );
  }

  private unmatched(gateway: string): (DeviceRecord & { id: string })[] {
    const taken = new Set(this.serials.values());
    return Object.keys(this.home.things[gateway]?.devices ?? {})
      .filter((id) => ZIGBEE_ID.test(id) && !taken.has(id))
      .map((id) => ({ ...this.home.device(id), id }));
  }

  /** The cloud never guesses: it takes one open place, and one device that fits it. */
  private matchPlainCases(gateway: string): void {
    const [places, devices] = [this.openPlaces(gateway), this.unmatched(gateway)];
    if (devices.length) this.reach('device');
    for (const device of devices) {
      const [place, ...others] = places.filter((each) => fits(device, each));
      if (!place || others.length) continue;
      if (devices.filter((each) => fits(each, place)).length === 1) this.settle(place, device.id);
    }
  }

  /** With its place, a device gets its room, name and icon. */
  private settle({ id, name, icon }: TemplateDevice, serial: string): void {
    this.serials.set(id, serial);
    const planned = this.template.content.rooms?.find(({ devlists }) => devlists?.includes(id));
    const room = this.home.rooms.find(({ roomName }) => roomName === planned?.fullName);
    if (room) this.home.placeDevice(room, serial, name, icon);
  }

  private obstacleTo({ sceneName, action, trigger }: SceneFields): string | undefined {
    if (!this.answers(this.home.mainGateway) || sceneName === this.home.faults.failingScene) {
      return 'The gateway did not answer in time';
    }
    const steps = [action, trigger].flat().filter(isRecord);
    const isKnown = ({ type, id, device }: Payload) =>
      type === 'scene' ? this.home.scene(String(id)) : !device || this.home.device(String(id));
    return steps.every(isKnown) ? undefined : 'A device or scene is not in this home';
  }

  private answers(gateway = ''): boolean {
    return !!this.home.device(gateway)?.alive && !this.home.faults.silent;
  }

  private reach(step: Installation['process']): void {
    if (STEPS.indexOf(step) > STEPS.indexOf(this.process)) this.process = step;
  }
}

function fits({ type, modelId }: DeviceRecord, place: TemplateDevice): boolean {
  const planned = product('', place.realType ?? place.type);
  return type === planned.type && modelId === planned.modelId;
}
