/** A value that a row shows and changes: a setting of a `SettingsPage`, a panel's control, or a plain `signal`. */
export interface Setting<T> {
  /** Nothing while it is unknown. */
  (): T | undefined;
  /** May answer false when nothing comes of it. */
  set(value: T): boolean | void;
}
