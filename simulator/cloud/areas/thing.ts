/*
 * Answers with the shadow of the home that `call.household` finds, by `homeId` or else by
 * `serialNo`.
 */
import type { Routes } from '../call.ts';

export const thingRoutes: Routes = {
  'GET thing-management/assembly-thing-service': (call) => call.household.home.shadow(),
};
