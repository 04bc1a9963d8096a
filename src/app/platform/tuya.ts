import { phonePlugin } from './phone';

/** The Tuya platform, on which some of the smart locks are built. */
export interface TuyaPlugin {
  /** Signs out of the platform's account. */
  logout(): Promise<void>;
  /** Has the notices of the account's locks sent to this phone. */
  bindPush(options: { token: string }): Promise<void>;
}

export const tuya = phonePlugin<TuyaPlugin>(
  'Tuya',
  SIMULATED_PHONE && (() => import('./simulated/tuya').then((m) => new m.SimulatedTuya())),
);
