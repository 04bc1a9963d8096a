import type { Routes } from '@angular/router';
import { PanesPage } from './panes.page';
import { PhonePage } from './phone.page';
import { PlaygroundPage } from './playground.page';
import { RoadPage } from './road.page';

const page = (path: string, name = path) => ({ path, component: PlaygroundPage, data: { name } });

/**
 * Pages to try navigation with, in one outlet and in two panes, the road to a home, and the phone.
 * Production builds leave them out.
 */
const routes: Routes = [
  page('one'),
  page('two'),
  page('three'),
  { path: 'road', component: RoadPage },
  { path: 'phone', component: PhonePage },
  {
    path: 'panes',
    component: PanesPage,
    children: [page('', 'empty'), page('left'), page('right')],
  },
];

export default routes;
