import type { AppPlugin } from '@capacitor/app';
import { ask, listen, phoneKind, phonePlugin } from './phone';
import { hasPush, pushPlugin } from './push';

const app = phonePlugin<AppPlugin>(
  'App',
  SIMULATED_PHONE && (() => import('./simulated/app-life').then((m) => new m.SimulatedApp())),
);

/** Each returns the operation that stops listening. */
export const onResume = (receiver: () => void) => listen(app, 'resume', receiver);
export const onPause = (receiver: () => void) => listen(app, 'pause', receiver);

/** Android's back button. As long as nobody listens, the phone itself goes back in the page's history. */
export const onBackButton = (receiver: () => void) => listen(app, 'backButton', receiver);

/** A link of the app's own scheme, also the one that started the app. */
export const onOpenUrl = (receiver: (url: string) => void) =>
  listen<{ url: string }>(app, 'appUrlOpen', ({ url }) => receiver(url));

/** Closes the app. iOS doesn't let apps do that; the push service there does. False without it. */
export function exitApp(): boolean {
  const isIos = phoneKind() === 'ios';
  if (isIos && !hasPush()) return false;
  ask(() => (isIos ? pushPlugin.exitApp() : app.exitApp()));
  return true;
}

export async function appVersion(): Promise<{ version: string; versionCode: string }> {
  const { version, build } = await app.getInfo();
  return { version, versionCode: build };
}
