import { ChangeDetectionStrategy, Component } from '@angular/core';
import { KeyRingComponent } from './key-ring.component';

/** A white card that hangs on a key ring. `--ring` is the ring's width; leave room for it above. */
@Component({
  selector: 'app-key-tag',
  template: '<div class="card"><ng-content /></div><app-key-ring />',
  imports: [KeyRingComponent],
  styleUrl: './key-tag.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KeyTagComponent {}
