import { Injectable, inject } from '@angular/core';
import { Changes } from '../../utils/live';
import { EventBusService } from '../event/event-bus.service';

/** How long a lock waits that doesn't tell it. */
const ASKS_FOR_S = 30;

/** Who has rung at a lock of the Tuya platform, and waits while the user is still on his way to its panel. */
@Injectable({ providedIn: 'root' })
export class UnlockRequests {
  private readonly ends = new Map<string, number>();
  private readonly changes = new Changes();

  constructor() {
    inject(EventBusService).subscribe('remote_unlock_event', ({ iotId, seconds = ASKS_FOR_S }) => {
      this.ends.set(iotId, Date.now() + seconds * 1000);
      this.changes.tell();
      setTimeout(() => this.changes.tell(), seconds * 1000);
    });
  }

  /** Until when somebody waits; 0 when nobody does. Live. */
  openUntil(iotId: string): number {
    this.changes.track();
    const until = this.ends.get(iotId) ?? 0;
    return until > Date.now() ? until : 0;
  }

  /** He has his answer, unless he has rung once more since he was to wait until then. */
  end(iotId: string, until = Infinity): void {
    if (this.openUntil(iotId) > until) return;
    this.ends.delete(iotId);
    this.changes.tell();
  }
}
