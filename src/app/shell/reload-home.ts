import type { Injector } from '@angular/core';
import { GlobalUpdateService } from '../service/global-update.service';
import { DiscoverHelperService } from '../service/helper/discover-helper.service';
import { LogService } from '../service/log.service';

/** Asks the cloud for the whole state of the home, when the internet is there. */
export function reloadHome(injector: Injector): void {
  injector.get(DiscoverHelperService).checkCurrentNetAvailable(
    () => injector.get(GlobalUpdateService).getThingShadowByHttp(),
    () => injector.get(LogService).log('reloadHome offline'),
  );
}
