import { Component, input, signal } from '@angular/core';
import { ShareModule } from '../../share/share.module';

export interface SetUpStep {
  status: 'loading' | 'wait' | 'success' | 'fail';
  /** Shown as it is. */
  text: string;
}

/** Of the hundred parts of the ring, so many lie between two steps. */
const GAP = 4;

/** The steps of a gateway's set-up, as a ring and as a list. Not `OnPush`: the page changes them in place. */
@Component({
  selector: 'gateway-progress-dialog',
  templateUrl: './gateway-progress-dialog.component.html',
  styleUrl: './gateway-progress-dialog.component.scss',
  imports: [ShareModule],
})
export class GatewayProgressDialogComponent {
  readonly steps = input<readonly SetUpStep[]>([]);

  protected readonly visible = signal(false);

  show(): void {
    this.visible.set(true);
  }

  hide(): void {
    this.visible.set(false);
  }

  protected arcOf(index: number): string {
    const share = 100 / this.steps().length;
    return `stroke-dasharray: ${share - GAP} 100; stroke-dashoffset: ${-index * share - GAP / 2}`;
  }
}
