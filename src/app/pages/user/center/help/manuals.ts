import { languageRow } from '../../../../utils/languages';
import { type Shape, type Shaped, list, record, text } from '../../../../utils/shape';

/** "h1", "h2" and "p" hold a text, "img" the name of a picture's file. */
const block = record({ type: text, text });
const chapter = record({ title: text, notes: text, content: list(block) });
/** Has chapters, or its `url`: its path on the help site. */
const entry = record({ name: text, icon: text, content: list(chapter), url: text });
const series = record({ series: text, devices: list(entry) });

export type ManualEntry = Shaped<typeof entry>;
export type ManualSeries = Shaped<typeof series>;

/** Where a manual stands in its list. The locks' list has no series. */
export interface ManualPlace {
  seriesIndex?: string | number;
  index: string | number;
}

/** Nothing when the file can't be read. */
function read<T>(name: string, language: string, item: Shape<T>): Promise<T[] | undefined> {
  return fetch(`assets/json/${name}${languageRow(language).files}.json`)
    .then((reply) => reply.json())
    .then(list(item), () => undefined);
}

export const readManuals = (language: string) => read('manuals', language, series);
export const readLockManuals = (language: string) => read('lock', language, entry);

/** Empty where the place points at nothing. */
export function manualAt(
  kept: readonly unknown[],
  { seriesIndex, index }: ManualPlace,
): ManualEntry {
  const entries = seriesIndex === undefined ? kept : series(kept[Number(seriesIndex)]).devices;
  return entry(entries[Number(index)]);
}
