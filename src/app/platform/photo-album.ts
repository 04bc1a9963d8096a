import { type MediaFolder, writeMedia } from './files';
import { phoneKind, phonePlugin } from './phone';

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
  await album.saveImage({ path: await write(name, image, 'DATA') });
}

export async function saveVideoToAlbum(name: string, video: Blob): Promise<void> {
  await album.saveVideo({ path: await write(name, video, 'EXTERNAL') });
}

async function write(name: string, content: Blob, onAndroid: MediaFolder): Promise<string> {
  const address = await new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener('load', () => resolve(reader.result as string));
    reader.addEventListener('error', () => reject(reader.error));
    reader.readAsDataURL(content);
  });
  const base64 = address.slice(address.lastIndexOf(',') + 1);
  return writeMedia(phoneKind() === 'ios' ? 'DOCUMENTS' : onAndroid, name, base64);
}
