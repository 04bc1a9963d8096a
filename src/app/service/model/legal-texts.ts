import type { AppLanguage } from '../../utils/languages';

export type LegalText = 'agreement' | 'policy';

/** One version of a legal text, with its address in each language. */
export interface TermRecord {
  version: string;
  url: Record<AppLanguage, string>;
}

/** The legal texts that were accepted on this phone. */
export type TermData = Partial<Record<LegalText, TermRecord>>;

/**
 * `termData` is there when the cloud has told something new. The user is to accept it first if it `needUpdate`;
 * else only places have changed.
 */
export interface TermCheck {
  needUpdate: boolean;
  termData: TermData | null;
}
