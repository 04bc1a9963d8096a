import type { ZeroConfPlugin, ZeroConfWatchRequest, ZeroConfWatchResult } from 'capacitor-zeroconf';
import { phoneKind, phonePlugin } from './phone';

export type Announcement = ZeroConfWatchResult;

const browser = phonePlugin<ZeroConfPlugin>(
  'ZeroConf',
  SIMULATED_PHONE && (() => import('./simulated/dns-sd').then((m) => new m.SimulatedDnsSd())),
);

/** Looks on the local network for what announces itself as the service, from a fresh start. */
export async function browse(
  service: ZeroConfWatchRequest,
  onAnnouncement: (announcement: Announcement) => void,
  onFailure: (error: unknown) => void,
): Promise<void> {
  // Phones call back outside of Angular's zone, Android first of all with nothing to tell.
  const inZone = Zone.current.wrap((result?: Announcement | null, error?: unknown) => {
    if (error) onFailure(error);
    else if (result?.service) onAnnouncement(result);
  }, 'dnsSd');
  await closeBrowser(service);
  const request = { ...service, addressFamily: 'ipv4' };
  await browser.watch(request, inZone);
}

export const stopBrowsing = (service: ZeroConfWatchRequest): Promise<void> =>
  browser.unwatch(service);

export async function closeBrowser(service: ZeroConfWatchRequest): Promise<void> {
  // On iOS a browser ends with its watch, and that is not always answered.
  if (phoneKind() === 'ios') void browser.unwatch(service);
  else await browser.close();
}
