/*
 * Passes each wish to redraw the widgets on to the simulated phone; nothing is drawn.
 */
import type { WidgetRefreshPlugin } from '../widget-refresh';
import { simulatedPhone } from './phone';

export class SimulatedWidgetRefresh implements WidgetRefreshPlugin {
  async refresh(): Promise<void> {
    simulatedPhone().do('refreshWidgets');
  }
}
