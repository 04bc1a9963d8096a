import type { Routes } from '../call.ts';

export const gatewayUiRoutes: Routes = {
  // What a touch panel shows on its own screen is kept with its state, each list as JSON text.
  'POST gateway-ui-management/config-service': (call) => {
    const lists = Object.entries(call.without('homeId', 'serialNo'));
    const payload = lists.map(([name, list]) => [
      name,
      typeof list === 'string' ? list : JSON.stringify(list),
    ]);
    call.household.home.change(call.text('serialNo'), { payload: Object.fromEntries(payload) });
  },
};
