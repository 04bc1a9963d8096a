import { credentials } from '../../model/iot-token';
import type { Cloud } from './cloud';

export const iotToken = (cloud: Cloud) => ({
  /** Credentials for the home's message channel, good for a short while. */
  getAWSCredential: (homeId: string) =>
    cloud.get('iot-token-management/generate-iot-token-service', { homeId }, credentials),
});
