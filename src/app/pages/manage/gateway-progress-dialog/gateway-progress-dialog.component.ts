import { ChangeDetectionStrategy, Component, input, model, output } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { type SetUpStep, SetUpStepsComponent } from './set-up-steps.component';

/** Of the hundred parts of the ring, so many lie between two steps. */
const GAP = 4;

/** The steps of a gateway's set-up, as a ring and as a list. */
@Component({
  selector: 'gateway-progress-dialog',
  templateUrl: './gateway-progress-dialog.component.html',
  styleUrl: './gateway-progress-dialog.component.scss',
  imports: [ShareModule, SetUpStepsComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GatewayProgressDialogComponent {
  readonly steps = input<readonly SetUpStep[]>([]);
  readonly visible = model(false);
  readonly canCancel = input(false);
  readonly cancelled = output();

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
