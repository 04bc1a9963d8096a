import { type DeviceType, typesOfGroup, typesWith } from '../device/device-types';
import { isCurtainMotorAuxSwitch } from '../device/type-lists';
import type { EditingScene, SceneStep } from '../model/scene';
import type { TemplateScene } from '../model/template';
import { LANGUAGES, languageRow } from '../../utils/languages';

const SWITCHES = typesWith('lamp');
const CLIMATE = typesWith('climate');
const CURTAINS = typesOfGroup('curtain').filter((type) => !isCurtainMotorAuxSwitch(type));
const SOCKETS = typesWith('plug');

/** What each action is for, in words of the "scene_template" texts, and the devices that can do it. */
type Place = readonly [words: readonly string[], devices: readonly DeviceType[]];

const TEMPLATES: readonly { name: 'back' | 'leave'; icon: string; places: readonly Place[] }[] = [
  {
    name: 'back',
    icon: 'at-home',
    places: [
      [['open', 'lamp'], SWITCHES],
      [['air_condition_action'], CLIMATE],
      [['close_curtain'], CURTAINS],
    ],
  },
  {
    name: 'leave',
    icon: 'egress',
    places: [
      [['close', 'lamp'], SWITCHES],
      [['close', 'lamp'], SWITCHES],
      [['close', 'air_condition'], CLIMATE],
      [['open_curtain'], CURTAINS],
      [['close', 'socket'], SOCKETS],
      [['close', 'socket'], SOCKETS],
    ],
  },
];

/**
 * The scenes that nearly every home wants, for the user to fill with his own devices.
 * @param taken the names of the home's scenes: one of the family may have made them in another language
 */
export const sceneTemplates = (
  texts: Readonly<Record<string, string>>,
  taken: readonly (string | undefined)[],
): EditingScene[] =>
  TEMPLATES.filter(
    ({ name }) => !LANGUAGES.some((each) => taken.includes(languageRow(each).offeredScenes[name])),
  )
    .map(({ name, icon, places }) => ({
      id: '',
      name: texts[name] ?? '',
      icon,
      is_template: true,
      conditions: [{ type: 'manual' }],
      actions: places.map(([words, filterDevices]): SceneStep => ({
        type: 'device',
        text: words.map((word) => texts[word]).join(''),
        is_template: true,
        filterDevices,
      })),
    }))
    .filter((template) => template.name);

const STARTERS = {
  back: 'at-home',
  leave: 'egress',
  day: 'daytime',
  sleep: 'nighttime',
  meals: 'have-meals',
  play: 'entertainment',
};

/** The empty scenes that an installer's new template starts with. */
export const engModeTemplates = (texts: Readonly<Record<string, string>>): TemplateScene[] =>
  Object.entries(STARTERS).map(([name, icon], index) => ({
    id: String(index + 1),
    name: texts[name] ?? '',
    icon,
    lists: [],
    actionNum: 0,
    missed: false,
  }));
