import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
} from '@angular/core';

const MODULE = 84;

/** A breaker as it sits on its rail: the lever is up and its window lit while power flows. */
@Component({
  selector: 'app-breaker-picture',
  templateUrl: './breaker-picture.component.html',
  styleUrl: './breaker-picture.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { 'aria-hidden': 'true', '[class.closed]': 'closed()' },
})
export class BreakerPictureComponent {
  readonly poles = input<1 | 2>(1);
  /** Its second half measures the residual current, and has the test key in place of a lever. */
  readonly residual = input(false, { transform: booleanAttribute });
  readonly closed = input(false, { transform: booleanAttribute });

  protected readonly modules = computed(() => (this.poles() === 1 ? [0] : [0, MODULE]));
  protected readonly width = computed(() => this.poles() * MODULE);
  protected readonly switched = computed(() => (this.residual() ? MODULE : this.width()));
}
