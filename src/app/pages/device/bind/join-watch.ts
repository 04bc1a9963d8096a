import type { Visit } from '../../../utils/visit';
import { JOIN_LIMIT_S } from './add-result';

const LOOK_UP_MS = 1000;

interface Device {
  id: string;
  type?: string;
}

export interface WatchedHome {
  devices(): readonly Device[];
  /** Whether that list lacks nothing. */
  isUpToDate(): boolean;
  renew(): Promise<unknown>;
}

/** Watches the home for a device that joins: a phone that sleeps in a pocket misses the gateway's word on it. */
export class JoinWatch {
  private known?: ReadonlySet<string>;

  constructor(private readonly home: WatchedHome) {
    this.newcomer(() => true);
  }

  /** Looks every second. When the time is up, it looks into a fresh list before it says so. */
  start(attempt: Visit, look: () => void, onLimit: () => void): void {
    // By the clock: timers rest while the app is in the background.
    const end = Date.now() + JOIN_LIMIT_S * 1000;
    let isOver = false;
    attempt.every(LOOK_UP_MS, async () => {
      look();
      if (attempt.closed || isOver || end - Date.now() >= 500) return;
      isOver = true;
      await this.home.renew();
      if (!attempt.closed) look();
      if (!attempt.closed) onLimit();
    });
  }

  /** What an old list lacks is not new: all counts from the first one that was up to date. */
  newcomer(isIt: (device: Device) => boolean): string | undefined {
    const devices = this.home.devices();
    if (!this.known && this.home.isUpToDate()) this.known = new Set(devices.map(({ id }) => id));
    const { known } = this;
    return known && devices.find((device) => !known.has(device.id) && isIt(device))?.id;
  }
}
