declare module 'china-area-data' {
  /** Code of an area to the codes and names of its parts; "86" holds the provinces. */
  const areas: Record<string, Record<string, string>>;
  export default areas;
}
