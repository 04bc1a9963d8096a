import type { ActivatedRoute } from '@angular/router';

type Route = Pick<ActivatedRoute, 'snapshot'> | null | undefined;

/**
 * A parameter of the page's address, which is always a text. Openers that have no value for it
 * leave it out, or write the text "undefined": both give the default.
 */
export function getSafeParam(route: Route, key: string): string | null;
export function getSafeParam<T>(route: Route, key: string, byDefault: T): string | T;
export function getSafeParam<T>(
  route: Route,
  key: string,
  byDefault: T,
  toNumber: true,
): number | T;
export function getSafeParam(
  route: Route,
  key: string,
  byDefault: unknown = null,
  toNumber = false,
): unknown {
  const { params = {}, queryParams = {} } = route?.snapshot ?? {};
  const value: unknown = key in params ? params[key] : queryParams[key];
  if (value === undefined || value === null || value === 'undefined' || value === '') {
    return byDefault;
  }
  return toNumber ? Number(value) : value;
}
