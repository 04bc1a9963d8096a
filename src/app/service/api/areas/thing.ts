import { thingShadow } from '../../model/home';
import type { Cloud } from './cloud';

export const thing = (cloud: Cloud) => ({
  /** The state of everything in the home. */
  getAllShadow: (homeId: string) =>
    cloud.get('thing-management/assembly-thing-service', { homeId }, thingShadow),

  /** The same for a question that is put again and again: the phone doesn't keep the answer. */
  getShadowNow: (homeId: string) =>
    cloud.getFresh('thing-management/assembly-thing-service', { homeId }, thingShadow),
});
