// What all editors of this area do alike when they write.

export type Operation = 'add' | 'edit' | 'delete';

/** Long enough to read that it has worked. */
export const LEAVE_MS = 2000;
