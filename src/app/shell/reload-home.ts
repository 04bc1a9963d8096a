import type { Injector } from '@angular/core';
import { DiscoverHelperService } from '../service/helper/discover-helper.service';
import { HomeKnowledge } from '../service/home/home-knowledge';
import { LogService } from '../service/log.service';

/** Asks the cloud anew for all that the home holds, when the internet is there. */
export function reloadHome(injector: Injector): void {
  injector.get(DiscoverHelperService).checkCurrentNetAvailable(
    () => injector.get(HomeKnowledge).reload(),
    () => injector.get(LogService).log('reloadHome offline'),
  );
}
