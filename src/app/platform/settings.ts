import type { AndroidSettings, IOSSettings, NativeSettingsPlugin } from 'capacitor-native-settings';
import { phonePlugin } from './phone';

const settings = phonePlugin<NativeSettingsPlugin>(
  'NativeSettings',
  SIMULATED_PHONE && (() => import('./simulated/settings').then((m) => new m.SimulatedSettings())),
);

/**
 * The pages of the phone's settings that the app sends its user to, as Android and iOS call them. iOS opens
 * only the app's own; from there it is one step back to all others.
 */
const PAGES = {
  bluetooth: ['bluetooth', 'app'],
  location: ['location', 'app'],
  wifi: ['wifi', 'app'],
  /** What this app may do. */
  notifications: ['app_notification', 'appNotification'],
  app: ['application_details', 'app'],
} as const;
export type SettingsPage = keyof typeof PAGES;

export async function openSettings(page: SettingsPage): Promise<void> {
  const [optionAndroid, optionIOS] = PAGES[page] as readonly string[];
  await settings.open({
    optionAndroid: optionAndroid as AndroidSettings,
    optionIOS: optionIOS as IOSSettings,
  });
}
