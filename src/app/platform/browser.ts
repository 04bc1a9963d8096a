import type { BrowserPlugin } from '@capacitor/browser';
import { phonePlugin } from './phone';

const browser = phonePlugin<BrowserPlugin>(
  'Browser',
  SIMULATED_PHONE &&
    (() => import('@capacitor/browser/dist/esm/web').then((m) => new m.BrowserWeb())),
);

/** Shows a public page over the app; the user closes it to come back. */
export function openPublicPage(url?: string): void {
  if (url) void browser.open({ url, toolbarColor: '#ffffff' });
}
