import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { PanesPage } from './panes.page';
import { PlaygroundPage } from './playground.page';

const page = (path: string, name = path) => ({ path, component: PlaygroundPage, data: { name } });

/** Pages to try navigation with, in one outlet and in two panes. Production builds leave them out. */
const routes: Routes = [
  page('one'),
  page('two'),
  page('three'),
  {
    path: 'panes',
    component: PanesPage,
    children: [page('', 'empty'), page('left'), page('right')],
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class PlaygroundPageModule {}
