import { Injectable, computed, inject, signal } from '@angular/core';
import { phoneKind } from '../platform/phone';
import { overlayStatusBar, setStatusBarText } from '../platform/status-bar';
import { GlobalService } from '../service/helper/global.service';

const SAFE_AREA = 'var(--safe-area-inset-top, env(safe-area-inset-top))';

/** The pages reach under the phone's status bar, and keep its height free. */
@Injectable({ providedIn: 'root' })
export class StatusBar {
  private readonly global = inject(GlobalService);
  readonly height = signal(24);
  /** On an iPhone the safe area follows each turn by itself. Below a notch, 5 px of it stay empty. */
  readonly room = computed(() =>
    phoneKind() === 'ios'
      ? `min(${SAFE_AREA}, max(20px, ${SAFE_AREA} - 5px))`
      : `${this.height()}px`,
  );

  init(): void {
    this.measure();
    // On its side, a phone has another one.
    matchMedia('(orientation: landscape)').addEventListener('change', () => this.measure());
    overlayStatusBar();
    setStatusBarText('dark');
  }

  private measure(): void {
    this.global.getStatusBarHeight((reported) => {
      const height = Math.trunc(reported || 24);
      this.height.set(phoneKind() === 'ios' && height === 44 ? 39 : height);
    });
  }
}
