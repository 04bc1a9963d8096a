import { Injectable, inject, signal } from '@angular/core';
import { type Observable, firstValueFrom, from } from 'rxjs';
import { isEqual } from '../../utils/is-equal';
import { HttpApiService } from '../api/http-api.service';
import { EventBusService } from '../event/event-bus.service';
import { EMPTY_REPLY, type Result } from '../model/result';
import type { WidgetCard, WidgetChange, WidgetConfig, WidgetConfigs } from '../model/widgets';
import { LoginQueue } from './login-queue';
import { cardsOf } from './widget-cards';

const asJson = (value: unknown): unknown => JSON.parse(JSON.stringify(value));

/** What the home-screen widgets hold, home by home. The cloud only knows the map of all homes as a whole. */
@Injectable({ providedIn: 'root' })
export class WidgetSettings {
  private readonly api = inject(HttpApiService);
  private readonly queue = new LoginQueue();

  /** The current home's part, as last read or saved. */
  readonly current = signal<WidgetConfig | undefined>(undefined);
  all: WidgetConfigs = {};

  constructor() {
    inject(EventBusService).subscribe('signed_out', () => this.take(null, ''));
  }

  /** Calls back twice: at once without cards, so that a page has something to draw, then with the home's cards. */
  read(homeId: string, callback: (cards: WidgetCard[]) => void): void {
    callback(this.take(null, homeId));
    this.queue
      .run(() => firstValueFrom(this.api.getWidgetDataService()))
      .catch(() => null)
      .then((configs) => callback(this.take(configs, homeId)));
  }

  /** Delivers null when the configuration could not be saved. */
  save(change: WidgetChange, homeId: string): Observable<Result | null> {
    return from(this.queue.run(() => this.send(change, homeId)).catch(() => null));
  }

  private async send(change: WidgetChange, homeId: string): Promise<Result | null> {
    // Any older map would undo what was saved since, for other homes or by other phones.
    const stored = await this.readFresh();
    if (!stored) return null;
    const changed = change(stored[homeId]);
    if (!changed || changed === stored[homeId]) return { code: 200, body: undefined };
    const configs = { ...stored, [homeId]: changed };
    const reply = await firstValueFrom(this.api.setWidgetDataService(configs));
    // Only the answer may have been lost: the map then has the change already.
    const isLost = !reply && isEqual((await this.readFresh())?.[homeId], asJson(configs[homeId]));
    if (isLost || reply?.code === 200) this.take(configs, homeId);
    return isLost ? { code: 200, message: EMPTY_REPLY, body: undefined } : reply;
  }

  private readFresh(): Promise<WidgetConfigs | null> {
    return firstValueFrom(this.api.getWidgetDataService({ freshOnly: true }));
  }

  private take(configs: WidgetConfigs | null, homeId: string): WidgetCard[] {
    this.all = configs ?? {};
    this.current.set(this.all[homeId]);
    return cardsOf(this.all[homeId], homeId);
  }
}
