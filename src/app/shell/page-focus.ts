import { Injectable, afterEveryRender } from '@angular/core';
import { painted } from '../utils/idle';

const PAGE = 'ion-router-outlet > .ion-page';

/**
 * Who can't see that another page has come hears it: its title takes the focus, and names the document.
 * On the way back, the card or row from which the user went on gets the focus again.
 */
@Injectable({ providedIn: 'root' })
export class PageFocus {
  private readonly known = new WeakSet<Element>();
  /** What was pressed last in each page: on some phones, a finger leaves no focus. */
  private readonly presses = new WeakMap<Element, { control: HTMLElement; turn: number }>();
  private turn = 0;
  /** A ring shows the way to those who press keys, and only irritates the others. */
  private hasKeys = false;
  private front?: Element;
  private title?: HTMLElement;
  private pressed?: HTMLElement;
  /** The page in front has still to get the focus. */
  private isDue = false;

  constructor() {
    afterEveryRender(() => this.follow());
  }

  listen(): void {
    const options = { capture: true, passive: true };
    const hear = <E extends Event>(name: string, act: (event: E) => void) =>
      document.addEventListener(name, act as EventListener, options);
    hear('pointerdown', () => (this.hasKeys = false));
    hear<KeyboardEvent>('keydown', ({ key }) => (this.hasKeys ||= key === 'Tab'));
    hear('click', ({ target }) => this.note(target as Element));
    hear('ionViewDidEnter', ({ target }) => this.enter(target as Element));
    // A dialog of the toolkit's or the browser's own closes without anything being drawn anew.
    for (const end of ['didDismiss', 'close']) hear(end, () => this.follow());
  }

  private note(target: Element): void {
    const control = target.closest<HTMLElement>('button, a');
    const page = control?.closest(PAGE);
    if (control && page) this.presses.set(page, { control, turn: ++this.turn });
  }

  private enter(page: Element): void {
    // The toolkit tells the same of what lies over a page, such as a clip.
    if (!page.matches(PAGE)) return;
    const isBack = this.known.has(page);
    this.known.add(page);
    // The home page and the one in its pane enter in any order.
    if (page !== this.front && this.front?.isConnected && page.contains(this.front)) return;
    this.front = page;
    this.title = undefined;
    this.pressed = isBack ? this.lastPressed(page) : undefined;
    this.isDue = true;
    this.follow();
  }

  private lastPressed(page: Element): HTMLElement | undefined {
    const presses = pagesAround(page).flatMap((each) => this.presses.get(each) ?? []);
    return presses.sort((one, other) => other.turn - one.turn).at(0)?.control;
  }

  /** A title may come late, and change. */
  private follow(): void {
    if (!this.front) return;
    if (!this.title?.isConnected) this.title = titleOf(this.front);
    const name = this.title?.textContent.trim().replace(/\s+/g, ' ');
    if (name && name !== document.title) document.title = name;
    if (!this.isDue) return;
    void painted().then(() => this.settle());
  }

  private settle(): void {
    if (this.isDue && this.front) this.isDue = !this.hasSettled(this.front);
  }

  private hasSettled(page: Element): boolean {
    const active = document.activeElement ?? document.body;
    // A field of the page's own was quicker.
    if (page.contains(active)) return true;
    const isInDialog = active !== document.body && !active.closest(PAGE);
    if (isInDialog || page.closest('[inert]')) return false;
    return this.focus(this.pressed) || this.focus(this.title);
  }

  private focus(element?: HTMLElement): boolean {
    if (!element) return false;
    if (element.tabIndex < 0) element.tabIndex = -1;
    if (!this.hasKeys) {
      element.setAttribute('data-no-ring', '');
      const end = () => element.removeAttribute('data-no-ring');
      element.addEventListener('blur', end, { once: true });
    }
    element.focus({ preventScroll: true });
    return element === document.activeElement;
  }
}

/** The page, and those in whose panes it stands. */
function pagesAround(page: Element): Element[] {
  const outer = page.parentElement?.closest(PAGE);
  return outer ? [page, ...pagesAround(outer)] : [page];
}

const titleOf = (page: Element): HTMLElement | undefined =>
  pagesAround(page).flatMap((each) => each.querySelector('h1') ?? [])[0];
