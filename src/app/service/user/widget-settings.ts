import { Injectable, inject } from '@angular/core';
import { type Observable, firstValueFrom, from } from 'rxjs';
import { phoneKind } from '../../platform/phone';
import { HttpApiService } from '../api/http-api.service';
import type { Result } from '../model/result';
import type { WidgetCard, WidgetConfig, WidgetConfigs } from '../model/widgets';
import { LoginQueue } from './login-queue';

const emptyConfig = (): WidgetConfig => ({
  homeId: '',
  ios: {
    cards: [
      { type: 'ios_device', items: [] },
      { type: 'ios_scene', items: [] },
    ],
  },
  android_os: {
    cards: [
      { type: 'android_device_1', items: [] },
      { type: 'android_device_2', items: [] },
      { type: 'android_scene_1', items: [] },
    ],
  },
  sensor: [],
});

/** What the home-screen widgets hold, home by home. The cloud only knows the map of all homes as a whole. */
@Injectable({ providedIn: 'root' })
export class WidgetSettings {
  private readonly api = inject(HttpApiService);
  private readonly queue = new LoginQueue();

  /** The current home's part, as last read or saved. */
  current: WidgetConfig | undefined = emptyConfig();
  all: WidgetConfigs = {};

  /** Calls back twice: at once without cards, so that a page has something to draw, then with the home's cards. */
  read(homeId: string, callback: (cards: WidgetCard[]) => void): void {
    callback(this.take(null, homeId));
    this.queue
      .run(() => firstValueFrom(this.api.getWidgetDataService()))
      .catch(() => null)
      .then((configs) => callback(this.take(configs, homeId)));
  }

  /** Delivers null when the configuration could not be saved. */
  save(config: WidgetConfig, homeId: string): Observable<Result | null> {
    this.current = config;
    this.all[homeId] = config;
    return from(this.queue.run(() => this.send(config, homeId)).catch(() => null));
  }

  private async send(config: WidgetConfig, homeId: string): Promise<Result | null> {
    // Any older map would undo what was saved for the other homes since.
    const configs = await firstValueFrom(this.api.getWidgetDataService({ freshOnly: true }));
    if (!configs) return null;
    this.all = { ...configs, [homeId]: config };
    return firstValueFrom(this.api.setWidgetDataService(this.all));
  }

  private take(configs: WidgetConfigs | null, homeId: string): WidgetCard[] {
    this.all = configs ?? {};
    this.current = this.all[homeId];
    if (this.current?.homeId !== homeId) return [];
    return this.current[phoneKind() === 'ios' ? 'ios' : 'android_os'].cards;
  }
}
