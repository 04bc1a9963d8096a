/*
 * Stores a phone's push token on the account; sending a known token again replaces its entry, so
 * it is listed once, with its latest details.
 */
import type { Routes } from '../call.ts';

export const pushRoutes: Routes = {
  'POST push-management/push-token-service': (call) => {
    const { account } = call;
    const pushToken = call.text('pushToken');
    account.pushTokens = [
      ...account.pushTokens.filter((known) => known.pushToken !== pushToken),
      {
        pushToken,
        platform: call.text('platform'),
        manufacture: call.text('manufacture'),
        provider: call.text('provider'),
      },
    ];
  },
};
