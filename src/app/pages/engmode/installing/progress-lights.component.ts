import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

/** Done, needs the installer, has failed, is still to come. */
export type Light = 'on' | 'ask' | 'bad' | 'off';

/** One light for each piece of the work. The count beside it says the same in words. */
@Component({
  selector: 'app-progress-lights',
  template: `
    @for (light of lights(); track $index) {
      <i [class]="light"></i>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(var(--columns), 1fr);
      gap: 4px;
      width: 100%;
      min-height: 12px;
    }
    i {
      height: 12px;
      border-radius: var(--radius-pill);
    }
    .off {
      box-shadow: inset 0 0 0 2px var(--ink-faint);
    }
    .on {
      background: var(--brand);
    }
    .ask {
      background: var(--glow);
    }
    .bad {
      background: var(--bad);
    }
    @media (max-height: 480px) {
      :host {
        display: none;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { 'aria-hidden': 'true', '[style.--columns]': 'columns()' },
})
export class ProgressLightsComponent {
  readonly lights = input.required<readonly Light[]>();

  protected readonly columns = computed(() => Math.max(1, Math.min(20, this.lights().length)));
}
