import { Injectable, inject, signal } from '@angular/core';
import { onKeyboardHidden, onKeyboardShown } from '../platform/keyboard';
import { phoneKind } from '../platform/phone';
import { scrolling } from '../utils/motion';
import { LogService } from './log.service';

/** The page has its new size by then, and the keyboard has come to rest. */
const SCROLL_AFTER_MS = 200;

/**
 * The phone's own keyboard: the app makes room for it, and keeps the field in view that is being typed
 * in. How much of the page belongs to a field, such as the button under it, its `scroll-margin` says.
 */
@Injectable({ providedIn: 'root' })
export class PhoneKeyboardService {
  private readonly log = inject(LogService);
  private readonly shown = signal(false);
  readonly visible = this.shown.asReadonly();

  listen(): void {
    onKeyboardShown((height) => this.onShown(height));
    onKeyboardHidden(() => this.onHidden());
  }

  private onShown(height: number): void {
    this.log.log('PhoneKeyboardService shown', height);
    this.shown.set(true);
    // An iPhone makes the page smaller by itself.
    if (phoneKind() === 'android') leaveFree(height);
    setTimeout(() => {
      document.activeElement?.scrollIntoView({ block: 'nearest', behavior: scrolling() });
    }, SCROLL_AFTER_MS);
  }

  private onHidden(): void {
    this.shown.set(false);
    leaveFree(0);
  }
}

const leaveFree = (height: number) =>
  document.documentElement.style.setProperty('--phone-keyboard', `${height}px`);
