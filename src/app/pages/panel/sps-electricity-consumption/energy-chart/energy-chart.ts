/*
 * Builds the whole option of the bar chart from the bars, the start of the visible window in
 * percent and the computed style of an element. The start is turned into an index: 30 bars and a
 * start of 80 open the window at index 24, so the last six are seen first. Colours and font are
 * read at the moment of the call, so a later change of style shows only after another call.
 */
import type { BarSeriesOption } from 'echarts/charts';
import type { DataZoomComponentOption, GridComponentOption } from 'echarts/components';
import type { ComposeOption } from 'echarts/core';
import { motion } from '../../../../utils/motion';
import type { EnergyBar } from '../energy-period';

type ChartOption = ComposeOption<BarSeriesOption | GridComponentOption | DataZoomComponentOption>;

/** The picture as the chart library wants it told. */
export function energyChart(
  bars: readonly EnergyBar[],
  start: number,
  style: CSSStyleDeclaration,
): ChartOption {
  // The value of a custom property may come back with the white space of its declaration, hence
  // the trimming.
  const colour = (name: string) => style.getPropertyValue(name).trim();
  return {
    animationDuration: motion('calm').duration,
    textStyle: { fontFamily: style.fontFamily },
    grid: { left: '5%', right: '5%', top: 36, bottom: 76 },
    xAxis: {
      type: 'category',
      data: bars.map(({ label }) => label),
      axisLine: { show: false },
      axisTick: { show: false },
      axisLabel: { interval: 0, rotate: 75, margin: 20, color: colour('--ink-soft') },
    },
    yAxis: { type: 'value', show: false },
    dataZoom: [
      {
        type: 'inside',
        // In percent, the library would also show the bar that is cut there.
        startValue: Math.round((bars.length * start) / 100),
        end: 100,
        preventDefaultMouseMove: false,
      },
    ],
    series: [
      {
        type: 'bar',
        silent: true,
        data: bars.map(({ energy }) => Number(energy.toFixed(1))),
        barWidth: '45%',
        itemStyle: {
          color: colour('--brand'),
          borderColor: colour('--card'),
          borderWidth: 2,
          borderRadius: [8, 8, 0, 0],
        },
        label: {
          show: true,
          position: 'top',
          // The data are numbers again after rounding, so 2.0 would be written as 2; this puts the
          // digit back.
          formatter: ({ value }) => Number(value).toFixed(1),
          color: colour('--ink'),
          fontWeight: 600,
        },
        labelLayout: { hideOverlap: true },
      },
    ],
  };
}
