import { phonePlugin } from './phone';

/** Fetches an HLS playlist with its segments, and keeps them as one video. */
export interface VideoDownloaderPlugin {
  download(options: { url: string; headers: Record<string, string> }): Promise<void>;
}

export const videoDownloader = phonePlugin<VideoDownloaderPlugin>(
  'VideoDownloader',
  SIMULATED_PHONE &&
    (() => import('./simulated/video-downloader').then((m) => new m.SimulatedVideoDownloader())),
);
