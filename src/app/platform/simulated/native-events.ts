import type { NativeEventsPlugin } from '../native-events';
import { simulatedPhone } from './phone';

export class SimulatedNativeEvents implements NativeEventsPlugin {
  async fire({ event, data }: { event: string; data: Record<string, unknown> }): Promise<void> {
    simulatedPhone().do(event, data);
  }
}
