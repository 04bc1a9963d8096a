// What all editors of this area do alike when they write.

export type Operation = 'add' | 'edit' | 'delete';

export const SAVE_MS = 12_000;
/** Long enough to read that it has worked. */
export const LEAVE_MS = 2000;
export const REFUSALS: Readonly<Record<Operation, number>> = {
  add: 2015,
  edit: 2009,
  delete: 2013,
};
