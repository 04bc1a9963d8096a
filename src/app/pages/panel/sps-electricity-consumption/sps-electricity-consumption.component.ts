import { Component, computed, inject, input, signal } from '@angular/core';
import type { ViewDidEnter, ViewWillLeave } from '@ionic/angular/common';
import type { Subscription } from 'rxjs';
import { HttpApiService } from '../../../service/api/http-api.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { ShareModule } from '../../share/share.module';
import { EnergyChartComponent } from './energy-chart/energy-chart.component';
import { ENERGY_PERIODS, type EnergyBar, energyBars } from './energy-period';

/** How much energy a socket has used in the last week, month or year. */
@Component({
  selector: 'app-sps-electricity-consumption',
  templateUrl: './sps-electricity-consumption.component.html',
  styleUrl: './sps-electricity-consumption.component.scss',
  imports: [ShareModule, EnergyChartComponent],
})
export class SPSElectricityConsumptionComponent implements ViewDidEnter, ViewWillLeave {
  private readonly api = inject(HttpApiService);
  private readonly navigator = inject(NavigatorService);
  /** Ends with the page, and with the next question: a late answer belongs to another period. */
  private query?: Subscription;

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
  }

  ionViewWillLeave(): void {
    this.query?.unsubscribe();
  }

  onBack(): void {
    this.navigator.pop();
  }

  changeFilter(period: number): void {
    this.period.set(period);
    this.initFilterData();
  }

  private initFilterData(): void {
    const { labels, query, start } = ENERGY_PERIODS[this.period()];
    const now = new Date();
    const trackPlugId = this.id();
    this.state.set('asking');
    this.query?.unsubscribe();
    this.query = this.api
      .queryElectricityConsumption({ trackPlugId, ...query(now) })
      .subscribe((reply) => {
        const bars = reply?.code === 200 && energyBars(reply.body.energy, labels(now));
        if (bars) this.chart.set({ bars, start });
        this.state.set(bars ? 'answered' : 'failed');
      });
  }
}
