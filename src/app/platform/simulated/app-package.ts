/*
 * Answers with the id and signers of a package: the installed app without a path, otherwise the
 * downloaded one.
 */
import type { AppPackagePlugin, PackageFacts } from '../app-update';
import { simulatedPhone } from './phone';

const OWN: PackageFacts = { packageId: 'app.corvant.home', signers: ['5e1f'] };

export class SimulatedAppPackage implements AppPackagePlugin {
  async describe({ path }: { path?: string }): Promise<PackageFacts> {
    // Facts that the state leaves out stay the app's own.
    return path ? { ...OWN, ...simulatedPhone().state.downloadedPackage } : OWN;
  }
}
