import type { NativeEventsPlugin } from '../native-events';
import { simulatedPhone } from './phone';

/** What the app fires can be heard at the simulated phone: `phone.on('widget', …)`. */
export class SimulatedNativeEvents implements NativeEventsPlugin {
  async fire({ event, data }: { event: string; data: Record<string, unknown> }): Promise<void> {
    simulatedPhone().emit(event, data);
  }
}
