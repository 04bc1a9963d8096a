import type { PluginListenerHandle } from '@capacitor/core';
import { listen, phonePlugin } from './phone';

/** Events between the app and the native parts beside it, such as the home-screen widgets and the lock platform. */
export interface NativeEventsPlugin {
  fire(options: { event: string; data: Record<string, unknown> }): Promise<void>;
  addListener(event: string, receiver: (data: never) => void): Promise<PluginListenerHandle>;
}

export const nativeEvents = phonePlugin<NativeEventsPlugin>(
  'NativeEvents',
  SIMULATED_PHONE &&
    (() => import('./simulated/native-events').then((m) => new m.SimulatedNativeEvents())),
);

/** Returns the operation that stops listening. */
export const onNativeEvent = <T>(event: string, receiver: (data: T) => void) =>
  listen<T>(nativeEvents, event, receiver);
