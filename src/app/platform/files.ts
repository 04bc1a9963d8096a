import type { Directory, Encoding, FilesystemPlugin, ProgressStatus } from '@capacitor/filesystem';
import { listen, phoneKind, phonePlugin } from './phone';

const files = phonePlugin<FilesystemPlugin>(
  'Filesystem',
  SIMULATED_PHONE && (() => import('./simulated/files').then((m) => new m.SimulatedFiles())),
);

/** The app's own folder, which no other app can read. */
const directory = 'DATA' as Directory;
/** Keys and certificates lie where no backup of an iPhone takes them along. On Android, that is the same folder. */
const keyDirectory = 'LIBRARY_NO_CLOUD' as Directory;
const isKey = (name: string) => /\.(p12|crt)$/.test(name);
const own = (name: string) => ({ path: name, directory: isKey(name) ? keyDirectory : directory });
const encoding = 'utf8' as Encoding;

/** Below, a file is the name of one in the app's own folder, or the address of any other. */
const at = (file: string) => (file.includes('/') ? { path: file } : own(file));

export const fileExists = (file: string): Promise<boolean> =>
  files.stat(at(file)).then(
    () => true,
    () => false,
  );

/** In bytes; fails when there is no such file. */
export const fileSize = async (file: string): Promise<number> => (await files.stat(at(file))).size;

/** Of all that lies directly in the app's own folder. */
export const fileNames = async (): Promise<string[]> =>
  (await files.readdir({ path: '', directory })).files.map(({ name }) => name);

/** Of the keys and certificates. */
export const keyNames = async (): Promise<string[]> => {
  const folder = { path: '', directory: keyDirectory };
  // Before its first key, an iPhone has no such folder.
  await files.mkdir({ ...folder, recursive: true }).catch(() => undefined);
  return (await files.readdir(folder)).files.map(({ name }) => name).filter(isKey);
};

/** Earlier versions kept keys where an iPhone's backups take them along. Without them, no gateway answers offline. */
export async function moveKeysOutOfBackups(): Promise<void> {
  if (phoneKind() !== 'ios') return;
  const old = (await fileNames()).filter(isKey);
  const renewed = await keyNames();
  for (const name of old) {
    if (renewed.includes(name)) await files.deleteFile({ path: name, directory });
    else await files.rename({ from: name, directory, to: name, toDirectory: keyDirectory });
  }
}

export const readText = async (file: string): Promise<string> =>
  String((await files.readFile({ ...at(file), encoding })).data);

/** The file's bytes, in Base64. */
export const readBase64 = async (file: string): Promise<string> =>
  String((await files.readFile(at(file))).data);

/** Replaces a file of that name. */
export const writeText = async (file: string, data: string): Promise<void> => {
  await files.writeFile({ ...at(file), data, encoding, recursive: true });
};

export const appendText = (file: string, data: string): Promise<void> =>
  files.appendFile({ ...at(file), data, encoding });

/** Replaces a file of that name by the bytes that `data` stands for. */
export const writeBase64 = async (file: string, data: string): Promise<void> => {
  await files.writeFile({ ...at(file), data, recursive: true });
};

export const deleteFile = (file: string): Promise<void> => files.deleteFile(at(file));

/** Moves a file into the app's own folder. */
export const keepFile = (address: string, name: string): Promise<void> =>
  files.rename({ from: address, to: name, toDirectory: directory });

/** The address of a file in the app's own folder, whether or not it exists. */
export const fileAddress = async (name: string): Promise<string> =>
  (await files.getUri(own(name))).uri;

/** The address for a file that the system may delete when the app is closed. */
export const temporaryAddress = async (name: string): Promise<string> =>
  (await files.getUri({ path: name, directory: 'TEMPORARY' as Directory })).uri;

/** A connection that has been silent for so long is dead. */
const SILENCE_MS = 60_000;

/**
 * Fetches a file to where the system may delete it when the app is closed, and answers with its address.
 * Reports whole percentages as long as the server tells the size. The plug-in calls this outdated, but its
 * successor wants the right to the phone's whole storage before Android 11.
 */
export async function download(
  url: string,
  name: string,
  onProgress: (percentage: number) => void,
): Promise<string> {
  const file = { path: name, directory: 'CACHE' as Directory };
  const stop = listen<ProgressStatus>(files, 'progress', (status) => {
    if (status.url !== url || !status.contentLength) return;
    onProgress(Math.floor((status.bytes / status.contentLength) * 100));
  });
  const patience = { connectTimeout: SILENCE_MS, readTimeout: SILENCE_MS };
  try {
    await files.downloadFile({ url, ...file, ...patience, progress: true });
  } finally {
    stop();
  }
  return (await files.getUri(file)).uri;
}

/** Where the system itself finds the file. */
export const systemPath = async (name: string): Promise<string> =>
  (await fileAddress(name)).replace('file://', '');
