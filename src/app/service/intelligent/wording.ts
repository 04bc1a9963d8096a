/*
 * Turns the steps of a scene into words, in the language of the texts passed in. Triggers enter by
 * conditionWording and actions by actionWording, which choose by the step's type and hand timers,
 * sensors and devices to helpers. Both return a Wording, kept in parts until sentence or wholeText
 * joins them. Device actions and device timers share settingsOf, which leaves out whatever has no
 * word. No state is kept between calls.
 */
import { joinWords, languageRow } from '../../utils/languages';
import { fieldWord } from '../device/state-words';
import { SecurityDeviceID, isDetector, seesPeople } from '../device/type-lists';
import type { SceneStep, StepDevice, StepPayload } from '../model/scene';
import { WHOLE_HOUSE } from '../model/security';
import type { Texts } from '../text.service';
import { timeText } from './clock-time';
import { hasStatus, optionsOf, stepKind, stepName, stepValue, valuesOf } from './device-states';
import { DAY_PRESETS, dayNames, presetOf } from './weekdays';

/** A trigger or an action in words, around what it is about: "Turn on ", "Hall light", "". */
export interface Wording {
  /**
   * The parts already carry their gaps and punctuation, so they are joined without a separator.
   */
  before: string;
  subject: string;
  after: string;
  /** What else an action sets. */
  settings: Setting[];
}

/**
 * The field stays beside its words so that getTimerAction can pick and order settings by it.
 */
export interface Setting {
  field: string;
  /** "Mode" */
  name: string;
  /** "Cooling" */
  value: string;
}

/** Some of the texts bring their own. */
const gap = (texts: Texts) => languageRow(texts.language).gap;

/**
 * A gap goes in only between two parts that are both there: "On" and "X" give "On X", but an empty
 * first part leaves just "X". The outer parts are trimmed first, so a text that ends in a space
 * doesn't yield two.
 */
const wording = (texts: Texts, before: string, subject = '', after = ''): Wording => ({
  before: before.trim() + (before && subject && gap(texts)),
  subject,
  after: (after && subject && gap(texts)) + after.trim(),
  settings: [],
});

export const sentence = ({ before, subject, after }: Wording): string => before + subject + after;
export const settingText = ({ name, value }: Setting): string => `${name}: ${value}`;

/** All in one line. */
export const wholeText = (words: Wording): string =>
  [sentence(words), ...words.settings.map(settingText)].join(' ').trim();

const GONE: Readonly<Partial<Record<string, string>>> = {
  scene: 'scene.scene_deleted',
  security: 'scene.range_deleted',
};

/** What is said of a step whose device, scene or range has left the home. */
export const goneKey = ({ type }: SceneStep): string => GONE[type] ?? 'scene.device_deleted';

// Triggers.

/** Air quality: the field that holds the limit, its words, and its unit. */
const LIMITS = [
  ['CO2MeasuredValueUpper', 'high_co2', 'ppm'],
  ['CO2MeasuredValueLower', 'low_co2', 'ppm'],
  ['PM25MeasuredValueUpper', 'high_pm25', 'ug/m³'],
  ['PM25MeasuredValueLower', 'low_pm25', 'ug/m³'],
  ['TemperatureUpper', 'high_temp', '℃'],
  ['TemperatureLower', 'low_temp', '℃'],
  ['HumidityUpper', 'high_humidy', '%'],
  ['HumidityLower', 'low_humidy', '%'],
] as const;
/**
 * A level that is not listed here is worded as "bad" by sensorState.
 */
const AIR_LEVELS: Readonly<Record<string, string>> = { 1: 'good', 5: 'normal' };

const conditionWords = (texts: Texts) => (key: string) =>
  texts.find(`scene_condition.${key}`) ?? '';

/**
 * Types that have no case end in unknownWording, so a stored step still gets some words instead of
 * an error.
 */
export function conditionWording(condition: SceneStep, texts: Texts): Wording {
  const { type, payload = {}, device = {} } = condition;
  const word = conditionWords(texts);
  const says = (state: string) => wording(texts, '', stepName(condition), state);
  switch (type) {
    case 'manual':
      return wording(texts, texts.get('scene.action_manual'));
    case 'timer':
      return timerWording(payload, texts);
    case 'lock':
      // Only 8 is the outside case; a missing status becomes NaN and falls to the inside one.
      return says(word(Number(payload.status) === 8 ? 'lock_external' : 'lock_internal'));
    case 'sensor':
      return says(sensorState(device, payload, texts));
    case 'device':
      // Under the type "device" a sensor is worded by its enable flag; its alarms come under the
      // type "sensor".
      if (stepKind(condition) === 'sensor') {
        return says(word(payload.enable ? 'single_on' : 'single_off'));
      }
      // Must come before the on and off below, which would otherwise word a status such as { 1: 5
      // } as a plain switch state.
      if (device.type?.includes('BlemeshFree')) return says(word('triggered'));
      if (stepKind(condition) === 'curtain') {
        // For a curtain a set status means closed, as it also does in deviceWording.
        return says(word(hasStatus(condition) ? 'is_closed' : 'is_open'));
      }
      return says(word(hasStatus(condition) ? 'on' : 'off'));
    default:
      return unknownWording(condition, texts);
  }
}

