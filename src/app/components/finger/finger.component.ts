import { ChangeDetectionStrategy, Component } from '@angular/core';

/** A finger that presses something in a drawing. Its host gives it its place and its width. */
@Component({
  selector: 'app-finger',
  template: `
    <svg viewBox="0 0 64 190" aria-hidden="true">
      <path d="M32 2C49 2 58 14 59 34L64 190H0L5 34C6 14 15 2 32 2Z" />
      <path
        fill="var(--paper)"
        d="M32 10c10 0 15 7 15 19v6c0 5-6 8-15 8s-15-3-15-8v-6c0-12 5-19 15-19Z"
      />
      <path d="M20 92q12 5 24 0M22 99q10 4 20 0" />
    </svg>
  `,
  styles: `
    :host {
      position: absolute;
      rotate: -9deg;
      transform-origin: 50% 10%;
      mask: linear-gradient(#000 40%, transparent 76%);
      fill: var(--card);
      stroke: var(--ink);
      stroke-width: 2;
      stroke-linecap: round;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FingerComponent {}
