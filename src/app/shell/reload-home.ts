import type { Injector } from '@angular/core';
import { GlobalUpdateService } from '../service/global-update.service';
import { DiscoverHelperService } from '../service/helper/discover-helper.service';
import { HomeService } from '../service/home.service';
import { IntelligentService } from '../service/intelligent.service';
import { LogService } from '../service/log.service';

/** Asks the cloud for the whole state of the home, its rooms and its scenes, when the internet is there. */
export function reloadHome(injector: Injector): void {
  injector.get(DiscoverHelperService).checkCurrentNetAvailable(
    () => {
      injector.get(GlobalUpdateService).getThingShadowByHttp();
      const home = injector.get(HomeService);
      const homeId = home.getHomeId();
      if (homeId) home.updateRoomsFromCloud(homeId);
      injector.get(IntelligentService).getSceneListFromCloud(homeId);
    },
    () => injector.get(LogService).log('reloadHome offline'),
  );
}