/** Another version of the app has stored it. */
const unknownWording = (step: SceneStep, texts: Texts): Wording =>
  wording(texts, '', stepName(step) || texts.get('scene_panel.unknown'));

function timerWording(timer: StepPayload, texts: Texts): Wording {
  const word = conditionWords(texts);
  const time = timeText(timer, texts);
  // Comes before the days are looked at, so a timer that runs once never has its repeat put into
  // words.
  if (Number(timer.oneTime) === 1) {
    // The space is put in by hand because it is wanted in Chinese as well, where wording would add
    // no gap: "07:30 仅一次".
    return { ...wording(texts, '', time), after: ` ${word('once')}` };
  }
  const days = timer.repeat ?? DAY_PRESETS.every_day;
  const preset = presetOf(days);
  // Every day has a whole phrase of its own and takes neither the "every week" words nor the
  // suffix.
  if (preset === 'every_day') return wording(texts, word(preset), time);
  // With [0, 1, 0, 1, 0, 0, 0] there is no preset, so the days are listed: "Tues、Thur". Spaces
  // between the three pieces must come from the texts, as wording trims only the ends.
  const named = preset ? word(preset) : dayNames(days, texts, '_abb');
  return wording(texts, word('every_week') + named + word('suffix'), time);
}

function sensorState({ type }: StepDevice, payload: StepPayload, texts: Texts): string {
  const word = conditionWords(texts);
  const alarm = Number(payload.firstAlarm ?? 0);
  if (isDetector(type)) return word('when_triggered');
  // Has to precede the next check, where an alarm of 2 would count as merely having detected
  // someone.
  if (type === 'FallDetector' && alarm === 2) return word('fall_detected');
  if (type === 'FallDetector' || seesPeople(type)) {
    // The delay is part of the text's key, and 0 or a missing one becomes 1:
    // "no_one_for_1_minute". A delay without such a text leaves the state empty.
    return word(alarm ? 'detected_someone' : `no_one_for_${payload.delay || 1}_minute`);
  }
  if (type !== 'AirQualitySensor') return word(alarm ? 'single_on' : 'single_off');
  if ('AQI' in payload) {
    return `${word('air_quality')}：${word(AIR_LEVELS[String(payload['AQI'])] ?? 'bad')}`;
  }
  // The first row whose field is present wins, in the order of LIMITS. The test is for presence,
  // so a limit of 0 still gives "0℃"; with no limit at all the state is empty.
  const [field, key, unit] = LIMITS.find(([name]) => name in payload) ?? [];
  return field ? `${word(key!)}：${String(payload[field])}${unit}` : '';
}

// Actions.

const panelWords = (texts: Texts) => (key: string | 0 | undefined) =>
  (key && texts.find(`scene_panel.${key}`)) || '';

export function actionWording(action: SceneStep, texts: Texts): Wording {
  const { type, payload = {}, name } = action;
  switch (type) {
    case 'notification':
      return wording(texts, texts.get('scene.action_push'));
    case 'scene':
      // The colon is added only when a name follows it.
      return wording(texts, texts.get('scene.manual_scene') + (name ? ':' : ''), name);
    case 'security': {
      // Disarming returns before the range is read, so its words never name one.
      if (!payload.enable) return wording(texts, texts.get('security.withdrawal'));
      const isWhole = Number(payload.rangeID) === WHOLE_HOUSE;
      const range = isWhole ? texts.get('security.whole_arming') : payload.rangeText;
      return wording(texts, `${texts.get('security.arm')}:`, range);
    }
    default:
      return deviceWording(action, texts);
  }
}

/**
 * The order of the checks decides: the kinds with a fixed phrase return early, and only what is
 * left gets its power word and list of settings.
 */
