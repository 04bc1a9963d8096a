/** The channel (from 1) that a record of one channel stands for; a whole device has none. */
export const getSwitchIndex = (
  device: { switchIndex?: number | null } | null | undefined,
  byDefault = 1,
): number => device?.switchIndex ?? byDefault;
