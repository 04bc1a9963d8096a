import type { Directory, Encoding, FilesystemPlugin } from '@capacitor/filesystem';
import { phonePlugin } from './phone';

const files = phonePlugin<FilesystemPlugin>(
  'Filesystem',
  SIMULATED_PHONE &&
    (() => import('@capacitor/filesystem/dist/esm/web').then((m) => new m.FilesystemWeb())),
);

/** The app's own folder, which no other app can read. */
const directory = 'DATA' as Directory;

export const fileExists = (path: string): Promise<boolean> =>
  files.stat({ path, directory }).then(
    () => true,
    () => false,
  );

/** Replaces a file of that name. */
export const writeText = async (path: string, data: string): Promise<void> => {
  await files.writeFile({ path, directory, data, encoding: 'utf8' as Encoding });
};

/** Replaces a file of that name by the bytes that `data` stands for. */
export const writeBase64 = async (path: string, data: string): Promise<void> => {
  await files.writeFile({ path, directory, data });
};

/** Where the system itself finds the file. */
export const systemPath = async (path: string): Promise<string> =>
  (await files.getUri({ path, directory })).uri.replace('file://', '');
