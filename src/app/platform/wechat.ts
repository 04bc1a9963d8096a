import { phonePlugin } from './phone';

/** WeChat, by which people can sign in. */
export interface WechatPlugin {
  isInstalled(): Promise<{ installed: boolean }>;
  /** WeChat asks its user whether the app may know them. Fails when they refuse. */
  authorize(request: { scope: string; state: string }): Promise<{ code: string }>;
}

export const wechat = phonePlugin<WechatPlugin>(
  'Wechat',
  SIMULATED_PHONE && (() => import('./simulated/wechat').then((m) => new m.SimulatedWechat())),
);
