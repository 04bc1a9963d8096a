import { type Type, reflectComponentType } from '@angular/core';
import type { Routes } from '@angular/router';

/** Loads the file of a page, which exports one component. */
type PageFile = () => Promise<object>;

/** Pages by their paths: `{ light: () => import('./light/light.component') }`. */
export type PageTable = Readonly<Record<string, PageFile>>;

/** Stands in for a page that isn't built yet. */
export const toCome: PageFile = () => import('./plain/plain.page');

/** @param title of the area, for the pages that are still to come */
export function routesOf(pages: PageTable, title = 'device.title'): Routes {
  return Object.entries(pages).map(([path, load]) => ({
    path,
    pathMatch: 'full',
    loadComponent: () => load().then(componentIn),
    ...(load === toCome && { data: { title } }),
  }));
}

function componentIn(file: object): Type<unknown> {
  const components = (Object.values(file) as Type<unknown>[]).filter(
    (item) => typeof item === 'function' && reflectComponentType(item),
  );
  if (components.length !== 1) throw new Error('The file of a page exports one component');
  return components[0];
}
