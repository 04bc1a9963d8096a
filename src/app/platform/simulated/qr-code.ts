import type { CapacitorBarcodeScannerPlugin } from '@capacitor/barcode-scanner';
import type { LabelScannerPlugin } from '../label-scanner';
import { simulatedPhone } from './phone';

/** The camera sees the `qrCode` of the phone's state. */
export class SimulatedScanner implements CapacitorBarcodeScannerPlugin {
  async scanBarcode() {
    const { qrCode } = simulatedPhone().state;
    if (!qrCode) throw new Error('The user has cancelled');
    return { ScanResult: qrCode, format: 0 };
  }
}

/** Asks "labelScanner": "no" cancels, "never" is a build without it. With no code in sight, the user skips. */
export class SimulatedLabelScanner implements LabelScannerPlugin {
  async scan(options: object) {
    const phone = simulatedPhone();
    const answer = phone.ask('labelScanner');
    if (answer === 'never') throw Object.assign(new Error('Missing'), { code: 'UNIMPLEMENTED' });
    phone.do('scanLabel', options);
    if (answer === 'no') throw new Error('The user has cancelled');
    return { text: phone.state.qrCode || 'skip' };
  }
}
