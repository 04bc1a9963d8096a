import type { Injector } from '@angular/core';
import { Visit } from '../../../../utils/visit';

/**
 * A visit to a page for people who are not signed in: no way to a home stays open behind it. That comes
 * with all that is known of homes, so it is loaded on its own, and nobody waits for it.
 */
export function signedOutVisit(injector: Injector, checkNetwork = false): Visit {
  const visit = new Visit();
  void import('../../../../service/helper/discover-helper.service').then((service) => {
    // The next page may be on its way to a home already.
    if (visit.closed) return;
    const discover = injector.get(service.DiscoverHelperService);
    discover.stop();
    if (checkNetwork) void discover.startCheckNetwork();
  });
  return visit;
}
