import type { WechatPlugin } from '../wechat';
import { simulatedPhone } from './phone';

/**
 * The authorisation code is the name of the WeChat user, by whom the simulated cloud finds the account:
 * "alex" is the demo user, any other name a newcomer. Each phone's own user is one.
 */
export class SimulatedWechat implements WechatPlugin {
  private readonly phone = simulatedPhone();

  async isInstalled(): Promise<{ installed: boolean }> {
    return { installed: this.phone.state.wechatUser !== null };
  }

  async authorize(): Promise<{ code: string }> {
    const { wechatUser, uuid } = this.phone.state;
    if (wechatUser === null) throw new Error('WeChat is not installed');
    if (this.phone.ask('wechat') !== 'yes') throw new Error('The user has refused');
    return { code: wechatUser || uuid };
  }
}
