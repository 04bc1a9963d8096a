/*
 * Hands the request to the simulated phone, then really fetches the address; a bad status is
 * thrown as a plain object, such as code "HTTP 404".
 */
import type { VideoDownloaderPlugin } from '../video-downloader';
import { simulatedPhone } from './phone';

export class SimulatedVideoDownloader implements VideoDownloaderPlugin {
  async download(how: { url: string; headers: Record<string, string> }): Promise<void> {
    simulatedPhone().do('downloadVideo', how);
    const reply = await fetch(how.url, { headers: how.headers });
    if (!reply.ok) throw { code: `HTTP ${reply.status}` };
  }
}
