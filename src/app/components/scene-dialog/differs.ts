import { isRecord } from '../../utils/shape';

/** Whether a device is in another state than is wanted. What it doesn't tell says nothing. */
export function differs(wanted: unknown, told: unknown): boolean {
  if (told === undefined) return false;
  if (!isRecord(wanted)) return String(wanted) !== String(told) && Number(wanted) !== Number(told);
  return (
    isRecord(told) && Object.entries(wanted).some(([field, value]) => differs(value, told[field]))
  );
}
