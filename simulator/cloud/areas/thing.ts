import type { Routes } from '../call.ts';

export const thingRoutes: Routes = {
  'GET thing-management/assembly-thing-service': (call) => call.household.home.shadow(),

  'GET iot-token-management/generate-iot-token-service': (call) => {
    const { cloud, account } = call;
    return cloud.broker.issueCredentials((homeId) => cloud.households.isMember(account, homeId));
  },
};
