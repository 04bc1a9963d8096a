import { Injectable } from '@angular/core';

/** What the whole app knows about its connection. */
@Injectable({ providedIn: 'root' })
export class GlobalService {
  private networkAvailable: boolean | null = null;

  /** Whether the internet was reachable when last tested; null before the first test. */
  isNetworkAvailable(): boolean | null {
    return this.networkAvailable;
  }

  setNetworkAvailable(available: boolean): void {
    this.networkAvailable = available;
  }
}
