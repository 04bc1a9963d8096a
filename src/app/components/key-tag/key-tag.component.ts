import { ChangeDetectionStrategy, Component } from '@angular/core';

/** A white card that hangs on a key ring. `--ring` is the ring's width; leave room for it above. */
@Component({
  selector: 'app-key-tag',
  template: `
    <svg class="behind" viewBox="0 0 72 96" aria-hidden="true">
      <circle class="wire" cx="36" cy="42" r="31" />
      <circle class="nail" cx="36" cy="19" r="6" />
    </svg>
    <div class="card"><ng-content /></div>
    <svg viewBox="0 0 72 96" aria-hidden="true">
      <circle class="hole" cx="36" cy="75" r="13" />
      <path class="wire" d="M36 11A31 31 0 1 0 48 70.6" />
    </svg>
  `,
  styleUrl: './key-tag.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KeyTagComponent {}
