import type { ClipboardPlugin } from '@capacitor/clipboard';
import type { SharePlugin } from '@capacitor/share';
import { ask, phonePlugin } from './phone';

const share = phonePlugin<SharePlugin>(
  'Share',
  SIMULATED_PHONE && (() => import('./simulated/sharing').then((m) => new m.SimulatedShare())),
);

const clipboard = phonePlugin<ClipboardPlugin>(
  'Clipboard',
  SIMULATED_PHONE && (() => import('./simulated/sharing').then((m) => new m.SimulatedClipboard())),
);

/** Opens the phone's share sheet, which fails, too, when the user only closes it. */
export const shareText = (text: string): void => ask(() => share.share({ text }));

export const copyText = (text: string): Promise<void> => clipboard.write({ string: text });
