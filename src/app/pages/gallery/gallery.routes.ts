import { type PageTable, routesOf } from '../pages';

/** The widgets, to be looked at: "/gallery/NAME". Production builds leave them out. */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./gallery.page'),

  inputs: () => import('./inputs.page'),
};

export default routesOf(pages);
