/*
 * Hands the app one fixed picture, depending on the phone's answer: "no" rejects, "never" gives a
 * photo without a path, and "yes" writes the picture to a file and returns where it is.
 */
import type { CameraPlugin, ImageOptions, Photo } from '@capacitor/camera';
import { SimulatedFiles } from './files';
import { simulatedPhone } from './phone';

/** An evening sky. */
const PHOTO =
  'iVBORw0KGgoAAAANSUhEUgAAAAYAAAAICAIAAABVpBlvAAAANklEQVR42mP4fqQLDTG83dKKhhieLGlAQwy3ptSgIYYDjRVoiGFKTgkaYsgML0RDDHZOeWgIAPb+UffFAqs8AAAAAElFTkSuQmCC';

/** The phone asks for a "photo"; "never" is an album without any. */
export class SimulatedPhotos implements Partial<CameraPlugin> {
  private readonly files = new SimulatedFiles();

  async getPhoto({ width, height }: ImageOptions): Promise<Photo> {
    const answer = simulatedPhone().ask('photo');
    if (answer === 'no') throw new Error('User cancelled photos app');
    const photo = { format: 'png', saved: false };
    if (answer === 'never') return photo;
    // The picture keeps its size; the wish is only recorded, and only when a width is given.
    if (width) simulatedPhone().do('scalePhoto', { width, height });
    const path = `/TEMPORARY/${Date.now()}.png`;
    await this.files.writeFile({ path, data: PHOTO });
    return { ...photo, path };
  }
}
