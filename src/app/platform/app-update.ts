import type { FileOpenerPlugin } from '@capacitor-community/file-opener';
import { ask, phonePlugin } from './phone';
import { simulatedPhone } from './simulated/phone';

const opener = phonePlugin<FileOpenerPlugin>(
  'FileOpener',
  SIMULATED_PHONE && (() => import('./simulated/file-opener').then((m) => new m.SimulatedOpener())),
);

/** Hands a package to Android's installer, which checks who signed it and asks the user. */
export const openInstaller = (filePath: string): void =>
  ask(() => opener.open({ filePath, contentType: 'application/vnd.android.package-archive' }));

/** Leaves the app for its own page in the App Store. */
export function openStorePage(address: string): void {
  if (SIMULATED_PHONE) simulatedPhone().do('openStorePage', { address });
  else window.open(address, '_system');
}
