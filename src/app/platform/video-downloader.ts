import { saveVideoToAlbum } from './photo-album';

/**
 * Fetches an HLS playlist with its segments, and puts them into the photo album as one video.
 * @param headersFor each address by itself: some refuse the login that others want
 */
export async function downloadVideo(
  playlist: string,
  headersFor: (address: string) => Record<string, string>,
): Promise<void> {
  const { BufferTarget, Conversion, HLS_FORMATS, Input, Mp4OutputFormat, Output, UrlSource } =
    await import('mediabunny');
  const fetchFn = (address: RequestInfo | URL, init?: RequestInit) => {
    const headers = new Headers(init?.headers);
    const url = address instanceof Request ? address.url : String(address);
    for (const [name, value] of Object.entries(headersFor(url))) headers.set(name, value);
    return fetch(url, { ...init, headers });
  };
  const getRetryDelay = (attempts: number) => (attempts < RETRIES ? 1 : null);
  const input = new Input({
    formats: HLS_FORMATS,
    source: new UrlSource(playlist, { fetchFn, getRetryDelay }),
  });
  const target = new BufferTarget();
  try {
    const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target });
    const conversion = await Conversion.init({ input, output, showWarnings: false });
    if (!conversion.isValid) throw new Error('Nothing in it that a phone could keep');
    await conversion.execute();
  } finally {
    input.dispose();
  }
  const video = new Blob([target.buffer!], { type: 'video/mp4' });
  await saveVideoToAlbum(`${Date.now()}.mp4`, video);
}

const RETRIES = 3;
