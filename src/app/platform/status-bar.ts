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

let wanted: 'light' | 'dark' = 'dark';
let isInAlarm = false;

/** What suits the page. In an alarm every page has a red bar, and this holds once that is over. */
export function setStatusBarText(text: 'light' | 'dark'): void {
  wanted = text;
  showText();
}

export function setStatusBarAlarm(isOn: boolean): void {
  isInAlarm = isOn;
  showText();
}

/** The plug-in names a style after the page behind it: "DARK" has light text. */
function showText(): void {
  const style = (isInAlarm || wanted === 'light' ? 'DARK' : 'LIGHT') as Style;
  ask(() => statusBar.setStyle({ style }));
}

/** In CSS pixels. */
export const statusBarHeight = async (): Promise<number> => (await statusBar.getInfo()).height;
