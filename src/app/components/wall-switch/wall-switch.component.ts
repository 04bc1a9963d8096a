import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IconComponent } from '../icon/icon.component';

/** A drawing of a switch as it hangs on the wall, as big as its `--size`. */
@Component({
  selector: 'app-wall-switch',
  template: `
    @for (key of numbers(); track key) {
      <i [class.marked]="key === marked()">
        @if (icons()[key - 1]; as icon) {
          <app-icon [picture]="icon" [size]="key === marked() ? 40 : 32" />
        }
      </i>
    }
  `,
  styleUrl: './wall-switch.component.scss',
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { 'aria-hidden': 'true' },
})
export class WallSwitchComponent {
  readonly keys = input.required<number>();
  /** The key that is meant, from 1. */
  readonly marked = input(0);
  /** What stands on each key. */
  readonly icons = input<readonly (string | undefined)[]>([]);

  protected readonly numbers = computed(() =>
    Array.from({ length: this.keys() }, (_, at) => at + 1),
  );
}
