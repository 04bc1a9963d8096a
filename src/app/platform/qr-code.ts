import type {
  CapacitorBarcodeScannerOptions,
  CapacitorBarcodeScannerPlugin,
} from '@capacitor/barcode-scanner';
import { readBase64 } from './files';
import { phonePlugin } from './phone';

const scanner = phonePlugin<CapacitorBarcodeScannerPlugin>(
  'CapacitorBarcodeScanner',
  SIMULATED_PHONE && (() => import('./simulated/qr-code').then((m) => new m.SimulatedScanner())),
);

/** The package's own defaults, which only its classes would add: QR codes, by the camera on the back. */
const SCAN = {
  hint: 0,
  scanButton: false,
  scanText: ' ',
  cameraDirection: 1,
  scanOrientation: 3,
} as CapacitorBarcodeScannerOptions;

/** Shows the camera's picture until it holds a QR code, and gives its text; fails when the user cancels. */
export const scanQrCode = async (title: string): Promise<string> =>
  (await scanner.scanBarcode({ ...SCAN, scanInstructions: title })).ScanResult;

/** The text of the QR code in a photo; undefined without one. */
export async function readQrCode(photo: string): Promise<string | undefined> {
  const [{ default: read }, data] = await Promise.all([import('jsqr'), readBase64(photo)]);
  const image = new Image();
  image.src = `data:image/*;base64,${data}`;
  await image.decode();
  // Larger pictures only take longer.
  const scale = Math.min(1, 1500 / Math.max(image.width, image.height));
  const [width, height] = [image.width, image.height].map((side) => Math.ceil(side * scale));
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d')!;
  context.drawImage(image, 0, 0, width, height);
  return read(context.getImageData(0, 0, width, height).data, width, height)?.data;
}
