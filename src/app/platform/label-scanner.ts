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
 * @param outline of the device, drawn beside its label: an icon's path, on a grid of 24
 */
export async function scanLabel(title: string, outline: string, skip: string): Promise<unknown> {
  const label = await fetch('assets/imgs/device-label.svg').then((file) => file.text());
  const device = `<path transform="translate(142 24) scale(3.9)" fill="#1b2124" d="${outline}"/>`;
  const drawing = label.replace('</svg>', `${device}</svg>`);
  const { text } = await scanner.scan({
    text_title: title,
    text_instructions: `data:image/svg+xml;base64,${btoa(drawing)}`,
    text_skip: skip,
    flash: 'off',
    drawSight: false,
  });
  return text;
}
