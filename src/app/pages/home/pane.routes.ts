import { inject } from '@angular/core';
import type { CanActivateFn, Routes } from '@angular/router';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { deviceSettings } from '../manage/device-settings.routes';
import { routesOf } from '../pages';
import { panelPages, panels } from '../panel/panel.routes';

/** A page that has no place beside the home page covers the screen. */
const coverScreen: CanActivateFn = ({ url, params }) => {
  const navigator = inject(NavigatorService);
  const [first, ...rest] = url.map(({ path }) => path);
  const path =
    first === 'subHome' ? `/manage/${rest.join('/')}` : `/device/${[first, ...rest].join('/')}`;
  // The toolkit forgets the direction of a change that starts while another one is being judged.
  setTimeout(() => navigator.navigateForward(path, params));
  return false;
};

/** All that opens beside the home page, under "/myHome/". */
export const panePages: Routes = [
  ...routesOf(panels),
  ...routesOf({ ...panels, ...panelPages, ...deviceSettings }).map((page) => ({
    ...page,
    path: `subHome/${page.path}`,
  })),
  { path: '**', canActivate: [coverScreen], children: [] },
];
