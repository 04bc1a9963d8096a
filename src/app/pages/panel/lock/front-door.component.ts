/*
 * Draws a door whose colour class and icon both come from one lookup by status, so they can't
 * contradict each other. The parent gives the status and whether an opening is under way; the
 * latter only adds a ring around the icon and leaves the look as it is.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IconComponent, type IconName } from '../../../components/icon/icon.component';
import type { DoorStatus } from './lock-state';

/**
 * Typed by every status, so a new one doesn't compile until it has its look here. Both locked
 * states look the same.
 */
const LOOKS: Record<DoorStatus, { look: string; icon: IconName }> = {
  locked: { look: '', icon: 'lock_shut' },
  locked_remote: { look: '', icon: 'lock_shut' },
  unlocked: { look: 'open', icon: 'lock_open' },
  half_open: { look: 'open ajar', icon: 'lock_open' },
  offline: { look: 'away', icon: 'lock_away' },
  sleep: { look: 'away', icon: 'sleep' },
  door_unknown: { look: 'away', icon: 'lock_unknown' },
};

/** A door as it stands. Without a status it shows a keypad, and claims nothing. */
@Component({
  selector: 'app-front-door',
  template: `
    <span class="inside"></span>
    <svg class="leaf" viewBox="0 0 200 266" aria-hidden="true">
      <rect x="20" y="20" width="74" height="96" rx="9" />
      <rect x="106" y="20" width="74" height="96" rx="9" />
      <rect x="20" y="134" width="74" height="112" rx="9" />
      <rect x="106" y="134" width="74" height="112" rx="9" />
    </svg>
    <span class="state">
      <app-icon [name]="shown().icon" [size]="60" />
      @if (busy()) {
        <span class="ring"></span>
      }
    </span>
  `,
  styleUrl: './front-door.component.scss',
  host: { '[class]': 'shown().look' },
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FrontDoorComponent {
  readonly status = input<DoorStatus>();
  /** The lock has been asked to open. */
  readonly busy = input(false);

  protected readonly shown = computed(() => {
    const status = this.status();
    // The literal type is needed: a plain string would not fit the name of an icon.
    return status ? LOOKS[status] : { look: '', icon: 'keypad' as const };
  });
}
