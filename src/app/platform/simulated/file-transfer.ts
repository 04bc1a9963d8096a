import { WebPlugin } from '@capacitor/core';
import type {
  DownloadFileOptions,
  DownloadFileResult,
  FileTransferPlugin,
  ProgressStatus,
  UploadFileOptions,
  UploadFileResult,
} from '@capacitor/file-transfer';
import { SimulatedFiles } from './files';

export class SimulatedFileTransfer extends WebPlugin implements FileTransferPlugin {
  private readonly files = new SimulatedFiles();

  async downloadFile({ url, path }: DownloadFileOptions): Promise<DownloadFileResult> {
    const reply = await fetch(url);
    if (!reply.ok) throw { code: 'OS-PLUG-FLTR-0010', message: `HTTP ${reply.status}` };
    const contentLength = Number(reply.headers.get('Content-Length'));
    let data = '';
    for await (const chunk of reply.body as unknown as AsyncIterable<Uint8Array>) {
      for (const byte of chunk) data += String.fromCharCode(byte);
      const status: ProgressStatus = {
        type: 'download',
        url,
        bytes: data.length,
        contentLength,
        lengthComputable: contentLength > 0,
      };
      this.notifyListeners('progress', status);
    }
    await this.files.writeFile({ path, data: btoa(data) });
    return { path };
  }

  async uploadFile({ url, path, fileKey = 'file' }: UploadFileOptions): Promise<UploadFileResult> {
    const { data } = await this.files.readFile({ path });
    const form = new FormData();
    form.append(fileKey, new Blob([data]), path.split('/').at(-1));
    const reply = await fetch(url, { method: 'POST', body: form });
    if (!reply.ok) throw { code: 'OS-PLUG-FLTR-0010', message: `HTTP ${reply.status}` };
    return { bytesSent: String(data).length, responseCode: `${reply.status}` };
  }
}
