/*
 * Plays the phone's app events and app facts. Listeners hang on the simulated phone's own events,
 * renamed or extended where the plugin's form differs, and leaving the app is just recorded.
 */
import type { AppInfo, AppPlugin } from '@capacitor/app';
import type { PluginListenerHandle } from '@capacitor/core';
import { simulatedPhone } from './phone';

export class SimulatedApp implements Partial<AppPlugin> {
  private readonly phone = simulatedPhone();

  async addListener(event: string, receiver: (data: never) => void): Promise<PluginListenerHandle> {
    // The phone's `openUrl` carries a bare string, while listeners of `appUrlOpen` expect an
    // object with `url`.
    const remove =
      event === 'appUrlOpen'
        ? this.phone.on('openUrl', (url: string) => receiver({ url } as never))
        : this.phone.on(event, (data: never) => {
            receiver(data);
            // The phone tells the page of this one too.
            if (event === 'backButton') document.dispatchEvent(new Event('backbutton'));
          });
    return { remove: async () => void remove() };
  }

  async exitApp(): Promise<void> {
    this.phone.do('exitApp');
  }

  async getInfo(): Promise<AppInfo> {
    // `2.1.0-57` gives version `2.1.0` and build `57`.
    const [version, build] = this.phone.state.appVersion.split('-');
    return { name: 'Corvant', id: 'app.corvant.home', version, build };
  }
}
