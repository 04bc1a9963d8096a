import { phonePlugin } from './phone';

/** The push service, with the channels of the phone makers behind it. */
export interface PushPlugin {
  /** Registers the phone and tells its push token. */
  register(): Promise<{ token: string }>;
  bindAccount(options: { account: string }): Promise<void>;
  deleteAccount(options: { account: string }): Promise<void>;
  unregister(options: { account: string }): Promise<void>;
}

export const pushPlugin = phonePlugin<PushPlugin>(
  'Push',
  SIMULATED_PHONE && (() => import('./simulated/push').then((m) => new m.SimulatedPush())),
);
