import { ChangeDetectionStrategy, Component, computed, effect, input, signal } from '@angular/core';
import { icons } from './icons';
import type { findPicture, pictures } from './pictures';

export type IconName = keyof typeof icons | keyof typeof pictures;

/** The big table is loaded with the first icon out of it, or by who knows that one will come. */
const find = signal<typeof findPicture | undefined>(undefined);
let loading: Promise<unknown> | undefined;
export function loadPictures(): void {
  loading ??= import('./pictures')
    .then((table) => find.set(table.findPicture))
    // The next icon tries again.
    .catch(() => (loading = undefined));
}

/**
 * An icon by name: `<app-icon name="back" />`, or by a name that a record holds (a device's type or
 * icon, a scene's icon): `<app-icon [picture]="scene.icon" />`. It takes the colour of the text around
 * it, and a screen reader passes it over: a button that has only an icon needs a name of its own.
 */
@Component({
  selector: 'app-icon',
  template: `
    <svg viewBox="0 0 24 24" [attr.width]="size()" [attr.height]="size()" aria-hidden="true">
      <path fill="currentColor" [attr.d]="path()" />
    </svg>
  `,
  // A clip around each icon would be worked out anew with every frame.
  styles: ':host { display: inline-flex; flex: none; } svg { overflow: visible; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class IconComponent {
  readonly name = input<IconName>();
  readonly picture = input<string | null>();
  readonly size = input(24);

  /** A record may hold anything as its icon. */
  private readonly wanted = computed(() => String(this.name() ?? this.picture() ?? ''));
  private readonly own = computed(() =>
    Object.hasOwn(icons, this.wanted()) ? icons[this.wanted() as keyof typeof icons] : undefined,
  );
  protected readonly path = computed(
    () => this.own() ?? (this.wanted() ? find()?.(this.wanted()) : undefined),
  );

  constructor() {
    effect(() => {
      if (this.wanted() && !this.own()) loadPictures();
    });
  }
}
