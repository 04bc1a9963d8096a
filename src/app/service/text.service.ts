import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { AppLanguage } from '../utils/languages';

/** What plain functions need to put something into words. */
export type Texts = Pick<TextService, 'get' | 'find' | 'language'>;

/**
 * The texts of the current language, as texts only: a key that names a table ("home") is no text,
 * and an empty text is one. The tables are loaded before the first page opens, so all is synchronous.
 */
@Injectable({ providedIn: 'root' })
export class TextService {
  private readonly translate = inject(TranslateService);

  /** Selects the language; its table is there once the promise has settled. */
  async use(language: AppLanguage): Promise<void> {
    await firstValueFrom(this.translate.use(language));
    document.documentElement.lang = language;
  }

  /** The text of the key, or undefined when the tables hold none. */
  find(key: string): string | undefined {
    const entry = this.entry(key);
    return typeof entry === 'string' ? entry : undefined;
  }

  /** The text of the key, or the key itself: titles may be plain texts. */
  get(key: string): string {
    return this.find(key) ?? key;
  }

  /** A list of texts, such as "add_room.floors". */
  list(key: string): readonly string[] {
    const entry = this.entry(key);
    return Array.isArray(entry) ? (entry as string[]) : [];
  }

  /** A whole table, such as "device_type". */
  table(key: string): Readonly<Record<string, string>> {
    const entry = this.entry(key);
    return entry && typeof entry === 'object' ? (entry as Record<string, string>) : {};
  }

  get language(): string {
    return this.translate.getCurrentLang() ?? '';
  }

  private entry(key: string): unknown {
    const language = this.translate.getCurrentLang();
    let entry: unknown = language ? this.translate.getTranslations(language) : undefined;
    // Some keys hold dots themselves, so the rest of the key is tried as a whole first.
    for (let rest = key; entry && typeof entry === 'object';) {
      if (Object.hasOwn(entry, rest)) return (entry as Record<string, unknown>)[rest];
      const dot = rest.indexOf('.');
      const head = rest.slice(0, dot);
      if (dot < 0 || !Object.hasOwn(entry, head)) return undefined;
      entry = (entry as Record<string, unknown>)[head];
      rest = rest.slice(dot + 1);
    }
    return undefined;
  }
}
