/*
 * Draws a lock as inline SVG for a settings page that may put shapes of its own inside. Those
 * shapes come before the lock's group, so the lock is painted over them; `place` transforms the
 * group alone and leaves them where they are.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A drawing with a lock, 220 high, around its origin. What is placed inside is drawn behind it: `<svg:path>`. */
@Component({
  selector: 'app-lock-figure',
  template: `
    <svg [attr.viewBox]="box()" aria-hidden="true">
      <ng-content />
      <g [attr.transform]="place()">
        <rect x="-52" y="-110" width="104" height="220" rx="34" fill="var(--ink)" />
        <circle cy="-74" r="17" fill="var(--veil)" />
        @if (asleep()) {
          <path d="M-10-76q10 10 20 0" fill="none" stroke="var(--cool-glow)" stroke-width="4" />
        } @else {
          <circle cy="-74" r="10" fill="var(--cool)" />
          <circle cx="-3.5" cy="-77.5" r="3" fill="var(--cool-glow)" />
        }
        <path class="keys" d="M-20-26h41M-20-8h41M-20 10h41" />
        <circle cy="66" r="24" fill="var(--veil)" />
        <rect x="-92" y="55" width="108" height="26" rx="13" fill="var(--ink-faint)" />
        <rect x="-92" y="52" width="108" height="25" rx="12.5" fill="var(--track-off)" />
      </g>
    </svg>
  `,
  styles: `
    :host {
      display: block;
      margin-bottom: var(--space-5);

      // On a low screen the setting itself comes first.
      @media (max-height: 480px) {
        display: none;
      }
    }

    svg {
      display: block;
      width: min(100%, 340px);
      max-height: 40vh;
      margin: 0 auto;
      stroke-linecap: round;
    }

    .keys {
      stroke: var(--ink-faint);
      stroke-width: 8;
      stroke-dasharray: 0 20;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LockFigureComponent {
  /**
   * Left, top, width and height. The origin is the centre, since -142 + 284 = 142, and the lock,
   * from -110 to 110, keeps 32 units free above and below.
   */
  readonly box = input('-170 -142 340 284');
  /** Moves or scales the lock. */
  readonly place = input<string>();
  /**
   * Swaps the open eye, two circles, for one curved stroke.
   */
  readonly asleep = input(false);
}
