/** What the dashboard can open on, beside a room. The texts are "center.<value>". */
export const START_VIEWS = [
  { value: 'common_device', icon: 'star' },
  { value: 'dashboard', icon: 'rooms' },
] as const;

/** Each language bears its own name, so that it is found from any other. */
export const LANGUAGES = [
  { code: 'default', label: 'center.default_lang' },
  { code: 'zh', label: '中文' },
  { code: 'en', label: 'English' },
] as const;

/** @param stored the user's choice on this phone, if he has made one */
export const chosenLanguage = (stored: string | null) =>
  LANGUAGES.find(({ code }) => code === stored) ?? LANGUAGES[0];
