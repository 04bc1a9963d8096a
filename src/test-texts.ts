/*
 * Follows a dotted key through a language's JSON table: where a part is missing or the key ends at
 * a group, `find` gives undefined and `get` the key itself.
 */
import type { Texts } from './app/service/text.service';
import en from './assets/i18n/en.json';
import zh from './assets/i18n/zh.json';

function textsOf(language: string, table: unknown): Texts {
  const find = (key: string) => {
    const entry = key
      .split('.')
      .reduce((part, name) => (part as Record<string, unknown> | undefined)?.[name], table);
    return typeof entry === 'string' ? entry : undefined;
  };
  return { language, find, get: (key) => find(key) ?? key };
}

/** The app's texts, for tests without Angular. */
export const english = textsOf('en', en);
export const chinese = textsOf('zh', zh);
