import type { FileOpenerPlugin } from '@capacitor-community/file-opener';
import { ask, phonePlugin } from './phone';
import { simulatedPhone } from './simulated/phone';

const opener = phonePlugin<FileOpenerPlugin>(
  'FileOpener',
  SIMULATED_PHONE && (() => import('./simulated/file-opener').then((m) => new m.SimulatedOpener())),
);

export interface PackageFacts {
  packageId: string;
  /** Fingerprints of the certificates that it is signed with. */
  signers: string[];
}

export interface AppPackagePlugin {
  /** Of a package's file; without one, of the running app. Fails for a file that is no package. */
  describe(options: { path?: string }): Promise<PackageFacts>;
}

const packages = phonePlugin<AppPackagePlugin>(
  'AppPackage',
  SIMULATED_PHONE &&
    (() => import('./simulated/app-package').then((m) => new m.SimulatedAppPackage())),
);

/** Whether the file holds this very app. The installer would take any other as a new one, beside it. */
export async function isOwnPackage(path: string): Promise<boolean> {
  const both = await Promise.all([packages.describe({}), packages.describe({ path })]);
  const [own, other] = both.map(({ packageId, signers }) => [packageId, ...signers.sort()].join());
  return own === other;
}

/** Hands a package to Android's installer, which checks who signed it and asks the user. */
export const openInstaller = (filePath: string): void =>
  ask(() => opener.open({ filePath, contentType: 'application/vnd.android.package-archive' }));

/** Leaves the app for its own page in the App Store. */
export function openStorePage(address: string): void {
  if (SIMULATED_PHONE) simulatedPhone().do('openStorePage', { address });
  else window.open(address, '_system');
}
