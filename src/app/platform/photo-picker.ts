import type { CameraPlugin, CameraResultType, CameraSource } from '@capacitor/camera';
import { phonePlugin } from './phone';

const camera = phonePlugin<CameraPlugin>(
  'Camera',
  SIMULATED_PHONE &&
    (() => import('./simulated/photo-picker').then((m) => new m.SimulatedPhotos())),
);

/**
 * The address of a copy of the photo that the user picks; fails when the user cancels.
 * @param longestSide the phone scales a larger photo down to so many pixels
 */
export async function pickPhoto(longestSide?: number): Promise<string | undefined> {
  const photo = await camera.getPhoto({
    source: 'PHOTOS' as CameraSource,
    resultType: 'uri' as CameraResultType,
    ...(longestSide && { width: longestSide, height: longestSide, quality: 85 }),
  });
  return photo.path;
}
