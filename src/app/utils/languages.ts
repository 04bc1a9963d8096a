export interface LanguageRow {
  /** Its own name, so that it is found from any other. */
  label: string;
  /** What the cloud calls it. */
  cloud: string;
  /** Ends the names of the lists that there are in each language: "cities_en.json". */
  files: string;
  /** The file of a web manual. */
  manual: string;
  /** What stands between two words. */
  gap: string;
  /** The scenes that every home is offered: their names in `scene_template`, to know them in a family of two languages. */
  offeredScenes: { back: string; leave: string };
  /** What its words are made of, as in a regular expression's brackets: "A-Za-zÄÖÜäöüß". */
  letters: string;
  /** "He with his finger unlocked" */
  isVerbLast?: boolean;
}

/**
 * The languages of the app. A new one is a row here, its texts in `assets/i18n/`, and its manuals in `assets/json/`.
 * The cloud must have both legal texts in it first, or no phone learns of newer ones; the help site its web manuals,
 * and the static host the lists of `api/public-files.ts`.
 */
const ROWS = {
  zh: {
    label: '中文',
    cloud: 'zh_cn',
    files: '',
    manual: 'cn.html',
    gap: '',
    letters: '\u4e00-\u9fa5',
    offeredScenes: { back: '回家', leave: '离家' },
    isVerbLast: true,
  },
  en: {
    label: 'English',
    cloud: 'en',
    files: '_en',
    manual: 'en.html',
    gap: ' ',
    letters: 'A-Za-z',
    offeredScenes: { back: 'Back', leave: 'Leave' },
  },
} as const satisfies Record<string, LanguageRow>;

export type AppLanguage = keyof typeof ROWS;

export const LANGUAGES = Object.keys(ROWS) as readonly AppLanguage[];

export const isAppLanguage = (language: string | null | undefined): language is AppLanguage =>
  LANGUAGES.some((one) => one === language);

/** English for whatever the app doesn't speak. */
export const languageRow = (language: string | null | undefined): LanguageRow =>
  ROWS[isAppLanguage(language) ? language : 'en'];

/** Of all languages: the members of a home share its names. */
export const LETTERS = Object.values(ROWS)
  .map(({ letters }) => letters)
  .join('');

export const joinWords = (texts: { readonly language: string }, ...words: string[]): string =>
  words
    .map((word) => word.trim())
    .filter(Boolean)
    .join(languageRow(texts.language).gap);
