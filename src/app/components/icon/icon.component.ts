import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { icons } from './icons';

export type IconName = keyof typeof icons;

/** An icon by name: `<app-icon name="back" />`. It takes the colour of the text around it. */
@Component({
  selector: 'app-icon',
  template: `
    <svg viewBox="0 0 24 24" [attr.width]="size()" [attr.height]="size()" aria-hidden="true">
      <path fill="currentColor" [attr.d]="path()" />
    </svg>
  `,
  styles: ':host { display: inline-flex; flex: none; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class IconComponent {
  readonly name = input.required<IconName>();
  readonly size = input(24);
  protected readonly path = computed(() => icons[this.name()]);
}
