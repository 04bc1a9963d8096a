import { Injectable } from '@angular/core';

/**
 * The dialogs on screen, the last one on top. They lie at the app's root, because a page's own
 * overlay covers no more than the page, and in the two-pane layout that is half the screen.
 */
@Injectable({ providedIn: 'root' })
export class OpenDialogs {
  private readonly dialogs: { element: HTMLElement; modal: boolean }[] = [];

  /** Lays the dialog over everything that is open; a modal one makes the rest unreachable. */
  add(element: HTMLElement, modal: boolean): void {
    this.root.append(element);
    this.dialogs.push({ element, modal });
    this.settle();
  }

  remove(element: HTMLElement): void {
    const index = this.dialogs.findIndex((dialog) => dialog.element === element);
    if (index < 0) return;
    this.dialogs.splice(index, 1);
    element.inert = false;
    this.settle();
  }

  isTop(element: HTMLElement): boolean {
    return this.dialogs.at(-1)?.element === element;
  }

  private get root(): HTMLElement {
    return document.querySelector('ion-app') ?? document.body;
  }

  private settle(): void {
    const lowest = this.dialogs.findLastIndex((dialog) => dialog.modal);
    this.dialogs.forEach((dialog, index) => (dialog.element.inert = index < lowest));
    const pages = this.root.querySelector<HTMLElement>('ion-router-outlet');
    if (pages) pages.inert = lowest >= 0;
  }
}
