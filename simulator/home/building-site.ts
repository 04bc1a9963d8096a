import { newDevice } from './device-kinds.ts';
import type { DeviceRecord } from './records.ts';
import type { SimHome } from './sim-home.ts';

/** Products that tell their gateway another type than is on their box, and their model. */
const PRODUCTS: Record<string, [type: string, modelId: string]> = {
  VeltaSwitch_1gang: ['Switch_1gang', '_TZ321A_ilwia3d9'],
  VeltaSwitch_2gang: ['Switch_2gang', '_TZ321A_769npyyz'],
  VeltaSwitch_3gang: ['Switch_3gang', '_TZ321A_lf4e9dfm'],
  VeltaSceneSwitch_2gang: ['SceneSwitch_2gang', '_TZ321A_evnbadad'],
  VeltaSceneSwitch_4gang: ['SceneSwitch_4gang', '_TZ321A_ospq5sia'],
  VeltaSceneSwitch_6gang: ['SceneSwitch_6gang', '_TZ321A_ganqadvi'],
  VeltaSocket_1gang: ['Socket_1gang', '_TZ321A_fynappgg'],
  VeltaSocket_2gang: ['Socket_1gang', '_TZ321A_itzfcbxx'],
  VeltaCurtain_1gang: ['Curtain_1gang', '_TZ321A_uv3euwe1'],
  VeltaCurtain_2gang: ['Curtain_2gang', '_TZ321A_gj8ogglh'],
  VeltaAirCondition: ['AirCondition', '_TZE284_ksubawat_01'],
  VeltaFreshAir: ['FreshAir', '_TZE284_ksubawat_03'],
  VeltaFloorHeating: ['FloorHeating', '_TZE284_ksubawat_00'],
  Socket_2gang: ['Socket_1gang', 'ZEL009'],
  SceneController: ['SceneSwitch_6gang', 'ZEL015'],
};

/** They can't show themselves on the app's word. */
const HAS_NO_SIGN = /SceneSwitch|WaterDetector|InfraredCurtainDetector/;

const FIRST_JOINS_AFTER = 1000;
const NEXT_JOINS_AFTER = 300;

/** A product of this type, as its gateway reports it. */
export function product(id: string, realType: string): DeviceRecord & { id: string } {
  const [type, modelId] = PRODUCTS[realType] ?? [realType];
  return { ...newDevice(id, type), ...(modelId && { modelId }) };
}

/** A device that is on its wall, and in no network yet. */
export interface Mounted {
  id: string;
  /** Its id in the template. The cloud doesn't know that: only who stands before it does. */
  place: string;
  realType: string;
  /** What the app calls its type. */
  typeName: string;
  /** The gateway in whose reach it is, once that is bound. */
  gateway?: string;
  powered: boolean;
}

/** A house that is being installed by a template. */
export class BuildingSite {
  readonly mounted: Mounted[] = [];
  /** Until when each gateway lets devices in: two installers may share a house. */
  private readonly windows = new Map<string, number>();

  constructor(private readonly home: SimHome) {}

  mount(device: Pick<Mounted, 'place' | 'realType' | 'typeName'>): void {
    this.mounted.push({ ...device, id: this.home.nextZigbeeId(), powered: true });
  }

  /** One that gets its power while its gateway lets devices in, joins then. */
  power(place: string, powered: boolean): void {
    const device = this.mounted.find((each) => each.place === place);
    if (device) device.powered = powered;
    this.joinNext(FIRST_JOINS_AFTER);
  }

  /** Another one of the kind comes onto the wall, and is in no network yet. */
  swap(place: string): void {
    const device = this.mounted.find((each) => each.place === place);
    if (!device) return;
    this.home.removeDevice(device.id);
    device.id = this.home.nextZigbeeId();
  }

  openWindow(gateway: string, seconds: number): void {
    this.windows.set(gateway, Date.now() + seconds * 1000);
    this.joinNext(FIRST_JOINS_AFTER);
  }

  /** The command names no gateway, so it closes all. */
  closeWindows(): void {
    this.windows.clear();
  }

  /** The device whose key the installer holds when the app asks for one of this name. */
  pressed(gateway: string, typeName: unknown): Mounted | undefined {
    const waiting = this.waiting(gateway);
    return waiting.find((each) => each.typeName === typeName) ?? waiting[0];
  }

  join({ id, realType, gateway }: Mounted): void {
    this.home.addDevice(gateway!, product(id, realType));
  }

  private joinNext(after: number): void {
    this.home.timers.laterFor('batch', after, () => {
      const open = [...this.windows].filter(([, until]) => Date.now() <= until);
      const next = open
        .flatMap(([gateway]) => this.waiting(gateway))
        .find((each) => !this.isKeptBack(each));
      if (!next) return;
      this.join(next);
      this.joinNext(NEXT_JOINS_AFTER);
    });
  }

  private waiting(gateway: string): Mounted[] {
    if (!this.home.device(gateway)?.alive) return [];
    return this.mounted.filter(
      (each) => each.gateway === gateway && each.powered && !this.home.device(each.id),
    );
  }

  /** The installer leaves out of a batch what he couldn't tell apart afterwards. */
  private isKeptBack({ id, realType, gateway }: Mounted): boolean {
    return (
      HAS_NO_SIGN.test(realType) &&
      this.mounted.some(
        (other) => other.id !== id && other.gateway === gateway && other.realType === realType,
      )
    );
  }
}
