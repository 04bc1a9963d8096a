import { signal } from '@angular/core';
import type { ConnectionStatus, ConnectionType, NetworkPlugin } from '@capacitor/network';
import { listen, phonePlugin } from './phone';

/** The phone's connection, and its changes. */
export const network = phonePlugin<NetworkPlugin>(
  'Network',
  SIMULATED_PHONE && (() => import('./simulated/network').then((m) => new m.SimulatedNetwork())),
);

const current = signal<ConnectionType>('unknown');
const take = ({ connectionType }: ConnectionStatus) => {
  current.set(connectionType);
  return connectionType;
};
network.getStatus().then(take, () => undefined);
listen(network, 'networkStatusChange', take);

/** "none" for a phone without any connection, "unknown" until the phone has answered. */
export const connectionType = (): ConnectionType => current();

/** Returns the operation that stops listening. */
export const onConnectionChange = (receiver: (type: ConnectionType) => void) =>
  listen<ConnectionStatus>(network, 'networkStatusChange', (status) => receiver(take(status)));

const PATIENCE_MS = 5_000;

/** 1 when the page at the address answers, whatever it says, 0 when the internet can't be reached. */
export async function checkReachable(address: string): Promise<0 | 1> {
  if (SIMULATED_PHONE) {
    const { simulatedPhone } = await import('./simulated/phone');
    const { connection, internet } = simulatedPhone().state;
    if (connection === 'none' || !internet) return 0;
  }
  try {
    const signal = AbortSignal.timeout(PATIENCE_MS);
    await fetch(address, { mode: 'no-cors', cache: 'no-store', signal });
    return 1;
  } catch {
    return 0;
  }
}
