import { phonePlugin } from './phone';

/** What announces itself as the service. Only an `action` of "resolved" brings the addresses and the record. */
export interface Announcement {
  action: 'added' | 'resolved' | 'removed';
  service: { name: string; ipv4Addresses: string[]; txtRecord: Record<string, string> };
}

export interface DnsSdPlugin {
  /** Ends an earlier search. */
  watch(
    service: { type: string },
    receiver: (result: Announcement | null, error?: unknown) => void,
  ): Promise<string>;
  unwatch(): Promise<void>;
}

const browser = phonePlugin<DnsSdPlugin>(
  'DnsSd',
  SIMULATED_PHONE && (() => import('./simulated/dns-sd').then((m) => new m.SimulatedDnsSd())),
);

/** Looks on the local network for what announces itself as the service, from a fresh start. */
export async function browse(
  service: { type: string },
  onAnnouncement: (announcement: Announcement) => void,
  onFailure: (error: unknown) => void,
): Promise<void> {
  // Phones call back last of all with nothing to tell.
  await browser.watch(service, (result: Announcement | null, error?: unknown) => {
    if (error) onFailure(error);
    else if (result?.service) onAnnouncement(result);
  });
}

export const stopBrowsing = (): Promise<void> => browser.unwatch();
