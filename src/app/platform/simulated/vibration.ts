import type { HapticsPlugin, VibrateOptions } from '@capacitor/haptics';
import { simulatedPhone } from './phone';

export class SimulatedHaptics implements Partial<HapticsPlugin> {
  async vibrate(options?: VibrateOptions): Promise<void> {
    simulatedPhone().do('vibrate', options);
  }

  // The toolkit asks for these while a finger goes over an alert's buttons.
  async selectionStart(): Promise<void> {}
  async selectionChanged(): Promise<void> {}
  async selectionEnd(): Promise<void> {}
}
