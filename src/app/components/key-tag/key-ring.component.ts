import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** The ring on which the tag of a key or a password hangs; without it, only the hole for it. */
@Component({
  selector: 'app-key-ring',
  template: `
    <svg viewBox="0 0 72 96" fill="none" aria-hidden="true">
      <circle cx="36" cy="75" r="13" fill="var(--paper)" stroke="var(--line)" stroke-width="2" />
      @if (hangs()) {
        <circle cx="36" cy="42" r="31" stroke="var(--ink-faint)" stroke-width="6" />
      }
    </svg>
  `,
  styles: ':host { position: absolute; display: flex; pointer-events: none; } svg { width: 100%; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KeyRingComponent {
  readonly hangs = input(true);
}
