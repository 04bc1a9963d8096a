import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';

export interface SetUpStep {
  status: 'loading' | 'wait' | 'success' | 'fail';
  /** Shown as it is. */
  text: string;
}

/** What is done, what runs and what waits, as a list in a dark dialog. */
@Component({
  selector: 'app-set-up-steps',
  templateUrl: './set-up-steps.component.html',
  styleUrl: './set-up-steps.component.scss',
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SetUpStepsComponent {
  readonly steps = input.required<readonly SetUpStep[]>();
}
