import { Injectable, inject, signal } from '@angular/core';
import { phoneKind } from '../platform/phone';
import { overlayStatusBar, setStatusBarText } from '../platform/status-bar';
import { GlobalService } from '../service/helper/global.service';

/** The pages reach under the phone's status bar, and keep its height free. */
@Injectable({ providedIn: 'root' })
export class StatusBar {
  private readonly global = inject(GlobalService);
  readonly height = signal(24);

  init(): void {
    this.global.getStatusBarHeight((reported) => {
      const height = Math.trunc(reported || 24);
      // iPhones with a notch count some pixels that stay empty.
      this.height.set(phoneKind() === 'ios' && height === 44 ? 39 : height);
    });
    overlayStatusBar();
    setStatusBarText('dark');
  }
}
