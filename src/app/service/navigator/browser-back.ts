import { PathLocationStrategy, PlatformLocation } from '@angular/common';
import { Injectable, inject } from '@angular/core';

interface Mark {
  doorstep?: boolean;
  inside?: boolean;
}

/**
 * The browser's history holds one entry for the app and a doorstep before it. A step back reaches the
 * doorstep, is undone at once, and then counts as a press of the phone's back button, so that the page
 * itself decides where back leads. The router never hears of it.
 */
@Injectable()
export class BrowserBackStrategy extends PathLocationStrategy {
  private undoing = false;

  constructor() {
    const browser = inject(PlatformLocation);
    super(browser);
    if (!(browser.getState() as Mark | null)?.inside) {
      browser.replaceState({ doorstep: true } satisfies Mark, '', browser.href);
      browser.pushState({ inside: true } satisfies Mark, '', browser.href);
    }
    browser.onPopState(({ state }) => {
      if ((state as Mark | null)?.doorstep) {
        this.undoing = true;
        browser.forward();
      } else if (this.undoing) {
        this.undoing = false;
        document.dispatchEvent(new Event('backbutton'));
      }
    });
  }

  override onPopState(): void {
    // Going back is the pages' own matter.
  }

  override pushState(state: unknown, title: string, url: string, query: string): void {
    this.replaceState(state, title, url, query);
  }

  override replaceState(state: unknown, title: string, url: string, query: string): void {
    super.replaceState({ ...(state as object), inside: true } satisfies Mark, title, url, query);
  }
}
