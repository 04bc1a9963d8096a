/*
 * Asks the cloud for a socket's energy in the chosen period and turns the answer into bars and a
 * total. Entering the page or choosing a period sets the state to 'asking' first; a reload of the
 * home asks without leaving 'answered', so the total stays while the question is out. One
 * subscription holds the latest question, and a new one ends it. Bars and the start of their
 * window are stored together, so the window never belongs to another period than the bars.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular/common';
import { Subscription } from 'rxjs';
import { HttpApiService } from '../../../service/api/http-api.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { isFresh } from '../../../service/model/result';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { EnergyChartComponent } from './energy-chart/energy-chart.component';
import { ENERGY_PERIODS, type EnergyBar, energyBars } from './energy-period';

/** How much energy a socket has used in the last week, month or year. */
@Component({
  selector: 'app-sps-electricity-consumption',
  templateUrl: './sps-electricity-consumption.component.html',
  styleUrl: './sps-electricity-consumption.component.scss',
  imports: [ShareModule, EnergyChartComponent],
})
export class SPSElectricityConsumptionComponent extends VisitedPage implements ViewDidEnter {
  private readonly api = inject(HttpApiService);
  private readonly knowledge = inject(HomeKnowledge);
  /** Ends with the next question: a late answer belongs to another period. */
  private query = Subscription.EMPTY;

  readonly id = input('');

  readonly periods = ENERGY_PERIODS;
  readonly period = signal(0);
  readonly state = signal<'asking' | 'answered' | 'failed'>('asking');
  /** What was answered last stays to be seen until the next answer. */
  readonly chart = signal<{ bars: EnergyBar[]; start: number }>({ bars: [], start: 0 });
  readonly total = computed(() =>
    this.state() === 'answered'
      ? this.chart()
          .bars.reduce((sum, { energy }) => sum + energy, 0)
          .toFixed(1)
      : '-',
  );

  ionViewDidEnter(): void {
    this.initFilterData();
    this.visit.add(
      this.knowledge.reloaded.subscribe(() =>
        this.state() === 'answered' ? this.ask() : this.initFilterData(),
      ),
    );
  }

  changeFilter(period: number): void {
    this.period.set(period);
    this.initFilterData();
  }

  private initFilterData(): void {
    this.state.set('asking');
    this.ask();
  }

  /** What is shown gives way to a new answer only. */
  private ask(): void {
    const { labels, query, start } = ENERGY_PERIODS[this.period()];
    // One moment serves both question and names: if it were taken anew for an answer that arrives
    // after midnight, the bars would be named a day off.
    const now = new Date();
    const trackPlugId = this.id();
    this.query.unsubscribe();
    this.query = this.api
      .queryElectricityConsumption({ trackPlugId, ...query(now) })
      .subscribe((reply) => {
        // After a quiet reload the state is still 'answered', and a reply that isn't fresh leaves
        // everything as it was. After `initFilterData` it is 'asking', so such a reply goes on and
        // can end in 'failed'.
        if (this.state() === 'answered' && !isFresh(reply)) return;
        // False for another code and undefined for a text that is no list. An empty list is
        // truthy, so it counts as an answer, with a total of 0.0.
        const bars = reply?.code === 200 && energyBars(reply.body.energy, labels(now));
        if (bars) this.chart.set({ bars, start });
        this.state.set(bars ? 'answered' : 'failed');
      });
    this.visit.add(this.query);
  }
}
