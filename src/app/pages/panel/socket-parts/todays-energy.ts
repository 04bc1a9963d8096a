import { formatDate } from '@angular/common';
import { inject, signal } from '@angular/core';
import type { Subscription } from 'rxjs';
import { HttpApiService } from '../../../service/api/http-api.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import type { Reading } from '../../../service/model/device';
import { isFresh } from '../../../service/model/result';
import { parseJson } from '../../../utils/parse-json';
import { Visit } from '../../../utils/visit';

const LOOK_MS = 60_000;

const today = () => formatDate(new Date(), 'yyyy-MM-dd', 'en');

/** What a socket has used today, as a text in kWh; "-" until the cloud has told of this day. */
export class TodaysEnergy {
  private readonly cloud = inject(HttpApiService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly day = signal<{ date: string; lastRecord: number; energy: string } | undefined>(
    undefined,
  );

  /** A panel may stay open overnight, or have been opened without a network. */
  follow(trackPlugId: string): Subscription {
    const visit = new Visit();
    const ask = () => visit.add(this.ask(trackPlugId));
    ask();
    visit.every(LOOK_MS, () => this.day()?.date === today() || ask());
    visit.add(this.knowledge.reloaded.subscribe(ask));
    return visit;
  }

  private ask(trackPlugId: string): Subscription {
    const date = today();
    if (this.day()?.date !== date) this.day.set(undefined);
    return this.cloud.queryElectricityConsumption({ trackPlugId, date }).subscribe((reply) => {
      if (isFresh(reply) || (reply?.code === 200 && !this.day())) {
        this.day.set({ ...reply.body, date });
      }
    });
  }

  /** By the socket's own meter, which counts watt-hours since it was new. */
  upTo(meter: Reading | undefined): string {
    const day = this.day();
    if (!day) return '-';
    const used = (Number(meter ?? 0) - day.lastRecord) / 1000;
    return used >= 0.05 ? used.toFixed(1) : '0';
  }

  /** As the cloud has counted it; it says -1 for a day without figures. */
  counted(): string {
    const figures = parseJson(this.day()?.energy);
    const used = Array.isArray(figures) ? Number(figures[0]) : NaN;
    return Number.isFinite(used) ? (Math.max(0, used) / 1000).toFixed(1) : '-';
  }
}
