import { type Type, reflectComponentType } from '@angular/core';
import type { Routes } from '@angular/router';

/** Loads the file of a page, which exports one component. */
type PageFile = () => Promise<object>;

/** Pages by their paths: `{ light: () => import('./light/light.component') }`. */
export type PageTable = Readonly<Record<string, PageFile>>;

export function routesOf(pages: PageTable): Routes {
  return Object.entries(pages).map(([path, load]) => ({
    path,
    pathMatch: 'full',
    loadComponent: () => load().then(componentIn),
  }));
}

function componentIn(file: object): Type<unknown> {
  const components = (Object.values(file) as Type<unknown>[]).filter(
    (item) => typeof item === 'function' && reflectComponentType(item),
  );
  if (components.length !== 1) throw new Error('The file of a page exports one component');
  return components[0];
}
