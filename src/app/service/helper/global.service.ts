import { Injectable, inject, signal } from '@angular/core';
import { isPhone } from '../../platform/phone';
import { statusBarHeight } from '../../platform/status-bar';
import { MessageService } from './message.service';

/** What the whole app knows about its connection. */
@Injectable({ providedIn: 'root' })
export class GlobalService {
  private readonly messages = inject(MessageService);
  private readonly networkAvailable = signal<boolean | null>(null);

  /** Whether the internet was reachable when last tested; null before the first test, which counts as offline. */
  isNetworkAvailable(): boolean | null {
    return this.networkAvailable();
  }

  setNetworkAvailable(available: boolean): void {
    if (available === this.networkAvailable()) return;
    this.networkAvailable.set(available);
    this.messages.sendMessage({ source: 'app', action: 'network_available_changed' });
  }

  /** Outside a phone neither callback is called. */
  getStatusBarHeight(
    successCB?: (height: number) => void,
    errorCB?: (error: unknown) => void,
  ): void {
    if (isPhone()) statusBarHeight().then(successCB, errorCB);
  }
}
