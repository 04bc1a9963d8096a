import { LETTERS, languageRow } from './languages';

/** The longest legal name by kind, counted by `textLength`. A kind that is missing here has no limit. */
export const lengthRules = {
  username: 20,
  room_name: 20,
  device_name: 20,
  home_name: 20,
  scene_name: 20,
  automation_name: 20,
  linkage_name: 20,
  template_name: 40,
  security_range_name: 20,
  lock_key_name: 20,
  /** One box of a password that is typed digit by digit. */
  temporary_password: 1,
} as const;

/** What can be named: true where a name keeps to the languages' letters and digits. */
const NAME_KINDS = {
  device_name: true,
  room_name: true,
  scene_name: true,
  automation_name: true,
  linkage_name: true,
  lightGroup_name: true,
  lightScene_name: true,
  home_name: false,
  template_name: false,
  security_range_name: false,
  lock_key_name: false,
  remote_key_name: false,
  contact_name: false,
  username: false,
  nickname: false,
} as const;

export type NameKind = keyof typeof NAME_KINDS;

export const isPlainName = (kind: NameKind): boolean => NAME_KINDS[kind];

/** The length of a name as the cloud counts it: a character outside Latin-1 takes two places. */
export function textLength(text: string): number {
  let length = 0;
  for (const unit of text.trim().split('')) length += unit > 'ÿ' ? 2 : 1;
  return length;
}

/**
 * Blanks are allowed where the language has them.
 * @param own words that the app itself proposes: they stay as they are, such as "A.C."
 */
export function removeForbidden(
  name: string,
  language: string | null,
  own: readonly string[] = [],
): string {
  const forbidden = `[^${LETTERS}0-9${languageRow(language).gap && '\\s'}]`;
  const kept = own
    .map((word) => word.trim())
    .filter((word) => word.search(forbidden) >= 0)
    .map((word) => word.replace(/[^\p{L}\d\s]/gu, '\\$&'));
  const parts = RegExp([...kept, `(${forbidden})`].join('|'), 'g');
  return name.replace(parts, (part, bad?: string) => (bad ? '' : part));
}

export type PasswordFault = 'minimum_length' | 'password_format_incorrect';

/** What is wrong with a new password ("login.<fault>" says it), or the empty text. */
export function passwordFault(password: string): PasswordFault | '' {
  if (password.length < 6) return 'minimum_length';
  return password.length <= 25 && /[A-Za-z]/.test(password) && /[0-9]/.test(password)
    ? ''
    : 'password_format_incorrect';
}
