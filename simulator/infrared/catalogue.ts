/** The library's numbers and names for what it knows. */
export const TYPES = [
  { t: 1, name: 'STB' },
  { t: 2, name: 'TV' },
  { t: 6, name: 'Fan' },
  { t: 7, name: 'A/C' },
  { t: 10, name: 'Internet Box' },
  { t: 15, name: 'Air Purifier' },
];
export const [SET_TOP_BOX, TELEVISION, FAN, AIR_CONDITIONER, NETWORK_BOX] = [1, 2, 6, 7, 10];

const NAMES = [
  'Lumera|光年',
  'Polar|极地',
  'Aurin',
  'Castell',
  'Hoshi',
  '海风',
  'Brisa',
  'Nordal',
  'Arcwell',
  'Belmar',
  'Cirro|卷云',
  'Alto',
  'Halden',
  'iris',
  'Kaldo',
  'Merrow',
  'Solvik',
  'Tessen',
  '远山',
  '3Point',
];
const BRANDS = NAMES.map((names, index) => {
  const [en, zh = en] = names.split('|');
  return { bid: 101 + index, en, zh };
});

/** One make of remote. Those of a group share their power key, and differ in the others. */
export interface Model {
  rid: string;
  t: number;
  bid: number;
  gid: string;
  /** Its place in its group; an air conditioner's, which is a group of its own, in its brand. */
  place: number;
}

const count = (length: number) => Array.from({ length }, (_, index) => index + 1);

export const MODELS: readonly Model[] = TYPES.flatMap(({ t }) =>
  BRANDS.flatMap(({ bid }) =>
    count(3).flatMap((group) =>
      count(t === AIR_CONDITIONER ? 1 : 2).map((model) => ({
        rid: `${t}${bid}${group}${model}`,
        gid: `${t}${bid}${group}`,
        t,
        bid,
        place: t === AIR_CONDITIONER ? group : model,
      })),
    ),
  ),
);

export const brandsIn = (language: string) =>
  BRANDS.map(({ bid, en, zh }) => ({ bid, name: language === 'zh' ? zh : en }));

export function brandNames(bid: number): [en: string, zh: string] {
  const { en, zh } = BRANDS.find((brand) => brand.bid === bid)!;
  return [en, zh];
}

const modelOf = (t: number, brand: string, place: number): Model =>
  MODELS.filter((model) => model.t === t && brandNames(model.bid)[0] === brand)[place - 1];

/** What stands within sight of every hub. The last has no remote in the demo home. */
export const APPLIANCES = {
  tv: modelOf(TELEVISION, 'Lumera', 3),
  setbox: modelOf(SET_TOP_BOX, 'Castell', 1),
  internet_box: modelOf(NETWORK_BOX, 'Alto', 1),
  a_c: modelOf(AIR_CONDITIONER, 'Polar', 1),
  fan: modelOf(FAN, 'Cirro', 1),
  second_a_c: modelOf(AIR_CONDITIONER, 'Nordal', 2),
};

const words = (text: string) => text.split(' ');
const PAD = words('power up down left right ok back menu vol+ vol- mute');
const TUNER = [...PAD, ...words('home ch+ ch- 0 1 2 3 4 5 6 7 8 9 info exit')];
const FAN_KEYS: Record<string, [en: string, zh: string]> = {
  low: ['Low', '低速'],
  middle: ['Middle', '中速'],
  high: ['High', '高速'],
  swing: ['Swing', '摇头'],
  natural: ['Natural', '自然风'],
  sleep: ['Sleep', '睡眠'],
  timer: ['Timer', '定时'],
  anion: ['Ionizer', '负离子'],
  light: ['Light', '灯光'],
};

const climateKeys = (swings: string[]) =>
  words('a d w h r').flatMap((mode) =>
    words('s0 s1 s2 s3').flatMap((fan) =>
      ('ad'.includes(mode) ? [''] : count(15).map((step) => 15 + step)).flatMap((degrees) =>
        swings.map((swing) => `${mode}_${fan}_${degrees}_${swing}_p0`),
      ),
    ),
  );
const SWING_KEYS = words('*_*_*_u0_*_* *_*_*_u1_*_* *_*_*_*_l0_* *_*_*_*_l1_*');

function keysOf({ t, place }: Model): string[] {
  switch (t) {
    case TELEVISION:
      return [
        ...TUNER,
        ...words(place > 1 ? '-/-- signal zoom' : 'source sleep guide usb child_lock'),
      ];
    case SET_TOP_BOX:
      return [...TUNER, ...words('-/-- guide vod previous next red green yellow blue')];
    case NETWORK_BOX:
      return [...PAD, place > 1 ? 'home' : 'boot'];
    case AIR_CONDITIONER:
      // A brand's first takes its swing with the rest of its state, the others take it apart.
      return place > 1
        ? ['on', 'off', ...climateKeys(['_']), ...SWING_KEYS]
        : ['on', 'off', ...climateKeys(words('_ u0_l0 u0_l1 u1_l0 u1_l1'))];
    default:
      return ['power', ...Object.keys(FAN_KEYS).slice(0, place > 1 ? 4 : undefined)];
  }
}

const ZIP = 1;
const hex = (text: string) =>
  [...text].map((letter) => letter.charCodeAt(0).toString(16).toUpperCase()).join('');

/** @param only the keys that a group is tried with */
export function codeSet(model: Model, language: string, only?: readonly string[]) {
  const { rid, gid } = model;
  const entries = keysOf(model)
    .filter((key) => !only || only.includes(key))
    .map((key) => {
      const kn = model.t === FAN ? FAN_KEYS[key]?.[language === 'zh' ? 1 : 0] : undefined;
      return [key, { src: hex(`${key === 'power' ? gid : rid} ${key}`), kn }];
    });
  return {
    rid,
    gid,
    zip: ZIP,
    rc_command: Object.fromEntries(entries) as Record<string, { src: string }>,
  };
}

/** The key that an appliance sees in what a hub sends; nothing when the code is another make's. */
export function keyIn(code: string, { rid, gid }: Model): string | undefined {
  if (!code.startsWith(`0${ZIP}`)) return undefined;
  const text = code.slice(2).replace(/../g, (pair) => String.fromCharCode(parseInt(pair, 16)));
  const [make, key] = text.split(' ');
  return make === rid || make === gid ? key : undefined;
}
