import { Capacitor, type PluginListenerHandle } from '@capacitor/core';
import { listen, phonePlugin } from './phone';
import { simulatedPhone } from './simulated/phone';

/** A notification, as the push service delivers it. */
export interface PushNotice {
  /** 2 is a message without a notification. */
  actionType?: number;
  title?: string;
  content?: string;
  /** The app's own fields. On an iPhone they may come as JSON text in `custom`. */
  customContent?: Record<string, string>;
}

/** The push service, with the channels of the phone makers behind it. */
export interface PushPlugin {
  /** Registers the phone and tells its push token. */
  register(): Promise<{ token: string }>;
  bindAccount(options: { account: string }): Promise<void>;
  deleteAccount(options: { account: string }): Promise<void>;
  unregister(options: { account: string }): Promise<void>;
  /** Closes the app, where the system itself lets no app do so. */
  exitApp(): Promise<void>;
  /**
   * "show": a notification has come while the app is in front. "click": the user has opened one, also
   * the one that started the app.
   */
  addListener(
    event: 'show' | 'click',
    receiver: (notice: PushNotice) => void,
  ): Promise<PluginListenerHandle>;
}

export const pushPlugin = phonePlugin<PushPlugin>(
  'Push',
  SIMULATED_PHONE && (() => import('./simulated/push').then((m) => new m.SimulatedPush())),
);

/** Without the service's package in the build, no notification reaches the phone. */
export const hasPush = (): boolean =>
  SIMULATED_PHONE ? simulatedPhone().state.pushPlugin : Capacitor.isPluginAvailable('Push');

export function onPushNotice(receiver: (notice: PushNotice, opened: boolean) => void): void {
  listen<PushNotice>(pushPlugin, 'show', (notice) => receiver(notice, false));
  listen<PushNotice>(pushPlugin, 'click', (notice) => receiver(notice, true));
}
