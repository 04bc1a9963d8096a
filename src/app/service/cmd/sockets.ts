import { InjectionToken } from '@angular/core';
import { loadBrokerClient } from './broker-client';
import { openSocket, openTlsSocket } from './local-socket';

const sockets = { openSocket, openTlsSocket, loadBrokerClient };
export type Sockets = typeof sockets;

/** All that the transports open to the outside world. */
export const SOCKETS = new InjectionToken<Sockets>('sockets', {
  providedIn: 'root',
  factory: () => sockets,
});
