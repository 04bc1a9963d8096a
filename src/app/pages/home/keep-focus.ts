import { type Injector, afterNextRender } from '@angular/core';

/**
 * To be called before a list is put in order by one of its arrows: an element that is moved loses the
 * focus. At the end of the list, its other arrow gets it.
 */
export function keepFocus(injector: Injector): void {
  const arrow = document.activeElement as HTMLElement;
  const entry = arrow.parentElement;
  afterNextRender(
    () => (arrow.isConnected ? arrow : entry?.querySelector<HTMLElement>('.move'))?.focus(),
    { injector },
  );
}
