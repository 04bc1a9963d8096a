import { phonePlugin } from './phone';

/** What the home-screen widgets need to know to work on their own. */
export interface WidgetShare {
  token: string;
  tokenType: string;
  refreshToken: string;
  homeId: string;
  gwSerialNo: string;
  /** "APP-" and the phone's client id. */
  clientToken: string;
}

/**
 * The store that the app shares with the widgets: on iOS the entries of the app group `groupId`, on Android
 * the members of the JSON file "widget.info" in the app's private folder.
 */
export interface WidgetSharePlugin {
  /** All that is stored; nothing yet on a new phone. */
  read(options: { groupId: string }): Promise<{ share: Partial<WidgetShare> }>;
  /** Sets the given entries and leaves the others. Writes happen one after another. */
  write(options: { groupId: string; share: Partial<WidgetShare> }): Promise<void>;
}

export const widgetShare = phonePlugin<WidgetSharePlugin>(
  'WidgetShare',
  SIMULATED_PHONE &&
    (() => import('./simulated/widget-share').then((m) => new m.SimulatedWidgetShare())),
);
