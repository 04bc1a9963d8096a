/*
 * Records the request to open a file on the simulated phone; no file is opened.
 */
import type { FileOpenerOptions, FileOpenerPlugin } from '@capacitor-community/file-opener';
import { simulatedPhone } from './phone';

export class SimulatedOpener implements FileOpenerPlugin {
  async open(options: FileOpenerOptions): Promise<void> {
    simulatedPhone().do('openFile', options);
  }
}
