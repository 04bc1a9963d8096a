import { lockPlatformAccount, tokens } from '../../model/login';
import type { Cloud } from './cloud';

/** Tokens, codes by SMS, and the account on the lock platform. */
export const userAuth = (cloud: Cloud) => ({
  refreshToken: (tokenType: string, refreshToken: string) => {
    cloud.log.log('HttpApiService refreshToken: ');
    return cloud.post(
      'user-auth-management/refresh-token-service',
      { refreshToken: `${tokenType} ${refreshToken}` },
      tokens,
    );
  },

  /** Sends a verification code by SMS. */
  sendCode: (phoneNumber: string) =>
    cloud.post('user-auth-management/verification-code-service', { phoneNumber }),

  getTuyaAccountWithCorvantAccount: (homeId: string, clientId: string) =>
    cloud.post(
      'user-auth-management/oauth2-authorize-service',
      { homeId, clientId },
      lockPlatformAccount,
    ),
});
