import type { IconName } from '../../../components/icon/icon.component';
import type { IrCodeSet } from '../../../service/infrared/key-payload';

/** Where the keys of a remote for a screen lie, by the library's names for them. */
export interface KeyLayout {
  /** Left and right of the power key. */
  corners: readonly [string, string];
  /** Between the rockers. */
  middle: readonly [string, string];
  /** Those that look unavailable when the code set lacks them. */
  marked: readonly string[];
  /** What has channels has their rocker, numbers, and a list of its other keys. */
  tuner?: {
    /** Left and right of the zero; empty for no key. */
    besideZero: readonly [string, string];
    /** They stay out of the list. */
    normalKeys: readonly string[];
    /** The table of texts that names the others. */
    labels: string;
  };
  /** The only ones that work in the first stage of a trial, where that has more than the power key. */
  trialKeys?: readonly string[];
}

export const DIGITS = [...'123456789'];
const ROCKERS = ['ch+', 'ch-', 'vol+', 'vol-'];
const NUMBERS = [...DIGITS, '0', '-/--'];
const NORMAL = [
  ...NUMBERS,
  ...ROCKERS,
  'back',
  'left',
  'right',
  'up',
  'down',
  'menu',
  'ok',
  'power',
];

export const TELEVISION: KeyLayout = {
  corners: ['source', 'menu'],
  middle: ['home', 'back'],
  marked: [...NUMBERS, ...ROCKERS, 'source', 'menu', 'home', 'back', 'info'],
  tuner: {
    besideZero: ['-/--', 'info'],
    normalKeys: [...NORMAL, 'source'],
    labels: 'tv',
  },
};

export const SET_TOP_BOX: KeyLayout = {
  corners: ['home', 'menu'],
  middle: ['mute', 'back'],
  marked: ['mute', '-/--'],
  tuner: { besideZero: ['', '-/--'], normalKeys: [...NORMAL, 'mute'], labels: 'setbox' },
  trialKeys: ['power', 'ch+', 'vol+'],
};

export const NETWORK_BOX: KeyLayout = {
  corners: ['boot', 'menu'],
  middle: ['mute', 'back'],
  marked: ['boot', 'menu', 'mute', 'back', 'vol+', 'vol-'],
};

export const KEY_ICONS: Partial<Record<string, IconName>> = {
  power: 'power',
  source: 'source',
  menu: 'menu',
  home: 'home',
  boot: 'home',
  back: 'return',
  mute: 'volume-mute',
  'ch+': 'shut',
  'ch-': 'open',
  'vol+': 'add',
  'vol-': 'less',
};

/** The names of a code set's keys that have no place of their own; whole numbers come first. */
export const keysBesides = (placed: readonly string[], codes?: IrCodeSet): string[] =>
  Object.keys(codes?.rc_command ?? {}).filter((key) => !placed.includes(key));
