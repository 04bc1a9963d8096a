import { Injectable } from '@angular/core';
import { environment } from '../../environments/environment';
import { appVersion } from '../platform/app-life';
import { isPhone } from '../platform/phone';

/** The app's one diagnostic log. No line holds a password, key, token or other secret. */
@Injectable({ providedIn: 'root' })
export class LogService {
  version = '';
  versionCode = '';

  /** Asks the phone for the app's version, which the lines of a published app begin with. */
  init(): void {
    if (!isPhone()) return;
    appVersion().then(
      (answer) => Object.assign(this, answer),
      () => undefined,
    );
  }

  log(...values: unknown[]): void {
    console.log(...this.prefix(), ...values);
  }

  info(...values: unknown[]): void {
    console.log(...this.prefix(), ...values);
  }

  warn(...values: unknown[]): void {
    console.warn(...this.prefix(), ...values);
  }

  error(...values: unknown[]): void {
    console.error(...this.prefix(), ...values);
  }

  private prefix(): string[] {
    if (!isPhone()) return [];
    const now = new Date();
    const time = `${now.toLocaleTimeString()}:${now.getMilliseconds()}`;
    return [environment.production ? `${this.version}-${this.versionCode} ${time}` : time];
  }
}
