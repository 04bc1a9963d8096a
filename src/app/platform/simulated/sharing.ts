/*
 * Simulates sharing and copying: each asks the phone first, under "share" or "copy", and rejects
 * on anything but "yes". What passes is only recorded, so the browser's own clipboard stays as it
 * was.
 */
import type { ClipboardPlugin, WriteOptions } from '@capacitor/clipboard';
import type { ShareOptions, SharePlugin, ShareResult } from '@capacitor/share';
import { simulatedPhone } from './phone';

export class SimulatedShare implements Partial<SharePlugin> {
  async share({ text }: ShareOptions): Promise<ShareResult> {
    if (simulatedPhone().ask('share') !== 'yes') throw new Error('Share canceled');
    simulatedPhone().do('share', text);
    return {};
  }
}

export class SimulatedClipboard implements Partial<ClipboardPlugin> {
  async write({ string }: WriteOptions): Promise<void> {
    if (simulatedPhone().ask('copy') !== 'yes') throw new Error('No clipboard');
    simulatedPhone().do('copy', string);
  }
}
