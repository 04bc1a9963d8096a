import type {
  FileTransferPlugin,
  ProgressStatus,
  UploadFileResult,
} from '@capacitor/file-transfer';
import { listen, phonePlugin } from './phone';

const transfer = phonePlugin<FileTransferPlugin>(
  'FileTransfer',
  SIMULATED_PHONE &&
    (() => import('./simulated/file-transfer').then((m) => new m.SimulatedFileTransfer())),
);

/** Fetches a file to the address; reports whole percentages as long as the server tells the size. */
export async function download(
  url: string,
  address: string,
  onProgress: (percentage: number) => void,
): Promise<void> {
  const stop = listen<ProgressStatus>(transfer, 'progress', (status) => {
    if (status.url !== url || status.type !== 'download' || !status.lengthComputable) return;
    onProgress(Math.floor((status.bytes / status.contentLength) * 100));
  });
  try {
    await transfer.downloadFile({ url, path: address, progress: true });
  } finally {
    stop();
  }
}

/** Sends the file as a form. */
export const upload = (url: string, address: string): Promise<UploadFileResult> =>
  transfer.uploadFile({ url, path: address, mimeType: 'application/octet-stream' });
