/*
 * Types the phone's analytics plug-in and exports the one object through which it is called.
 */
import { phonePlugin } from './phone';

/** The usage-analytics service. It has to be initialised before it takes anything. */
export interface AnalyticsPlugin {
  preInit(options: { appKey: string; channel: string }): Promise<void>;
  init(options: { appKey: string; channel: string }): Promise<void>;
  pageBegin(options: { page: string }): Promise<void>;
  pageEnd(options: { page: string }): Promise<void>;
  /**
   * Numbers and flags have to be turned into strings first.
   */
  event(options: { id: string; fields: Record<string, string> }): Promise<void>;
  signIn(options: { userId: string }): Promise<void>;
  signOut(): Promise<void>;
}

/**
 * Where `SIMULATED_PHONE` is false, so is the second argument, and the simulation is never
 * imported.
 */
export const analytics = phonePlugin<AnalyticsPlugin>(
  'Analytics',
  SIMULATED_PHONE &&
    (() => import('./simulated/analytics').then((m) => new m.SimulatedAnalytics())),
);
