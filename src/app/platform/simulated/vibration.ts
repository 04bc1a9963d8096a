import type { HapticsPlugin, VibrateOptions } from '@capacitor/haptics';
import { simulatedPhone } from './phone';

export class SimulatedHaptics implements Partial<HapticsPlugin> {
  async vibrate(options?: VibrateOptions): Promise<void> {
    simulatedPhone().do('vibrate', options);
  }
}
