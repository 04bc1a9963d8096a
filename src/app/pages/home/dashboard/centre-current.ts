/** The current one of a row of tabs stands in the middle, so that its neighbours can be seen. */
export function centreCurrent(tabs: HTMLElement | undefined, behavior: ScrollBehavior): void {
  const tab = tabs?.querySelector<HTMLElement>('[aria-current]');
  if (!tabs?.clientWidth || !tab) return;
  const left = tab.offsetLeft - (tabs.clientWidth - tab.offsetWidth) / 2;
  tabs.scrollTo({ left, behavior });
}
