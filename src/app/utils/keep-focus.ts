import { type Injector, afterNextRender } from '@angular/core';

/**
 * To be called before a list is put in order by one of its arrows, the `.move`s of each entry: an entry that
 * is moved loses the focus. Its same arrow gets it again, or its other one at the end of the list.
 */
export function keepFocus(injector: Injector): void {
  const arrow = document.activeElement as HTMLElement;
  const entry = arrow.parentElement;
  const words = [arrow, ...arrowsIn(entry)].map(({ textContent }) => textContent);
  afterNextRender(
    () => {
      const arrows = entry?.isConnected
        ? [arrow, ...arrowsIn(entry)]
        : // In another group it was made anew.
          words.flatMap((each) => arrowsIn(document).filter((it) => it.textContent === each));
      // One that is hidden now would still count as focused.
      arrow.blur();
      arrows.some(takesFocus);
    },
    { injector },
  );
}

const arrowsIn = (place: ParentNode | null) => [
  ...(place?.querySelectorAll<HTMLElement>('.move') ?? []),
];

/** Only who presses keys needs the page to follow: under a finger it stays. */
function takesFocus(arrow: HTMLElement): boolean {
  arrow.focus({ preventScroll: true });
  if (arrow.matches(':focus-visible')) arrow.scrollIntoView({ block: 'nearest' });
  return arrow === document.activeElement;
}
