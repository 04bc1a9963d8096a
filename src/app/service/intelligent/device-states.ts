import { channelIcons } from '../../utils/device-icon-util';
import { isRecord } from '../../utils/shape';
import { getSwitchIndex } from '../../utils/switch-index';
import type { DeviceGroup } from '../device/device-types';
import { recoverDeviceType } from '../device/show-type';
import { stateWords } from '../device/state-words';
import {
  getDeviceType,
  isCurtainMotor,
  isPanelGateway,
  isThermostatMultiDevice,
} from '../device/type-lists';
import type { SceneStep, StepDevice, StepPayload } from '../model/scene';

// Where in a trigger or an action stands what: its channel, its part of a thermostat, its values.

/** The fields under which the parts of a split thermostat have their values. */
export const THERMOSTAT_PARTS = ['AirCondition', 'FloorHeating', 'FreshAir'] as const;
export type ThermostatPart = (typeof THERMOSTAT_PARTS)[number];

export const partOf = (payload?: StepPayload): ThermostatPart | undefined =>
  THERMOSTAT_PARTS.find((part) => isRecord(payload?.[part]));

/** The values themselves, wherever they are nested. */
export function valuesOf(payload: StepPayload = {}): StepPayload {
  const part = partOf(payload);
  return part ? valuesOf(payload[part] as StepPayload) : payload;
}

const isPart = (device: StepDevice): boolean =>
  isThermostatMultiDevice(device) ||
  device.realType === 'ThermostatDual' ||
  device.realType === 'ThermostatMulti';

/** The values as they travel: those of a split thermostat's part under its name. */
export const payloadFor = (device: StepDevice, values: StepPayload): StepPayload =>
  isPart(device) ? { [recoverDeviceType(device.type ?? '')]: values } : values;

/** Its channels have names and icons of their own. */
export const hasChannels = (device?: StepDevice): boolean =>
  ['switch', 'curtain', 'socket'].includes(getDeviceType(device));

/** To a scene, a panel is the switch of its own lights. */
export const stepKind = ({ device }: SceneStep): DeviceGroup | '' =>
  isPanelGateway(device?.type) ? 'switch' : getDeviceType(device);

/** The channel that a payload is about: the first of its status. */
export function channelOf(payload?: StepPayload): number | undefined {
  const channels = payload?.status ?? payload?.['alarm'];
  const [first] = isRecord(channels) ? Object.keys(channels) : [];
  return first === undefined ? undefined : Number(first);
}

export const stepChannel = ({ device, payload }: SceneStep): number =>
  channelOf(payload) ?? getSwitchIndex(device);

/** A field's value; that of the step's channel where each has its own. */
export function stepValue(step: SceneStep, field: string): unknown {
  const value = valuesOf(step.payload)[field];
  return isRecord(value) ? value[stepChannel(step)] : value;
}

/** Whether the status is other than 0: on, but closed for curtains and their motors. */
export const hasStatus = (step: SceneStep): boolean => !!Number(stepValue(step, 'status'));

/** The payload with the other status, wherever that stands. */
export function flipStatus(step: SceneStep): StepPayload {
  const { payload = {} } = step;
  const values = valuesOf(payload);
  const other = Number(!hasStatus(step));
  const status = isRecord(values.status) ? { ...values.status, [stepChannel(step)]: other } : other;
  const part = partOf(payload);
  return part ? { ...payload, [part]: { ...values, status } } : { ...payload, status };
}

/** Only a calibrated motor knows how far it is open, and can be sent to a level. */
export function takesLevel({ type, payload }: StepDevice): boolean {
  const level = parseFloat(payload?.Mode?.[1]?.Level ?? '');
  return isCurtainMotor(type) && level >= 0 && level <= 100;
}

/** An action sets more on it than on and off. */
export function hasValuePage(device: StepDevice): boolean {
  const { type } = device;
  if (isCurtainMotor(type) || type === 'AudibleAndVisualAlarm') return false;
  return type === 'a_c' || ['device', 'light'].includes(getDeviceType(device));
}

