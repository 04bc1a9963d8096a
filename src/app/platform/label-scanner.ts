import { phonePlugin } from './phone';

export interface LabelScannerPlugin {
  /** Answers the text of the code, or "skip" for the button. Fails when the user cancels. */
  scan(options: {
    text_title: string;
    /** A picture, as a data URL. */
    text_instructions: string;
    text_skip: string;
    flash: 'off';
    drawSight: false;
  }): Promise<{ text?: unknown }>;
}

const scanner = phonePlugin<LabelScannerPlugin>(
  'LabelScanner',
  SIMULATED_PHONE &&
    (() => import('./simulated/qr-code').then((m) => new m.SimulatedLabelScanner())),
);

/**
 * A scanner that shows where a device's label is, and has a button to go on without; the plain one
 * of `qr-code.ts` can do neither. A build may lack it: ask `isMissing` of the failure.
 * @param picture the address of an SVG file of the app
 */
export async function scanLabel(title: string, picture: string, skip: string): Promise<unknown> {
  const drawing = await fetch(picture).then((file) => file.text());
  const { text } = await scanner.scan({
    text_title: title,
    text_instructions: `data:image/svg+xml;base64,${btoa(drawing)}`,
    text_skip: skip,
    flash: 'off',
    drawSight: false,
  });
  return text;
}
