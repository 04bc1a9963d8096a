import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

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

const nothing = (): QuickStartInfo => ({
  type: '',
  homeId: '',
  route: '',
  deviceId: '',
  irDeviceId: '',
});

/**
 * How the root hands a target on to the welcome page. Apart from the home
 * model, because the app's start and the login page need it.
 */
@Injectable({ providedIn: 'root' })
export class LaunchTarget {
  /** True once the app was in the background, or has shown the home. */
  formBackground = false;
  /** A link or a notice waits to be opened. */
  fromQuickStart = false;
  fromQSInfo = nothing();
  /** A home has been loaded, or the user is signing in: coming back to the app needs no new start. */
  dataExist = false;

  /** The welcome page listens for as long as it hasn't led on. */
  readonly asked = new Subject<void>();

  /** True when the welcome page will open the target, once the home is there. */
  ask(target: Partial<QuickStartInfo>): boolean {
    this.fromQSInfo = { ...nothing(), ...target } as QuickStartInfo;
    this.fromQuickStart = true;
    const isTaken = !this.dataExist || this.asked.observed;
    this.asked.next();
    return isTaken;
  }

  clearFromQSInfo(): void {
    this.fromQuickStart = false;
    this.fromQSInfo = nothing();
  }
}
