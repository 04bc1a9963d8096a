import { phonePlugin } from './phone';

export interface WidgetRefreshPlugin {
  /** Has every home-screen widget of the app drawn anew. */
  refresh(): Promise<void>;
}

export const widgetRefresh = phonePlugin<WidgetRefreshPlugin>(
  'WidgetRefresh',
  SIMULATED_PHONE &&
    (() => import('./simulated/widget-refresh').then((m) => new m.SimulatedWidgetRefresh())),
);
