import type { PushPlugin } from '../push';

const KEY = 'phone.push';

/** Gives the phone a token of its own, as long as the browser's session lasts. */
export class SimulatedPush implements PushPlugin {
  async register(): Promise<{ token: string }> {
    const token = sessionStorage.getItem(KEY) ?? `push-${crypto.randomUUID()}`;
    sessionStorage.setItem(KEY, token);
    return { token };
  }

  async bindAccount(): Promise<void> {}

  async deleteAccount(): Promise<void> {}

  async unregister(): Promise<void> {
    sessionStorage.removeItem(KEY);
  }
}
