import { phonePlugin } from './phone';

/** Events between the app and the native parts beside it, such as the home-screen widgets. */
export interface NativeEventsPlugin {
  fire(options: { event: string; data: Record<string, unknown> }): Promise<void>;
}

export const nativeEvents = phonePlugin<NativeEventsPlugin>(
  'NativeEvents',
  SIMULATED_PHONE &&
    (() => import('./simulated/native-events').then((m) => new m.SimulatedNativeEvents())),
);
