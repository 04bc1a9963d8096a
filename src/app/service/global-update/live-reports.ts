import { Injectable } from '@angular/core';

/** Hands each report of the home to those who keep what it tells. */
@Injectable({ providedIn: 'root' })
export class LiveReports {
  init(): void {
    return;
  }
}
