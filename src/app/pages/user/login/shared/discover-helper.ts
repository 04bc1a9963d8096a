import type { Injector } from '@angular/core';
import type { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import type { Visit } from '../../../../utils/visit';

/** The way to the home comes with all that is known of homes, for which nobody waits who signs in. */
export async function discoverHelper(
  injector: Injector,
  visit: Visit,
  use: (discover: DiscoverHelperService) => void,
): Promise<void> {
  const service = await import('../../../../service/helper/discover-helper.service');
  if (!visit.closed) use(injector.get(service.DiscoverHelperService));
}
