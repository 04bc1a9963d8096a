import { Injectable } from '@angular/core';

/** What a link or a notice asks the app to open. A link's further parameters come along. */
export interface QuickStartInfo {
  type: string;
  homeId: string;
  /** Of the device's panel. */
  route: string;
  deviceId: string;
  irDeviceId: string;
  [parameter: string]: string;
}

/** What a link opens that names no device, by its type. */
export const LINKED_PAGES: Readonly<Record<string, string | undefined>> = {
  log: '/security/alarm-log',
  setting: '/userCenter/widgets',
};

const nothing = (): QuickStartInfo => ({
  type: '',
  homeId: '',
  route: '',
  deviceId: '',
  irDeviceId: '',
});

/**
 * How the root, the welcome page and the panels hand a target on to each other. Apart from the home
 * model, because the app's start and the login page need it.
 */
@Injectable({ providedIn: 'root' })
export class LaunchTarget {
  /** True once the app was in the background, or has shown the home: links and notices no longer start it. */
  formBackground = false;
  /** A link waits to be opened, or has opened the panel on the screen. */
  fromQuickStart = false;
  fromQSInfo = nothing();
  /** A notice of an overloaded socket waits to be opened. */
  fromXGPush = false;
  /** A home has been loaded, or the user is signing in: coming back to the app needs no new start. */
  dataExist = false;

  clearFromQSInfo(): void {
    this.fromQuickStart = false;
    this.fromQSInfo = nothing();
  }
}
