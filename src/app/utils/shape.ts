/**
 * Reads a value that came from outside as a T. It never fails: what is missing or odd reads as the empty T,
 * so that one strange record never hides the others.
 */
export type Shape<T> = (value: unknown) => T;

/** What a shape reads: `type RoomReply = Shaped<typeof roomReply>`. */
export type Shaped<S extends Shape<unknown>> = ReturnType<S>;

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const anything: Shape<unknown> = (value) => value;

/** Ids and versions arrive as numbers, too. */
export const text: Shape<string> = (value) =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : '';

/** Some numbers that only say yes or no arrive as true and false. */
export const number: Shape<number> = (value) => {
  const read = typeof value === 'string' || typeof value === 'boolean' ? Number(value) : value;
  return typeof read === 'number' && Number.isFinite(read) ? read : 0;
};

/** Yes or no; true, 1 and their texts are yes. */
export const flag: Shape<boolean> = (value) =>
  value === true || value === 'true' || number(value) === 1;

/** A field that may be missing, or null. */
export const optional =
  <T>(shape: Shape<T>): Shape<T | undefined> =>
  (value) =>
    value === undefined || value === null ? undefined : shape(value);

/** Without the entries that are null. */
export const list =
  <T>(item: Shape<T>): Shape<T[]> =>
  (value) =>
    Array.isArray(value) ? value.filter((entry) => entry !== null).map((entry) => item(entry)) : [];

/** Undefined for what is no list: to say nothing is not to say that there is none. */
export const givenList =
  <T>(item: Shape<T>): Shape<T[] | undefined> =>
  (value) =>
    Array.isArray(value) ? list(item)(value) : undefined;

/** A list of records that are of no use without their id: those are passed over, and logged. */
export const listById =
  <T>(
    id: keyof T & string,
    item: Shape<T>,
    log: { warn(...parts: unknown[]): void },
  ): Shape<T[] | undefined> =>
  (value) => {
    if (!Array.isArray(value)) return undefined;
    const usable = list(item)(value).filter((entry) => entry[id]);
    if (usable.length < value.length)
      log.warn(`Passed over without ${id}:`, value.length - usable.length);
    return usable;
  };

/** An object whose keys are data: ids, channel numbers. */
export const dictionary =
  <T>(item: Shape<T>): Shape<Record<string, T>> =>
  (value) =>
    isRecord(value)
      ? Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, item(entry)]))
      : {};

type Fields = Record<string, Shape<unknown>>;
type OptionalKey<F extends Fields> = {
  [K in keyof F]: undefined extends Shaped<F[K]>
    ? unknown extends Shaped<F[K]>
      ? never
      : K
    : never;
}[keyof F];
type RecordOf<F extends Fields> = {
  [K in Exclude<keyof F, OptionalKey<F>>]: Shaped<F[K]>;
} & { [K in OptionalKey<F>]?: Shaped<F[K]> };
/** Shows the fields themselves in the editor. */
type Plain<T> = { [K in keyof T]: T[K] } & {};

/** An object with these fields. Further ones stay with it: records travel back to where they came from. */
export const record =
  <F extends Fields>(fields: F): Shape<Plain<RecordOf<F>>> =>
  (value) => {
    const source = isRecord(value) ? value : {};
    const read: Record<string, unknown> = { ...source };
    for (const [key, shape] of Object.entries(fields)) {
      const field = shape(source[key]);
      if (field === undefined) delete read[key];
      else read[key] = field;
    }
    return read as Plain<RecordOf<F>>;
  };
