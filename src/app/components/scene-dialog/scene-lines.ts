import { type StateWords, stateWords } from '../../service/device/state-words';
import { getDeviceType, isInfraredRemote } from '../../service/device/type-lists';
import { channelOf, hasOwnLights } from '../../service/intelligent/scene-actions';
import type { DeviceRecord } from '../../service/model/device';
import type { SceneStep } from '../../service/model/scene';
import type { SecurityService } from '../../service/security.service';
import type { TextService } from '../../service/text.service';
import { channelIcons } from '../../utils/device-icon-util';
import { isRecord } from '../../utils/shape';
import { getSwitchIndex } from '../../utils/switch-index';

/** What a scene does, one thing in each line. */
export interface SceneLine {
  label: string;
  /** Why it can't be done: what is meant has left the home. */
  fault?: string;
}

interface Context {
  texts: Pick<TextService, 'get' | 'find' | 'language'>;
  ranges: Pick<SecurityService, 'getRangeText' | 'isValidRange'>;
  devices: readonly DeviceRecord[];
}

type Values = Record<string, unknown>;

/** An air conditioner behind a wired controller knows fewer fan speeds than its type. */
const WIRED_AIR_CONDITION = '_TZE200_rpk52nw5';
const PARTS = ['AirCondition', 'FloorHeating', 'FreshAir'];
const HAS_STATES = ['device', 'light'];

export const sceneLines = (actions: readonly SceneStep[], context: Context): SceneLine[] =>
  actions.flatMap((action) =>
    action.type === 'security' ? armingLine(action, context) : deviceLines(action, context),
  );

function armingLine({ payload }: SceneStep, { texts, ranges, devices }: Context): SceneLine {
  const { enable, rangeID } = (payload ?? {}) as { enable?: number; rangeID?: number };
  const label = enable
    ? `${texts.get('security.arm')}: ${ranges.getRangeText(rangeID)}`
    : texts.get('security.withdrawal');
  const isThere = ranges.isValidRange(enable ? rangeID : 999, devices);
  return { label, ...(!isThere && { fault: 'scene.range_deleted' }) };
}

function deviceLines(action: SceneStep, { texts }: Context): SceneLine[] {
  const labels = describe(action, texts);
  const isGone = action.isDelete || !action.name;
  return labels.map((label) => ({ label, ...(isGone && { fault: 'scene_panel.device_deleted' }) }));
}

function describe(action: SceneStep, texts: Context['texts']): string[] {
  const { device = {}, payload } = action;
  const isPanel = hasOwnLights(device.type);
  const kind = isPanel ? 'switch' : getDeviceType(device);
  const channel = isPanel ? (channelOf(payload) ?? 1) : getSwitchIndex(device);
  const name = (isPanel && channelIcons(device.icon)?.[channel]?.name) || action.name || '';
  const { status } = (payload ?? {}) as { status?: unknown };
  const isOn = !!Number(isRecord(status) ? status[channel] : status);
  /** Chinese needs no spaces, and some of the texts bring their own. */
  const say = (...words: string[]) =>
    words.map((word) => word.trim()).join(texts.language === 'zh' ? '' : ' ');
  const word = (key: string) => texts.get(`scene_panel.${key}`);

  switch (kind) {
    case 'switch':
    case 'socket':
    case 'sps':
      return [say(word(isOn ? 'turn_on' : 'turn_off'), name)];
    case 'curtain':
      return [say(word(isOn ? 'close' : 'open'), name)];
    case 'infrared':
      if (device.type !== 'a_c') return [say(name, word('toggle'))];
  }
  if (device.type === 'AudibleAndVisualAlarm') return [say(name, word('trigger_alarm'))];
  if (!HAS_STATES.includes(kind) && !isInfraredRemote(device.type)) return [name];
  if (!name || !isRecord(payload)) return name ? [] : [''];

  const values = (PARTS.map((part) => payload[part]).find(isRecord) ?? payload) as Values;
  const valueOf = (value: unknown) => String((isRecord(value) ? value[channel] : value) ?? '');
  const lines = Object.entries(values)
    .filter(([field]) => field !== 'device')
    .map(([field, value]) => {
      const state = texts.find(`scene_panel.${wordOf(device, field, valueOf(value))}`);
      switch (field) {
        case 'status':
          return say(state ?? '', name);
        case 'targetTemperature':
          return `${say(name, word(field))}: ${Number(value)}℃`;
        case 'Level':
          return `${name}: ${say(word(field), `${valueOf(value)}%`)}`;
        case 'lightTemp':
        case 'lightLevel':
          return `${word(field)}: ${valueOf(value)}%`;
        default:
          return `${say(name, word(field))}: ${state ?? valueOf(value)}`;
      }
    });
  // Whether it is on at all comes first.
  const first = Object.keys(values).indexOf('status');
  return first > 0 ? [lines[first], ...lines.filter((_, index) => index !== first)] : lines;
}

function wordOf({ type = '', modelId }: Partial<DeviceRecord>, field: string, value: string) {
  const isWired = type === 'VeltaAirCondition' && modelId === WIRED_AIR_CONDITION;
  const words: StateWords | undefined = stateWords(isWired ? 'AirCondition' : type)[field];
  return words?.[value] || undefined;
}
