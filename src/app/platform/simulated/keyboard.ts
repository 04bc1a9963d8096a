import type { PluginListenerHandle } from '@capacitor/core';
import type { KeyboardInfo, KeyboardPlugin } from '@capacitor/keyboard';
import { simulatedPhone } from './phone';

/** The browser's own keys do the typing; `phone.emit('keyboardDidShow', { keyboardHeight: 300 })` takes the room. */
export class SimulatedKeyboard implements Partial<KeyboardPlugin> {
  private readonly phone = simulatedPhone();

  async addListener(
    event: string,
    receiver: (info: KeyboardInfo) => void,
  ): Promise<PluginListenerHandle> {
    const remove = this.phone.on(event, receiver);
    return { remove: async () => void remove() };
  }
}
