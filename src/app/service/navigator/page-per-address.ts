import { Injectable } from '@angular/core';
import { type ActivatedRouteSnapshot, BaseRouteReuseStrategy } from '@angular/router';
import { isEqual } from '../../utils/is-equal';

/** Other parameters make another page. The areas above it, and a page with a pane, stay. */
@Injectable()
export class PagePerAddress extends BaseRouteReuseStrategy {
  override shouldReuseRoute(next: ActivatedRouteSnapshot, now: ActivatedRouteSnapshot): boolean {
    if (next.routeConfig !== now.routeConfig) return false;
    return !!next.firstChild || isEqual(next.params, now.params);
  }
}
