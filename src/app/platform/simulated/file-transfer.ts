/*
 * Uploads a file from the simulated store as a multipart form, using the browser's `fetch`.
 */
import type {
  FileTransferPlugin,
  UploadFileOptions,
  UploadFileResult,
} from '@capacitor/file-transfer';
import { SimulatedFiles } from './files';

export class SimulatedFileTransfer implements Partial<FileTransferPlugin> {
  private readonly files = new SimulatedFiles();

  async uploadFile({ url, path, fileKey = 'file' }: UploadFileOptions): Promise<UploadFileResult> {
    const { data } = await this.files.readFile({ path });
    const form = new FormData();
    // The server sees the last part of the path as file name: `logs/may/app.txt` is sent as
    // `app.txt`.
    form.append(fileKey, new Blob([data]), path.split('/').at(-1));
    const reply = await fetch(url, { method: 'POST', body: form });
    // Rejects with a plain object, so callers find the status in `message`, not in an Error.
    if (!reply.ok) throw { code: 'OS-PLUG-FLTR-0010', message: `HTTP ${reply.status}` };
    return { bytesSent: String(data).length, responseCode: `${reply.status}` };
  }
}
