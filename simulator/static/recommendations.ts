/*
 * Builds two proposed scenes as plain objects, in the language asked for. The texts come from
 * WORDS, the device lists name the kinds of device for a step, and the origin is put before the
 * image paths. Each call makes new scenes, but the device lists and EVERY_DAY are shared between
 * them, so callers must not change these in place.
 */
import type { Language } from './places.ts';

const EVERY_DAY = [1, 1, 1, 1, 1, 1, 1];
const LIGHTS = ['Switch_1gang', 'Switch_2gang', 'Switch_3gang', 'Light_1gang'];
const CURTAINS = ['Curtain_1gang', 'Curtain_2gang', 'CurtainMotor'];

const WORDS: Record<Language, Record<string, string>> = {
  en: {
    film: 'Film night',
    filmText: 'Closes the curtains and dims the lights. Needs a curtain and a light.',
    hall: 'Coming home',
    hallText: 'Lights the hall after dark. Needs a motion sensor and a light.',
    closeCurtain: 'Close the curtains',
    lightOff: 'Switch the light off',
    someone: 'Somebody passes',
    lightOn: 'Switch the light on',
  },
  zh: {
    film: '观影时刻',
    filmText: '关闭窗帘并调暗灯光。需要窗帘和灯。',
    hall: '回家亮灯',
    hallText: '天黑后有人经过时自动开灯。需要人体传感器和灯。',
    closeCurtain: '关闭窗帘',
    lightOff: '关灯',
    someone: '有人经过',
    lightOn: '开灯',
  },
};

/** Scenes that the scenes page proposes. One without a trigger is started by hand. */
export function recommendations(language: Language, origin: string): object[] {
  // The keys are plain strings to the type checker, so a new one must be added to both languages
  // by hand.
  const say = WORDS[language];
  // "After dark" in the second scene is a fixed span, from 18:00 to 23:59.
  return [
    {
      name: say['film'],
      desc: say['filmText'],
      image: `${origin}/recommendation/film.svg`,
      action: [
        { type: 'device', text: say['closeCurtain'], device: CURTAINS },
        { type: 'device', text: say['lightOff'], delay: 3, device: LIGHTS },
      ],
    },
    {
      name: say['hall'],
      desc: say['hallText'],
      image: `${origin}/recommendation/coming-home.svg`,
      logic: 'and',
      validTime: { wholeDay: 0, start: '18:00', end: '23:59', repeat: EVERY_DAY },
      trigger: [
        { type: 'device', text: say['someone'], device: ['PIRSensor', 'HumanPresenceSensor'] },
      ],
      action: [{ type: 'device', text: say['lightOn'], device: LIGHTS }],
    },
  ];
}
