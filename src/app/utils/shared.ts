/**
 * Marks a record that several readers hold: nobody may change it. In development a try to do so fails
 * at once; in production there is no cost.
 */
export function shared<T>(record: T): T {
  if (SIMULATED_PHONE) freeze(record);
  return record;
}

function freeze(value: unknown): void {
  if (typeof value !== 'object' || value === null || Object.isFrozen(value)) return;
  Object.freeze(value);
  for (const part of Object.values(value)) freeze(part);
}
