import type { CameraPlugin, CameraResultType, CameraSource } from '@capacitor/camera';
import { phonePlugin } from './phone';

const camera = phonePlugin<CameraPlugin>(
  'Camera',
  SIMULATED_PHONE &&
    (() => import('./simulated/photo-picker').then((m) => new m.SimulatedPhotos())),
);

/** The address of a copy of the photo that the user picks; fails when the user cancels. */
export async function pickPhoto(): Promise<string | undefined> {
  const photo = await camera.getPhoto({
    source: 'PHOTOS' as CameraSource,
    resultType: 'uri' as CameraResultType,
  });
  return photo.path;
}
