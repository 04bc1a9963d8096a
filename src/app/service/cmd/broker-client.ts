import type { IClientOptions } from 'mqtt';
import { signUrl } from '../../utils/aws-signature';
import { hostAddress } from '../../utils/host-address';
import type { IotToken } from '../model/iot-token';
import type { SocketHandlers } from './local-socket';

/** A connection to the cloud's message broker. */
export interface BrokerConnection {
  /** `onHearing` runs when the broker has agreed: from then on nothing on the topic is missed. */
  subscribe(topic: string, onHearing: () => void): void;
  publish(topic: string, text: string): Promise<unknown>;
  /** Milliseconds since the broker last sent anything, be it the answer to a ping. */
  silentFor(): number;
  /** Ends without waiting for what is under way; `onClose` follows. */
  end(): void;
}

/** Fetches the client library, which the first page does without. */
export async function loadBrokerClient() {
  const { connect } = await import('mqtt');

  return (
    clientId: string,
    credentials: IotToken,
    handlers: SocketHandlers,
    now: Date,
  ): BrokerConnection => {
    const options: IClientOptions = {
      clientId,
      keepalive: 3,
      // The default is a worker, which counts by the page's clock and its own. They differ once a phone has
      // slept before its first connection: each one was given up at once, until the app was started anew.
      timerVariant: 'native',
      // A lost connection is the connectivity manager's to replace.
      reconnectPeriod: 0,
      connectTimeout: 10_000,
      // Else it prepares a buffer for each of 65 536 numbers: 8 MB.
      writeCache: false,
    };
    const client = connect(signedAddress(credentials, now), options);
    let heardAt = Date.now();
    client.on('packetreceive', () => (heardAt = Date.now()));
    client.on('connect', () => handlers.onOpen());
    client.on('message', (_, text) => handlers.onMessage(text.toString()));
    client.on('error', () => handlers.onError());
    client.on('close', () => handlers.onClose());
    return {
      subscribe: (topic, onHearing) =>
        void client.subscribe(topic, (error) => (error ? client.end(true) : onHearing())),
      publish: (topic, text) => client.publishAsync(topic, text),
      silentFor: () => Date.now() - heardAt,
      end: () => void client.end(true),
    };
  };
}

function signedAddress(credentials: IotToken, now: Date): string {
  const { endpoint, awsAccessKeyId, awsSecretAccessKey, sessionToken } = credentials;
  return signUrl(`${hostAddress(endpoint, 'ws')}/mqtt`, {
    service: 'iotdevicegateway',
    region: endpoint.split('.')[3],
    credentials: {
      accessKeyId: awsAccessKeyId,
      secretAccessKey: awsSecretAccessKey,
      sessionToken,
    },
    now,
    tokenBeside: true,
  });
}
