import { type ElementRef, type Signal, afterRenderEffect, computed } from '@angular/core';
import { isEqual } from '../../../utils/is-equal';
import { scrolling } from '../../../utils/motion';

/**
 * Keeps the current one of a row of tabs in the middle, so that its neighbours can be seen. Its text
 * is larger than theirs, so another one shows as a change of sizes, like another text size does.
 */
export function keepCurrentCentred(
  row: Signal<ElementRef<HTMLElement> | undefined>,
  names: () => readonly string[],
): void {
  const labels = computed(names, { equal: isEqual });
  afterRenderEffect((onCleanup) => {
    labels();
    const tabs = row()?.nativeElement;
    if (!tabs) return;
    const resizes = new ResizeObserver((changes) => {
      const isRow = changes.some(({ target }) => target === tabs);
      centreCurrent(tabs, isRow ? 'instant' : scrolling());
    });
    for (const part of [tabs, ...tabs.children]) resizes.observe(part);
    onCleanup(() => resizes.disconnect());
  });
}

function centreCurrent(tabs: HTMLElement, behavior: ScrollBehavior): void {
  const tab = tabs.querySelector<HTMLElement>('[aria-current]');
  // A hidden page has no width.
  if (!tabs.clientWidth || !tab) return;
  const left = tab.offsetLeft - (tabs.clientWidth - tab.offsetWidth) / 2;
  tabs.scrollTo({ left, behavior });
}
