import { type WritableSignal, signal } from '@angular/core';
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

/** What the rows of a slot of this type offer. */
export function controlOf(type: string): 'switch' | 'curtain' | 'locate' | undefined {
  if (/^((Velta|Auxiliary)?Switch|(Velta)?Socket)_/.test(type)) return 'switch';
  if (/^(Velta)?Curtain_[12]gang$/.test(type)) return 'curtain';
  return type === 'InfraredCurtainDetector' ? undefined : 'locate';
}

/** Has a joined device show itself, so that the installer sees which of several equal ones it is. */
export class RollCall {
  /** What it was last told, at first what it reported. */
  readonly lastStatus: WritableSignal<number | undefined>;
  private readonly functions = new Map<string, number>();

  constructor(
    readonly device: DeviceRecord,
    private readonly send: (payload: object, left?: () => void) => void,
  ) {
    this.lastStatus = signal(reportedStatus(device));
  }

  toggle(): void {
    this.setChannel(this.lastStatus() ? 0 : 1);
  }

  setChannel(status: number): void {
    this.send({ status: { 1: status } }, () => this.lastStatus.set(status));
  }

  locate(): void {
    const { type } = this.device;
    const sign = SIGNS[type];
    if (sign) this.send(sign);
    if (FUNCTIONS.includes(type)) {
      const status = opposite(this.lastStatus());
      this.send({ status }, () => this.lastStatus.set(status));
    }
    // It runs to its end, also behind a page that was left: the functions stay in step.
    FUNCTIONS_OF[type]?.forEach((name, turn) =>
      setTimeout(() => this.switchFunction(name), turn * FUNCTION_MS),
    );
  }

  private switchFunction(name: string): void {
    const status = opposite(this.functions.get(name));
    const payload = isThermostatMultiDevice(this.device) ? { [name]: { status } } : { status };
    this.send(payload, () => this.functions.set(name, status));
  }
}

/** Of the first channel; of a plain number only that it is off. */
function reportedStatus({ payload }: DeviceRecord): number | undefined {
  const status: unknown = payload?.status;
  if (isRecord(status)) return '1' in status ? Number(status['1']) : undefined;
  return status === 0 || status === null ? 0 : undefined;
}

/** A thermostat of which nothing is known is switched off first. */
const opposite = (status?: number) => (status === 0 ? 1 : 0);
