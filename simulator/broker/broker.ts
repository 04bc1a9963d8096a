import type { Server } from 'node:http';
import type { World } from '../home/world.ts';

/** What the cloud's generate-iot-token-service answers. */
export interface IotCredentials {
  endpoint: string;
  awsAccessKeyId: string;
  awsSecretAccessKey: string;
  sessionToken: string;
}

export interface Broker {
  /** Credentials for an account; `mayReach` tells, at any time, whether a home is one of its own. */
  issueCredentials(mayReach: (homeId: string) => boolean, lifetimeMs?: number): IotCredentials;
  /** Cuts every connection, as a broken network does. */
  cutConnections(): void;
  close(): Promise<void>;
}

/** The IoT broker, on the upgrade event of the simulator's own HTTP server. */
export function attachBroker(server: Server, world: World): Broker {
  void server;
  void world;
  throw new Error('not there yet');
}
