import { Injectable, inject } from '@angular/core';
import { parseJson } from '../../utils/parse-json';
import { without } from '../../utils/without';
import { type Shaped, flag, isRecord, number, record, text } from '../../utils/shape';
import type { NewIds } from '../model/device';
import { StorageService } from '../storage.service';

const SENT_STATES = 'remoteStates';

const sentState = record({
  isOn: flag,
  state: record({ mode: text, fan: text, degrees: number, u: text, l: text, sleep: text }),
});
export type SentState = Shaped<typeof sentState>;

/**
 * An air conditioner tells a remote nothing, and each key sends its whole state. So a panel goes on from what
 * this phone has sent last: else a tap for one degree more would change the mode, too.
 */
@Injectable({ providedIn: 'root' })
export class SentStates {
  private readonly storage = inject(StorageService);

  /** @param id the remote's */
  of(id: string): SentState | undefined {
    const sent = this.all()[id];
    return isRecord(sent) ? sentState(sent) : undefined;
  }

  keep(id: string, sent: SentState): void {
    const all = JSON.stringify({ ...this.all(), [id]: sent });
    this.storage.setLocalStorageItem(SENT_STATES, all);
  }

  /** The remotes have other ids now. */
  move(ids: NewIds): void {
    const all = this.all();
    const moved = [...ids].map(([before, now]) => [now, all[before]]);
    const now = { ...without(all, ...ids.keys()), ...Object.fromEntries(moved) };
    this.storage.setLocalStorageItem(SENT_STATES, JSON.stringify(now));
  }

  private all(): Record<string, unknown> {
    const all = parseJson(this.storage.getLocalStorageItem(SENT_STATES));
    return isRecord(all) ? all : {};
  }
}
