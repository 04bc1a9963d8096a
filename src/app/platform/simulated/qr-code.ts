import type { CapacitorBarcodeScannerPlugin } from '@capacitor/barcode-scanner';
import { simulatedPhone } from './phone';

/** The camera sees the `qrCode` of the phone's state. */
export class SimulatedScanner implements CapacitorBarcodeScannerPlugin {
  async scanBarcode() {
    const { qrCode } = simulatedPhone().state;
    if (!qrCode) throw new Error('The user has cancelled');
    return { ScanResult: qrCode, format: 0 };
  }
}
