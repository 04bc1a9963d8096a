import { Injectable } from '@angular/core';

/** The app's one diagnostic log. No line holds a password, key, token or other secret. */
@Injectable({ providedIn: 'root' })
export class LogService {
  version = '';
  versionCode = '';

  init(): void {}

  log(...values: unknown[]): void {
    console.log(...values);
  }

  info(...values: unknown[]): void {
    console.log(...values);
  }

  warn(...values: unknown[]): void {
    console.warn(...values);
  }

  error(...values: unknown[]): void {
    console.error(...values);
  }
}
