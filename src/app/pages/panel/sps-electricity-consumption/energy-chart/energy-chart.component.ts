/*
 * Draws energy bars into the component's own host element and keeps the picture in step with the
 * inputs. An effect that runs after rendering turns them into an option and hands it to one chart,
 * which is made on the first run and used again after that. The resize observer and the destroy
 * hook work on that same chart.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  afterRenderEffect,
  inject,
  input,
} from '@angular/core';
import { BarChart } from 'echarts/charts';
import { DataZoomInsideComponent, GridComponent } from 'echarts/components';
import { init, use } from 'echarts/core';
import { LabelLayout } from 'echarts/features';
import { SVGRenderer } from 'echarts/renderers';
import type { EnergyBar } from '../energy-period';
import { energyChart } from './energy-chart';

use([BarChart, GridComponent, DataZoomInsideComponent, LabelLayout, SVGRenderer]);

/**
 * A bar for each step of time, to be moved and zoomed by touch.
 * Load it with `@defer`: nothing else of the app needs the chart library.
 */
@Component({
  selector: 'app-energy-chart',
  template: '',
  styleUrl: './energy-chart.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { 'aria-hidden': 'true' },
})
export class EnergyChartComponent {
  readonly bars = input.required<readonly EnergyBar[]>();
  readonly start = input(0);

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private chart?: ReturnType<typeof init>;

  constructor() {
    // There may be no chart yet when the observer reports, hence the optional call.
    const resize = new ResizeObserver(() => this.chart?.resize());
    resize.observe(this.host);
    inject(DestroyRef).onDestroy(() => {
      resize.disconnect();
      this.chart?.dispose();
    });
    afterRenderEffect(() => {
      const option = energyChart(this.bars(), this.start(), getComputedStyle(this.host));
      this.chart ??= init(this.host);
      // `true` replaces the former option instead of merging the two, so no series or zoom window
      // of an earlier period is left over.
      this.chart.setOption(option, true);
    });
  }
}
