/*
 * Carries events both ways between the page and the simulated phone: fired ones are recorded under
 * their own name, and those the phone emits reach the listeners until their handle is removed.
 */
import type { PluginListenerHandle } from '@capacitor/core';
import type { NativeEventsPlugin } from '../native-events';
import { simulatedPhone } from './phone';

export class SimulatedNativeEvents implements NativeEventsPlugin {
  private readonly phone = simulatedPhone();

  async fire({ event, data }: { event: string; data: Record<string, unknown> }): Promise<void> {
    this.phone.do(event, data);
  }

  async addListener(event: string, receiver: (data: never) => void): Promise<PluginListenerHandle> {
    const remove = this.phone.on(event, receiver);
    return { remove: async () => void remove() };
  }
}
