import { environment } from '../../../environments/environment';
import { hostAddress } from '../../utils/host-address';
import { LANGUAGES, languageRow } from '../../utils/languages';

const NAMES = ['cities', 'recommendation/recommendations', 'weatherAreaCode'] as const;

/** The address of a list that is the same for all users of the language. */
export const publicFile = (name: (typeof NAMES)[number], language: string): string =>
  `${hostAddress(environment.staticBase, 'http')}/${name}${languageRow(language).files}.json`;

export const PUBLIC_FILES: readonly string[] = NAMES.flatMap((name) =>
  LANGUAGES.map((language) => publicFile(name, language)),
);
