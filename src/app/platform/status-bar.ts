import type { StatusBarPlugin, Style } from '@capacitor/status-bar';
import { ask, phonePlugin } from './phone';

const statusBar = phonePlugin<StatusBarPlugin>(
  'StatusBar',
  SIMULATED_PHONE &&
    (() => import('./simulated/status-bar').then((m) => new m.SimulatedStatusBar())),
);

/** Lets the page reach under the status bar. */
export const overlayStatusBar = (): void =>
  ask(() => statusBar.setOverlaysWebView({ overlay: true }));

/** The plug-in names a style after the page behind it: "DARK" has light text. */
export const setStatusBarText = (text: 'light' | 'dark'): void =>
  ask(() => statusBar.setStyle({ style: (text === 'light' ? 'DARK' : 'LIGHT') as Style }));

/** In CSS pixels. */
export const statusBarHeight = async (): Promise<number> => (await statusBar.getInfo()).height;
