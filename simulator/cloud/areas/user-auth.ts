import type { Routes } from '../call.ts';

export const userAuthRoutes: Routes = {
  // The token comes with its type in front: "Bearer abc".
  'POST user-auth-management/refresh-token-service': (call) =>
    call.cloud.accounts.refresh(call.text('refreshToken').split(' ')[1] ?? ''),

  'POST user-auth-management/verification-code-service': (call) =>
    call.cloud.sms.send(call.text('phoneNumber')),

  // Every home has an account of its own with the outside lock platform.
  'POST user-auth-management/oauth2-authorize-service': (call) => {
    const { homeId } = call.household.home;
    return { countryCode: '86', tuyaUid: `corvant-${homeId}`, tuyaPwd: `locks-of-${homeId}` };
  },
};
