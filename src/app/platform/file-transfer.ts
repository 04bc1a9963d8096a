/*
 * Uploads a file from the phone through the file-transfer plug-in, labelled as plain bytes
 * whatever it holds; a simulation takes over under `SIMULATED_PHONE`.
 */
import type { FileTransferPlugin, UploadFileResult } from '@capacitor/file-transfer';
import { phonePlugin } from './phone';

const transfer = phonePlugin<FileTransferPlugin>(
  'FileTransfer',
  SIMULATED_PHONE &&
    (() => import('./simulated/file-transfer').then((m) => new m.SimulatedFileTransfer())),
);

/** Sends the file as a form. */
export const upload = (url: string, address: string): Promise<UploadFileResult> =>
  transfer.uploadFile({ url, path: address, mimeType: 'application/octet-stream' });
