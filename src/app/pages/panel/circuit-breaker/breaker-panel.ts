import { Directive, inject } from '@angular/core';
import { CustomToastService } from '../../../service/custom-toast.service';
import type { Reading } from '../../../service/model/device';
import { number } from '../../../utils/shape';
import { DevicePanel } from '../panel-frame/device-panel';

/** What the panels of both kinds of breakers do alike. */
@Directive()
export abstract class BreakerPanel extends DevicePanel {
  protected readonly toast = inject(CustomToastService);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.visit.add(this.returns.subscribe(() => this.toast.hideToast()));
  }

  /** What is measured now. */
  protected reading(value: Reading | undefined): string {
    return this.isOffline() ? '--' : readingText(value);
  }

  /** A breaker is wired, and joins by an electrician's hand. */
  protected override canRejoin(): boolean {
    return false;
  }
}

/** With one decimal; "0" for what was never reported. */
export const readingText = (reading: Reading | undefined): string =>
  reading === undefined ? '0' : number(reading).toFixed(1);
