/*
 * Hands `routesOf` a table of import functions: a page's code is loaded when its function is
 * called.
 */
import { type PageTable, routesOf } from '../pages';

/** The legal texts: "/agreement/NAME". */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./user-terms/user-terms.component'),

  user_terms: () => import('./user-terms/user-terms.component'),

  privacy_policy: () => import('./privacy-policy/privacy-policy.component'),
};

export default routesOf(pages);
