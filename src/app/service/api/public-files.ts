import { environment } from '../../../environments/environment';
import { hostAddress } from '../../utils/host-address';

const NAMES = [
  'cities.json',
  'cities_en.json',
  'recommendation/recommendations.json',
  'recommendation/recommendations_en.json',
  'weatherAreaCode.json',
  'weatherAreaCode_en.json',
] as const;
export type PublicFile = (typeof NAMES)[number];

/** The address of a file that is the same for all users. */
export const publicFile = (name: PublicFile): string =>
  `${hostAddress(environment.staticBase, 'http')}/${name}`;

export const PUBLIC_FILES: readonly string[] = NAMES.map(publicFile);
