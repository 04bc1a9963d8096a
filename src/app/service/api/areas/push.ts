/*
 * Hands the phone's push token to the cloud along with its platform and manufacturer.
 */
import type { PhoneInfo } from '../../../platform/phone-info';
import type { Cloud } from './cloud';

/** Push messages to the phone. */
export const push = (cloud: Cloud) => ({
  saveXGPushToken: (
    pushToken: string,
    { platform, manufacturer: manufacture }: Partial<PhoneInfo>,
  ) => {
    // Logged as it stands, so the token joins it only in the request.
    const phone = { platform, manufacture, provider: 'tencent' };
    cloud.log.log('HttpApiService saveXGPushToken', phone);
    return cloud.post('push-management/push-token-service', { pushToken, ...phone });
  },
});
