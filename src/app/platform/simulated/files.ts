/*
 * Adapts Capacitor's web file store to behave like a phone's. Writing, appending and downloading
 * fail while the phone's state says that the storage is full, downloads report their progress, and
 * sizes are given in bytes.
 */
import type {
  AppendFileOptions,
  DownloadFileOptions,
  DownloadFileResult,
  ProgressStatus,
  StatOptions,
  StatResult,
  WriteFileOptions,
  WriteFileResult,
} from '@capacitor/filesystem';
import { FilesystemWeb } from '@capacitor/filesystem/dist/esm/web';
import { simulatedPhone } from './phone';

/** The browser's own store plays the phone's, which can also be full. */
export class SimulatedFiles extends FilesystemWeb {
  override async writeFile(options: WriteFileOptions): Promise<WriteFileResult> {
    needSpace();
    // Missing parent folders are created, whatever the caller asked for.
    return super.writeFile({ ...options, recursive: true });
  }

  override async appendFile(options: AppendFileOptions): Promise<void> {
    needSpace();
    return super.appendFile(options);
  }

  override downloadFile = async (options: DownloadFileOptions): Promise<DownloadFileResult> => {
    const { url, path, directory } = options;
    const reply = await fetch(url);
    if (!reply.ok) throw new Error(`Error downloading file: ${url}`);
    // Becomes 0 when the server doesn't send the header, so listeners can't count on a total.
    const contentLength = Number(reply.headers.get('Content-Length'));
    let data = '';
    for await (const chunk of reply.body as unknown as AsyncIterable<Uint8Array>) {
      // One character per byte, which keeps `data.length` equal to the bytes received and gives
      // `btoa` the input it needs.
      for (const byte of chunk) data += String.fromCharCode(byte);
      const status: ProgressStatus = { url, bytes: data.length, contentLength };
      this.notifyListeners('progress', status);
    }
    // Goes through the override above, so a full storage shows up after the download, not before
    // it.
    await this.writeFile({ path, directory, data: btoa(data) });
    return { path };
  };

  /** The browser's store counts the letters of Base64, the phone's the bytes. */
  override async stat(options: StatOptions): Promise<StatResult> {
    const found = await super.stat(options);
    if (found.type !== 'file') return found;
    const { data } = await this.readFile(options);
    try {
      // Four letters such as `AAEC` decode to 3 bytes, and 3 is the size reported.
      return { ...found, size: atob(String(data)).length };
    } catch {
      // `atob` throws on text that isn't Base64; then the store's own count stands.
      return found;
    }
  }
}

function needSpace(): void {
  if (simulatedPhone().state.storageFull) throw new Error('No space left on device');
}
