import { type Injector, afterNextRender } from '@angular/core';

/**
 * To be called before a list is put in order by one of its arrows, the `.move`s of each entry: an entry that
 * is moved loses the focus, and one that comes into another group is made anew. The same arrow gets it again,
 * or the entry's other one at the end of the list.
 */
export function keepFocus(injector: Injector): void {
  const arrow = document.activeElement as HTMLElement;
  const words = arrow.textContent;
  afterNextRender(
    () => {
      const all = [...document.querySelectorAll<HTMLElement>('.move')];
      const others = arrow.parentElement?.querySelectorAll<HTMLElement>('.move') ?? [];
      [arrow, ...all.filter(({ textContent }) => textContent === words), ...others].some((each) => {
        each.focus();
        return each === document.activeElement;
      });
    },
    { injector },
  );
}
