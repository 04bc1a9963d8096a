import { type Shape, list, record, text } from '../../../utils/shape';

/** A province, a city or a district. Provinces have no code. */
export interface Place {
  name: string;
  code: string;
  parts: Place[];
}

/** Reads the weather service's list. Codes are texts here, whatever they are there. */
export const places: Shape<Place[]> = (value) =>
  list(record({ n: text, a: text, c: places }))(value)
    .filter(({ n }) => n)
    .map(({ n, a, c }) => ({ name: n, code: a, parts: c }));

/** "Zhejiang·Hangzhou·Xihu" */
export const placeText = (way: readonly Place[]): string => way.map(({ name }) => name).join('·');

/** Where a code stands twice, the last one counts. */
export function placeOfCode(provinces: readonly Place[], code: string): string | undefined {
  const ways = provinces.flatMap((province) =>
    province.parts.flatMap((city) =>
      city.code === code
        ? [[province, city]]
        : city.parts.filter((it) => it.code === code).map((it) => [province, city, it]),
    ),
  );
  return code && ways.length ? placeText(ways.at(-1)!) : undefined;
}
