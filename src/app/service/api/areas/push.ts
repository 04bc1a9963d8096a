import type { Cloud } from './cloud';

/** The phone's push token. */
export const push = (cloud: Cloud) => ({
  saveXGPushToken: (pushToken: string, phone: { platform?: string; manufacturer?: string }) =>
    cloud.post('push-management/push-token-service', {
      pushToken,
      platform: phone.platform,
      manufacture: phone.manufacturer,
      provider: 'tencent',
    }),
});
