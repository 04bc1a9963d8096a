import { Refusal } from '../refusal.ts';
import type { OpenRoutes } from '../routes.ts';

export const openUserRoutes: OpenRoutes = {
  'POST user-management/user-login-service': ({ cloud, params }) => {
    const account = cloud.accounts.byLogin(String(params['userName']));
    if (!account) throw new Refusal(652);
    if (account.password !== params['password']) throw new Refusal(501);
    return cloud.accounts.open(account, String(params['clientId']));
  },

  'POST user-auth-management/refresh-token-service': ({ cloud, params }) =>
    cloud.accounts.refresh(String(params['refreshToken']).split(' ')[1] ?? ''),
};
