import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';
import { SHIELD } from './shield';

let lastShield = 0;

/** The house in its shield, as big as its host: lit while it is guarded, grey while it rests. */
@Component({
  selector: 'app-guard-shield',
  templateUrl: './guard-shield.component.html',
  styleUrl: './guard-shield.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class]': 'look()', 'aria-hidden': 'true' },
})
export class GuardShieldComponent {
  readonly look = input.required<'guarded' | 'rests' | 'alarm'>();
  /** The door stands open. */
  readonly open = input(false, { transform: booleanAttribute });

  protected readonly outline = SHIELD;
  protected readonly clip = `shield-${++lastShield}`;
}
