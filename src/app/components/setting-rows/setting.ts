/** A value that a row shows and changes: a setting of a `SettingsPage`, or a plain `signal`. */
export interface Setting<T> {
  /** Nothing while it is unknown. */
  (): T | undefined;
  set(value: T): void;
}
