/** The record with these fields left out. */
export const without = <T extends object, Key extends string>(record: T, ...keys: readonly Key[]) =>
  Object.fromEntries(Object.entries(record).filter(([key]) => !keys.includes(key as Key))) as Omit<
    T,
    Key
  >;
