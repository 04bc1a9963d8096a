/*
 * Lets the phone vibrate for the given milliseconds, a tenth of a second by default; callers get
 * no promise to await.
 */
import type { HapticsPlugin } from '@capacitor/haptics';
import { ask, phonePlugin } from './phone';

const haptics = phonePlugin<HapticsPlugin>(
  'Haptics',
  SIMULATED_PHONE && (() => import('./simulated/vibration').then((m) => new m.SimulatedHaptics())),
);

export const vibrate = (ms = 100): void => ask(() => haptics.vibrate({ duration: ms }));
