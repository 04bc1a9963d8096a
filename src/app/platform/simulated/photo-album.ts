/*
 * Both methods only look up the file's size and record it with the path; no album receives the
 * picture or video.
 */
import { fileSize } from '../files';
import type { PhotoAlbumPlugin } from '../photo-album';
import { simulatedPhone } from './phone';

export class SimulatedPhotoAlbum implements PhotoAlbumPlugin {
  saveImage({ path }: { path: string }): Promise<void> {
    return save('saveImage', path);
  }

  saveVideo({ path }: { path: string }): Promise<void> {
    return save('saveVideo', path);
  }
}

async function save(what: string, path: string): Promise<void> {
  const size = await fileSize(path);
  // Nothing is recorded for a file of size 0.
  if (!size) throw new Error('The file is empty');
  simulatedPhone().do(what, { path, size });
}
