/*
 * Remembers the style and overlay flag that the app set last, records each call with the phone,
 * and gives both back in `getInfo`.
 */
import type { StatusBarInfo, StatusBarPlugin, Style, StyleOptions } from '@capacitor/status-bar';
import { simulatedPhone } from './phone';

export class SimulatedStatusBar implements Partial<StatusBarPlugin> {
  private readonly phone = simulatedPhone();
  private overlays = false;
  private style = 'LIGHT' as Style;

  async setOverlaysWebView({ overlay }: { overlay: boolean }): Promise<void> {
    this.overlays = overlay;
    this.phone.do('overlayStatusBar', { overlay });
  }

  async setStyle({ style }: StyleOptions): Promise<void> {
    this.style = style;
    this.phone.do('statusBarStyle', { style });
  }

  async getInfo(): Promise<StatusBarInfo> {
    // Read anew at each call, so a height changed from outside shows in the next answer.
    const { statusBarHeight: height } = this.phone.state;
    return {
      visible: true,
      style: this.style,
      color: '#00000000',
      overlays: this.overlays,
      height,
    };
  }
}
