import { ChangeDetectionStrategy, Component, booleanAttribute, input, output } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { IconComponent } from '../icon/icon.component';

/**
 * The one big thing in the middle of a panel, which the thumb finds blind:
 * `<app-power-button [on]="isOn()" [label]="name" (press)="onToggleStatus()" />`
 */
@Component({
  selector: 'app-power-button',
  templateUrl: './power-button.component.html',
  styleUrl: './power-button.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PowerButtonComponent {
  readonly on = input(false, { transform: booleanAttribute });
  readonly offline = input(false, { transform: booleanAttribute });
  /** What it switches, for those who don't see it. */
  readonly label = input.required<string>();
  /** How bright its light is, in per cent. */
  readonly level = input<number | null>();
  /** The colour of its light, from 1, warm, to 100. */
  readonly tone = input<number | null>();

  readonly press = output();
}