export type Tone = 'warm' | 'cool' | 'rest' | '';

/** How a device looks that is on. */
export const onTone = ({ type = '' }: StepDevice): Tone => (/Air|a_c/.test(type) ? 'cool' : 'warm');

/** What will be on glows, what will be off rests. */
export function stepTone(step: SceneStep): Tone {
  const { device = {} } = step;
  const kind = stepKind(step);
  const isToggle = kind === 'infrared' && device.type !== 'a_c';
  if (kind === 'curtain' || isCurtainMotor(device.type) || isToggle) return '';
  if (valuesOf(step.payload).status === undefined) return '';
  return hasStatus(step) ? onTone(device) : 'rest';
}

/** The light of a panel that the step is about. The panel itself comes first in its list. */
const ownLight = (step: SceneStep) =>
  isPanelGateway(step.device?.type)
    ? channelIcons(step.device?.iconDevice ?? step.device?.icon)?.[stepChannel(step)]
    : undefined;

export const stepName = (step: SceneStep): string =>
  ownLight(step)?.name || step.name || step.device?.name || '';

const KIND_PICTURES: Readonly<Partial<Record<string, string>>> = {
  manual: 'manual_def',
  timer: 'timing_def',
  scene: 'scene_def',
  notification: 'massage_def',
  security: 'security_def',
};

/** For `<app-icon [picture]>`. */
export function stepPicture(step: SceneStep): string {
  const { type, device = {}, is_template } = step;
  if (is_template) return 'null_def';
  if (isPanelGateway(device.type)) return ownLight(step)?.icon || 'VeltaSwitch_1gang';
  if (isPanelGateway(device.realType)) return 'VeltaSwitch_1gang';
  // The icon field of other devices may hold a list of parts or remotes.
  const icon = /^[\w-]+$/.test(device.icon ?? '') && device.icon;
  return KIND_PICTURES[type] ?? (icon || device.type || 'device_def');
}

type Fields = ReturnType<typeof stateWords>;

/** Models that can do less, or count otherwise, than the others of their type. */
const MODELS: readonly { type: string; modelId: string; words: () => Fields }[] = [
  {
    // Behind a wired controller.
    type: 'VeltaAirCondition',
    modelId: '_TZE200_rpk52nw5',
    words: () => {
      const { status, workMode, fanMode } = stateWords('AirCondition');
      return { status, workMode, fanMode };
    },
  },
  {
    // A fan coil.
    type: 'VeltaAirCondition',
    modelId: '_TZE284_ksubawat_02',
    words: () => ({
      ...stateWords('VeltaAirCondition'),
      fanMode: { 1: 'tier_1', 2: 'tier_2', 3: 'tier_3' },
    }),
  },
  {
    // The fresh air of the thermostat with three parts.
    type: 'VeltaFreshAir',
    modelId: '_TZE284_ksubawat_05',
    words: () => ({ status: stateWords('VeltaFreshAir').status, fanMode: { 0: 'low', 2: 'high' } }),
  },
];

/** What can be set on this very device, field by field, with the word of each value. */
export const optionsOf = ({ type = '', modelId }: StepDevice): Fields =>
  MODELS.find((model) => model.type === type && model.modelId === modelId)?.words() ??
  stateWords(type);

/** What a new state of a device's timer starts with. */
export function getDevicePayload(device: StepDevice): StepPayload {
  switch (recoverDeviceType(device.type)) {
    case 'FreshAir':
      return isPart(device) ? { status: 1, fanMode: 0 } : { status: 1, systemMode: 1 };
    case 'FloorHeating':
      return { status: 1, targetTemperature: '30.00' };
    case 'AirCondition':
      return { status: 1, workMode: 3, targetTemperature: '26.00' };
    default:
      return { status: { 1: 1 } };
  }
}
