import { phonePlugin } from './phone';

export interface TlsSocketOptions {
  /** "wss://<address>:<port>" */
  url: string;
  /** Of the gateway that is meant. */
  serialNo: string;
  /** Path of the PKCS#12 file with the certificate and key that the app shows, and its password. */
  certificate: string;
  password: string;
  /**
   * Path of the authority's certificate (PEM). The server's own must be signed by it, or the socket
   * closes without a word sent. Gateways have no host names to compare: where the app's certificate
   * names its gateway's serial number, the server's must name it, too.
   */
  authority: string;
}

export type TlsSocketEvent =
  | { type: 'open' }
  | { type: 'message'; text: string }
  | { type: 'error' }
  /** Always the last. */
  | { type: 'close'; code?: number };

/** WebSockets with a certificate of their own, which no web view can open. */
export interface TlsSocketPlugin {
  /** Answers the socket's id at once; the receiver hears all that happens to it. */
  open(options: TlsSocketOptions, receiver: (event: TlsSocketEvent) => void): Promise<string>;
  send(options: { id: string; text: string }): Promise<void>;
  close(options: { id: string }): Promise<void>;
}

export const tlsSockets = phonePlugin<TlsSocketPlugin>(
  'TlsSocket',
  SIMULATED_PHONE &&
    (() => import('./simulated/tls-socket').then((m) => new m.SimulatedTlsSockets())),
);
