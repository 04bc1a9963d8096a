/** A network that a lock's Wi-Fi module sees. */
export interface ModuleNetworkRecord {
  name: string;
  /** 0 for an open one, else as in `SECURITY_CODES`. */
  security: number;
  /** From 0, the weakest, to 4. */
  level: number;
}

/** The module's numbers for the kinds of encryption. */
export const SECURITY_CODES: Readonly<Record<string, number>> = { wep: 1, psk: 2, psk2: 3 };

/** A signal gains a level for each of these losses, in dB, that it stays below. */
const LEVELS = [89, 78, 67, 56];

export const getLevel = (signal: unknown): number =>
  typeof signal === 'number' ? LEVELS.filter((loss) => Math.abs(signal) < loss).length : 0;
