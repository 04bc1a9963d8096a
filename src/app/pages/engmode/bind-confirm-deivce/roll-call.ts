import { isThermostatMultiDevice } from '../../../service/device/type-lists';
import type { DeviceRecord } from '../../../service/model/device';
import { isRecord } from '../../../utils/shape';

const IDENTIFY = { identifyDuration: 10 };
const SELF_TEST = { selfTest: 1 };

const SIGNS: Partial<Record<string, object>> = {
  SosSensor: IDENTIFY,
  HumanPresenceSensor: IDENTIFY,
  AirQualitySensor: IDENTIFY,
  CombustibleGasDetector: IDENTIFY,
  AudibleAndVisualAlarm: SELF_TEST,
  SmokeDetector: SELF_TEST,
};

const FUNCTIONS = ['AirCondition', 'FloorHeating', 'FreshAir'];
const FUNCTIONS_OF: Partial<Record<string, string[]>> = {
  ThermostatMulti: FUNCTIONS,
  ThermostatDual: FUNCTIONS.slice(0, 2),
};
const FUNCTION_MS = 1000;
/** A device has reported what it was told by then, also on a slow road. */
const ANSWER_MS = 10_000;

/** What the rows of a slot of this type offer. */
export function controlOf(type: string): 'switch' | 'curtain' | 'locate' | undefined {
  if (/^((Velta|Auxiliary)?Switch|(Velta)?Socket)_/.test(type)) return 'switch';
  if (/^(Velta)?Curtain_[12]gang$/.test(type)) return 'curtain';
  return type === 'InfraredCurtainDetector' ? undefined : 'locate';
}

/** The state of the first channel, or of a thermostat with one function. */
export interface Status {
  (): number | undefined;
  set(status: number): boolean;
}

/** Has a joined device show itself, so that the installer sees which of several equal ones it is. */
export class RollCall {
  private readonly functions = new Map<string, number>();
  private calledAt = 0;
  private known: Record<string, number> = {};

  /** @param live the device as the home has it now */
  constructor(
    readonly device: DeviceRecord,
    private readonly live: () => DeviceRecord,
    readonly status: Status,
    private readonly send: (payload: object, left?: () => void) => void,
  ) {
    this.wasPressed();
  }

  isOn(channel: number): boolean {
    const status: unknown = this.live().payload?.status;
    return isRecord(status) && !!Number(status[channel]);
  }

  toggle(): void {
    this.set(this.status() ? 0 : 1);
  }

  set(status: number): void {
    this.calledAt = Date.now();
    this.status.set(status);
  }

  locate(): void {
    const { type } = this.device;
    const sign = SIGNS[type];
    if (sign) this.send(sign);
    if (FUNCTIONS.includes(type)) this.set(opposite(this.status()));
    // It runs to its end, also behind a page that was left: the functions stay in step.
    FUNCTIONS_OF[type]?.forEach((name, turn) =>
      setTimeout(() => this.switchFunction(name), turn * FUNCTION_MS),
    );
  }

  /** Whether a key has changed since the last look, and not for this page. A first report is no change. */
  wasPressed(): boolean {
    const before = this.known;
    const status: unknown = this.live().payload?.status;
    const now = Object.entries(isRecord(status) ? status : {}).map(
      ([key, value]) => [key, Number(value)] as const,
    );
    this.known = { ...before, ...Object.fromEntries(now) };
    const hasChanged = now.some(([key, value]) => key in before && !Object.is(before[key], value));
    return hasChanged && Date.now() - this.calledAt > ANSWER_MS;
  }

  private switchFunction(name: string): void {
    const status = opposite(this.functions.get(name));
    const payload = isThermostatMultiDevice(this.device) ? { [name]: { status } } : { status };
    this.send(payload, () => this.functions.set(name, status));
  }
}

/** Nothing when it hasn't told. */
export function reportedStatus({ payload }: DeviceRecord): number | undefined {
  const status: unknown = payload?.status;
  if (isRecord(status)) return '1' in status ? Number(status['1']) : undefined;
  return status === undefined ? undefined : Number(status);
}

/** A thermostat of which nothing is known is switched off first. */
const opposite = (status?: number) => (status === 0 ? 1 : 0);
