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
  /** What it gives: light or power, or cool air. */
  readonly kind = input<'glow' | 'cool'>('glow');
  /** How much of it, in per cent. */
  readonly level = input<number>();

  readonly press = output();
}
