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
  /** "He with his finger unlocked" */
  isVerbLast?: boolean;
}

/** The languages of the app. A new one is a row here, and its texts in `assets/i18n/`. */
const ROWS = {
  zh: {
    ...{ label: '中文', cloud: 'zh_cn', files: '', manual: 'cn.html', gap: '', isVerbLast: true },
    offeredScenes: { back: '回家', leave: '离家' },
  },
  en: {
    ...{ label: 'English', cloud: 'en', files: '_en', manual: 'en.html', gap: ' ' },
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

export const joinWords = (texts: { readonly language: string }, ...words: string[]): string =>
  words
    .map((word) => word.trim())
    .filter(Boolean)
    .join(languageRow(texts.language).gap);
