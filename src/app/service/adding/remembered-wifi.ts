import type { StorageService } from '../storage.service';

/** The passwords of the networks that devices were put on, so that nobody types one twice. */
const KEY = 'wifi_cache_key';

export interface Remembered {
  ssid: string;
  password: string;
}

async function read(storage: StorageService): Promise<Remembered[]> {
  const list = await storage.getItem<Remembered[]>(KEY);
  return Array.isArray(list) ? list.filter(Boolean) : [];
}

export async function passwordOf(storage: StorageService, ssid: string): Promise<string> {
  const list = await read(storage).catch(() => []);
  return String(list.find((network) => network.ssid === ssid)?.password ?? '');
}

export async function remember(storage: StorageService, network: Remembered): Promise<void> {
  const list = await read(storage);
  const index = list.findIndex(({ ssid }) => ssid === network.ssid);
  list[index < 0 ? list.length : index] = network;
  await storage.setItem(KEY, list);
}

/** Whoever signs in next may not read them off the form. */
export const forgetPasswords = (storage: StorageService): Promise<void> => storage.removeItem(KEY);
