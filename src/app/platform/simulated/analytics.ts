/*
 * Stands in for the analytics plugin by building its operations from one factory, so `signIn('x')`
 * becomes `do('analytics.signIn', 'x')` on the simulated phone.
 */
import type { AnalyticsPlugin } from '../analytics';
import { simulatedPhone } from './phone';

/** Only notes what it is told, in `phone.done`. */
export class SimulatedAnalytics implements AnalyticsPlugin {
  preInit = this.note('preInit');
  init = this.note('init');
  pageBegin = this.note('pageBegin');
  pageEnd = this.note('pageEnd');
  event = this.note('event');
  signIn = this.note('signIn');
  signOut = this.note('signOut');

  /**
   * The phone is looked up at the call, not when the field is set.
   */
  private note(operation: string) {
    return async (how?: unknown) => simulatedPhone().do(`analytics.${operation}`, how);
  }
}
