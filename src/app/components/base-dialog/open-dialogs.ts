import { Injectable } from '@angular/core';

const DOUBLE_TAP_MS = 350;
const FINGER_PX = 24;
/** A dialog is in its place by then, and who taps has seen it. */
const OPENING_MS = 500;

/**
 * The dialogs on screen, the last one on top. They lie at the app's root, because a page's own
 * overlay covers no more than the page, and in the two-pane layout that is half the screen.
 */
@Injectable({ providedIn: 'root' })
export class OpenDialogs {
  private readonly dialogs: { element: HTMLElement; modal: boolean }[] = [];
  private tappedAt = -DOUBLE_TAP_MS;
  /** Of any tap on the screen. */
  private touchedAt = -DOUBLE_TAP_MS;
  private touched = { x: 0, y: 0 };
  private openedAt = -DOUBLE_TAP_MS;

  constructor() {
    const remember = ({ clientX: x, clientY: y }: MouseEvent) => {
      this.touchedAt = performance.now();
      this.touched = { x, y };
    };
    document.addEventListener('click', remember, { capture: true });
    document.addEventListener('ionAlertWillPresent', () => this.catchImpatientTap());
  }

  /** Lays the dialog over everything that is open; a modal one makes the rest unreachable. */
  add(element: HTMLElement, modal: boolean): void {
    this.openedAt = performance.now();
    this.root.append(element);
    this.catchImpatientTap();
    element.addEventListener('click', this.onTap, { capture: true });
    this.dialogs.push({ element, modal });
    this.settle();
  }

  remove(element: HTMLElement): void {
    const index = this.dialogs.findIndex((dialog) => dialog.element === element);
    if (index < 0) return;
    this.dialogs.splice(index, 1);
    element.inert = false;
    element.removeEventListener('click', this.onTap, { capture: true });
    this.shield(this.tappedAt + DOUBLE_TAP_MS - performance.now());
    this.settle();
  }

  /**
   * What was tapped goes away, and the second tap of a double one was meant for it. One on another place
   * is no second tap.
   */
  catchSecondTap(): void {
    this.shieldFinger(this.touchedAt + DOUBLE_TAP_MS - performance.now());
  }

  isTop(element: HTMLElement): boolean {
    return this.dialogs.at(-1)?.element === element;
  }

  /** The second tap of the one that has opened the top dialog, perhaps only after an answer. */
  isSecondTap(): boolean {
    return performance.now() - this.openedAt < DOUBLE_TAP_MS;
  }

  private get root(): HTMLElement {
    return document.querySelector('ion-app') ?? document.body;
  }

  private readonly onTap = () => (this.tappedAt = performance.now());

  /** What opens may have waited for an answer, and the finger comes down again where it was. */
  private catchImpatientTap(): void {
    this.shieldFinger(OPENING_MS);
    // A slow phone may need as long until it shows anything.
    requestAnimationFrame(() => this.shieldFinger(OPENING_MS));
  }

  /** Only where the last tap was. */
  private shieldFinger(ms: number): void {
    const { x, y } = this.touched;
    this.shield(ms, {
      inset: 'auto',
      top: `${y - FINGER_PX}px`,
      left: `${x - FINGER_PX}px`,
      width: `${2 * FINGER_PX}px`,
      height: `${2 * FINGER_PX}px`,
    });
  }

  /** The second tap of a double one was meant for the dialog, not for what has been under it. */
  private shield(ms: number, place: Partial<CSSStyleDeclaration> = { inset: '0' }): void {
    if (ms <= 0) return;
    const shield = document.createElement('div');
    Object.assign(shield.style, {
      position: 'fixed',
      zIndex: 'calc(var(--layer-notice) + 1)',
      ...place,
    });
    this.root.append(shield);
    setTimeout(() => shield.remove(), ms);
  }

  private settle(): void {
    const lowest = this.dialogs.findLastIndex((dialog) => dialog.modal);
    this.dialogs.forEach((dialog, index) => (dialog.element.inert = index < lowest));
    const pages = this.root.querySelector<HTMLElement>('ion-router-outlet');
    if (pages) pages.inert = lowest >= 0;
  }
}
