/*
 * Builds each public document when its path's function is called, so nothing is made on import.
 * Cities and area codes are two shapes of the tree from provinces(); the recommendations also need
 * the caller's origin for their image links.
 */
import { recommendations } from './recommendations.ts';
import { provinces, type Language, type Place } from './places.ts';

/** The public files that the app loads beside the cloud's own interface, by path. */
export const PUBLIC_FILES: Record<string, (origin: string) => unknown> = {
  '/cities.json': () => cityNames('zh'),
  '/cities_en.json': () => cityNames('en'),
  '/weatherAreaCode.json': () => areaCodes('zh'),
  '/weatherAreaCode_en.json': () => areaCodes('en'),
  '/recommendation/recommendations.json': (origin) => recommendations('zh', origin),
  '/recommendation/recommendations_en.json': (origin) => recommendations('en', origin),
};

function cityNames(language: Language): unknown {
  return provinces(language).map(({ name, parts }) => ({
    name,
    child: parts.map((city) => ({ name: city.name })),
  }));
}

/**
 * Each level nests under c, down to the districts; provinces carry a name but no code.
 */
function areaCodes(language: Language): unknown {
  const coded = ({ name, code }: Place) => ({ n: name, a: code });
  return provinces(language).map((province) => ({
    n: province.name,
    c: province.parts.map((city) => ({ ...coded(city), c: city.parts.map(coded) })),
  }));
}