function deviceWording(action: SceneStep, texts: Texts): Wording {
  const { id, device = {}, payload = {} } = action;
  const word = panelWords(texts);
  const name = stepName(action);
  const kind = stepKind(action);
  // A step that is not marked as stored goes on even without a kind.
  if (action.stored && !kind) return unknownWording(action, texts);
  const turn = (isOn: unknown) => wording(texts, word(isOn ? 'turn_on' : 'turn_off'), name);

  if (kind === 'sensor') return turn(payload.enable);
  if (kind === 'switch' || kind === 'socket' || kind === 'sps') return turn(hasStatus(action));
  if (kind === 'curtain') return wording(texts, word(hasStatus(action) ? 'close' : 'open'), name);
  if (id === SecurityDeviceID) return wording(texts, texts.get('security.security'));
  // The infrared type "a_c" is let through, since it has modes to list: "On X Mode: Heating".
  if (kind === 'infrared' && device.type !== 'a_c') return wording(texts, '', name, word('toggle'));
  if (device.type === 'AudibleAndVisualAlarm') {
    return wording(texts, '', name, word('trigger_alarm'));
  }
  // Compared with undefined, so that a level of 0 is still worded.
  if (payload['Level'] !== undefined) {
    const level = joinWords(texts, word('Level'), `${String(stepValue(action, 'Level'))}%`);
    // Set directly, because wording would put a gap before the colon.
    return { ...wording(texts, '', name), after: `: ${level}` };
  }
  // Without a word for the status this is empty, and the sentence starts with the name: "X Fan
  // Mode: 3rd Gear".
  const power = valueWord(action, 'status', texts);
  return { ...wording(texts, power, name), settings: settingsOf(action, texts) };
}

/** The word of a field's value: "Cooling". Empty where the device has none for it. */
export const valueWord = (step: SceneStep, field: string, texts: Texts): string =>
  panelWords(texts)(optionsOf(step.device ?? {})[field]?.[String(stepValue(step, field))]);

const UNITS: Readonly<Record<string, string>> = {
  targetTemperature: '℃',
  lightTemp: '%',
  lightLevel: '%',
};

/** What an action sets besides on and off, in the record's order; nothing for which there is no word. */
export const settingsOf = (action: SceneStep, texts: Texts): Setting[] =>
  Object.keys(valuesOf(action.payload))
    .filter((field) => field !== 'status')
    .map((field) => {
      // Going through a number tidies the stored text: "26.50" is shown as 26.5℃. What is no
      // number gives an empty value, which the filter below drops.
      const amount = Number(stepValue(action, field));
      const value = Object.hasOwn(UNITS, field)
        ? (Number.isFinite(amount) && `${amount}${UNITS[field]}`) || ''
        : valueWord(action, field, texts);
      return { field, name: panelWords(texts)(fieldWord(field)), value };
    })
    .filter(({ name, value }) => name && value);

/** "Delay for 1 min 30 seconds". */
export function delayText(seconds: number, texts: Texts): string {
  // Hours are not wrapped into days, while minutes and seconds stay below 60: 90 gives 0, 1 and
  // 30.
  const parts = [
    [Math.floor(seconds / 3600), 'hour'],
    [Math.floor(seconds / 60) % 60, 'minute'],
    [seconds % 60, 'seconds'],
  ] as const;
  // A part of zero loses its unit along with its count, so 3600 leaves just "1" and "hour".
  const words = parts.flatMap(([count, unit]) =>
    count ? [String(count), texts.get(`scene.${unit}`)] : [],
  );
  return joinWords(texts, texts.get('scene.delay_time'), ...words);
}

/** These need no name beside their value, and come first. */
const PLAIN_FIELDS = ['workMode', 'fanMode', 'systemMode', 'targetTemperature'];

/** A state of a device's timer in few words: "Power On Cooling 26℃". */
export function getTimerAction(payload: StepPayload, device: StepDevice, texts: Texts): string {
  // No name or id is needed, as only the payload and the device are read from it here.
  const step = { type: 'device', payload, device };
  const settings = settingsOf(step, texts);
  // For { SleepMode: 1, fanMode: 5, status: 0 } the parts are "Power Off", then the bare "Auto",
  // then "Sleep Mode On". Plain fields that are absent give undefined, which the filter takes out
  // before joining.
  return [
    'status' in valuesOf(payload) &&
      panelWords(texts)(hasStatus(step) ? 'device_on' : 'device_off'),
    ...PLAIN_FIELDS.map((plain) => settings.find(({ field }) => field === plain)?.value),
    ...settings
      .filter(({ field }) => !PLAIN_FIELDS.includes(field))
      .map(({ name, value }) => joinWords(texts, name, value)),
  ]
    .filter(Boolean)
    .join(' ');
}
