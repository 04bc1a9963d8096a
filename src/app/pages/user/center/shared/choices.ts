import { LANGUAGES, languageRow } from '../../../../utils/languages';

/** What the dashboard can open on, beside a room. The texts are "center.<value>". */
export const START_VIEWS = [
  { value: 'common_device', icon: 'star' },
  { value: 'dashboard', icon: 'rooms' },
] as const;

export const LANGUAGE_CHOICES = [
  { code: 'default', label: 'center.default_lang' },
  ...LANGUAGES.map((code) => ({ code, label: languageRow(code).label })),
] as const;

/** @param stored the user's choice on this phone, if he has made one */
export const chosenLanguage = (stored: string | null) =>
  LANGUAGE_CHOICES.find(({ code }) => code === stored) ?? LANGUAGE_CHOICES[0];
