/*
 * Saves pictures and videos to the phone's album by way of a temporary file: the content is read
 * as Base64, written to the file, copied by the album, and the file is deleted.
 */
import { deleteFile, temporaryAddress, writeBase64 } from './files';
import { phonePlugin } from './phone';

/** Copies a file of the app into the phone's photo album. */
export interface PhotoAlbumPlugin {
  saveImage(file: { path: string }): Promise<void>;
  saveVideo(file: { path: string }): Promise<void>;
}

const album = phonePlugin<PhotoAlbumPlugin>(
  'PhotoAlbum',
  SIMULATED_PHONE &&
    (() => import('./simulated/photo-album').then((m) => new m.SimulatedPhotoAlbum())),
);

export async function saveImageToAlbum(name: string, image: Blob): Promise<void> {
  await through(name, image, (path) => album.saveImage({ path }));
}

export async function saveVideoToAlbum(name: string, video: Blob): Promise<void> {
  await through(name, video, (path) => album.saveVideo({ path }));
}

/** The album copies from a file, which has no use afterwards. */
async function through(
  name: string,
  content: Blob,
  save: (path: string) => Promise<void>,
): Promise<void> {
  const data = await new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener('load', () => resolve(reader.result as string));
    reader.addEventListener('error', () => reject(reader.error));
    reader.readAsDataURL(content);
  });
  // A full address contains a slash, so `writeBase64` and `deleteFile` don't take it for a name in
  // the app's own folder.
  const path = await temporaryAddress(name);
  try {
    // Base64 has no commas, so the data starts after the last one: "data:image/png;base64,iVBO"
    // leaves "iVBO".
    await writeBase64(path, data.slice(data.lastIndexOf(',') + 1));
    await save(path);
  } finally {
    // Not awaited, and its failure is dropped, so that the caller learns only how the saving went.
    void deleteFile(path).catch(() => undefined);
  }
}
