import type { IClientOptions, MqttClient } from 'mqtt';
import { signUrl } from '../../utils/aws-signature';
import { hostAddress } from '../../utils/host-address';
import type { IotToken } from '../model/iot-token';

export type { MqttClient } from 'mqtt';

/** Starts connecting at once. Each connection is signed with the credentials of its time. */
export type ConnectBroker = (clientId: string, credentials: () => IotToken) => MqttClient;

/** Fetches the client library, which the first page does without. */
export async function loadBrokerClient(): Promise<ConnectBroker> {
  const { connect } = await import('mqtt');
  return (clientId, credentials) => {
    const address = `${hostAddress(credentials().endpoint, 'ws')}/mqtt`;
    const options: IClientOptions = {
      clientId,
      keepalive: 3,
      // A lost connection is the connectivity manager's to replace.
      reconnectPeriod: 0,
      transformWsUrl: (url) => signBrokerUrl(url, credentials()),
    };
    return connect(address, options);
  };
}

function signBrokerUrl(url: string, credentials: IotToken): string {
  return signUrl(url, {
    service: 'iotdevicegateway',
    region: credentials.endpoint.split('.')[3],
    credentials: {
      accessKeyId: credentials.awsAccessKeyId,
      secretAccessKey: credentials.awsSecretAccessKey,
      sessionToken: credentials.sessionToken,
    },
    tokenBeside: true,
  });
}
