import { thingShadow } from '../../model/home';
import type { Cloud } from './cloud';

export const thing = (cloud: Cloud) => ({
  /** The state of everything in the home. */
  getAllShadow: (homeId: string) =>
    cloud.get('thing-management/assembly-thing-service', { homeId }, thingShadow),
});
