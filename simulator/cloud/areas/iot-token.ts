/*
 * Issues broker credentials; membership and fault time are passed as functions, to be looked up
 * when called.
 */
import type { Routes } from '../call.ts';

export const iotTokenRoutes: Routes = {
  'GET iot-token-management/generate-iot-token-service': (call) => {
    const { cloud, account } = call;
    return cloud.broker.issueCredentials(
      (homeId) => cloud.households.isMember(account, homeId),
      undefined,
      () => cloud.faults.timeFor(account.telephone),
    );
  },
};
