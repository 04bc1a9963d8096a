import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';

/** The title of a section; what the host puts inside stands at the end of the line. */
@Component({
  selector: 'header-line',
  template: '<h2>{{ title() }}</h2><ng-content />',
  styleUrl: './header-line.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class]': 'color()', '[class.overflow]': 'overflow()' },
})
export class HeaderLineComponent {
  readonly title = input<string>();
  readonly color = input<'normal' | 'dark-green' | 'small'>('normal');
  /** Reaches the page's edges from a list that is inset. */
  readonly overflow = input(false, { transform: booleanAttribute });
}
