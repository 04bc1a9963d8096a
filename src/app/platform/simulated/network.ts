/*
 * Derives the plugin's network status from the simulated phone's state, on request and through an
 * event when it changes.
 */
import { WebPlugin } from '@capacitor/core';
import type { ConnectionStatus, NetworkPlugin } from '@capacitor/network';
import { simulatedPhone } from './phone';

/** Tells of a change whenever the phone's connection, network or way to the internet is another. */
export class SimulatedNetwork extends WebPlugin implements NetworkPlugin {
  /**
   * Taken at creation, so listeners hear of later changes but not of the state they start with.
   */
  private last = this.fingerprint();

  constructor() {
    super();
    simulatedPhone().on('change', () => {
      const now = this.fingerprint();
      // The phone also reports changes that have nothing to do with the network, such as a full
      // storage; they leave the fingerprint as it was.
      if (now === this.last) return;
      this.last = now;
      this.notifyListeners('networkStatusChange', this.status());
    });
  }

  async getStatus(): Promise<ConnectionStatus> {
    return this.status();
  }

  private status(): ConnectionStatus {
    const { connection } = simulatedPhone().state;
    // Wi-Fi without internet still counts as connected.
    return { connected: connection !== 'none', connectionType: connection };
  }

  private fingerprint(): string {
    const { connection, internet, router } = simulatedPhone().state;
    return [connection, internet, router].join();
  }
}
