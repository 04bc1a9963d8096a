import type { PluginListenerHandle } from '@capacitor/core';
import type { PushNotice, PushPlugin } from '../push';
import { simulatedPhone } from './phone';

const KEY = 'phone.push';

/** Gives the phone a token of its own, as long as the browser's session lasts. */
export class SimulatedPush implements PushPlugin {
  async register(): Promise<{ token: string }> {
    const token = sessionStorage.getItem(KEY) ?? `push-${crypto.randomUUID()}`;
    sessionStorage.setItem(KEY, token);
    return { token };
  }

  async bindAccount(options: { account: string }): Promise<void> {
    simulatedPhone().do('bindAccount', options);
  }

  async deleteAccount(options: { account: string }): Promise<void> {
    reachService();
    simulatedPhone().do('deleteAccount', options);
  }

  async unregister(): Promise<void> {
    reachService();
    sessionStorage.removeItem(KEY);
  }

  async exitApp(): Promise<void> {
    simulatedPhone().do('exitApp');
  }

  /** `phone.emit('push', notice)` has one come, `phone.emit('openPush', notice)` has the user open it. */
  async addListener(
    event: 'show' | 'click',
    receiver: (notice: PushNotice) => void,
  ): Promise<PluginListenerHandle> {
    const remove = simulatedPhone().on(event === 'show' ? 'push' : 'openPush', receiver);
    return { remove: async () => void remove() };
  }
}

function reachService(): void {
  if (simulatedPhone().state.connection === 'none')
    throw new Error('The push service is out of reach');
}
