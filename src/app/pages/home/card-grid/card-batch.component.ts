import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import type { LiveCard } from '../card-list';
import { EquipCardComponent } from '../equip-card/equip-card.component';

/** Fills whole rows, be they of two, three or four cards. The style sheet knows the height. */
export const BATCH = 12;
/** So far from the screen, nobody sees whether cards are there. */
const FAR = '1500px 0px';

/** Some rows of a long list. They hold no cards while they are far from the screen. */
@Component({
  selector: 'card-batch',
  template: `
    @if (isDrawn()) {
      @for (card of cards(); track card.key) {
        <equip-card [card]="card" />
      }
    }
  `,
  styleUrl: './card-batch.component.scss',
  imports: [EquipCardComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.far]': '!isDrawn()' },
})
export class CardBatchComponent {
  readonly cards = input.required<readonly LiveCard[]>();
  /** The place in the list: the first rows are there at once. */
  readonly place = input(0);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly isNear = signal<boolean | undefined>(undefined);
  protected readonly isDrawn = computed(
    // Rows that aren't full have no known height.
    () => (this.isNear() ?? this.place() < 2) || this.cards().length < BATCH,
  );

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      const root = this.element.closest('.scroller');
      const observer = new IntersectionObserver((entries) => this.follow(entries.at(-1)!), {
        root,
        rootMargin: FAR,
      });
      observer.observe(this.element);
      destroyRef.onDestroy(() => observer.disconnect());
    });
  }

  private follow({
    isIntersecting,
    boundingClientRect: { height },
  }: IntersectionObserverEntry): void {
    // Rows that larger text has made higher keep their height, so that the list doesn't jump.
    if (this.isDrawn() && height) this.element.style.setProperty('--drawn-height', `${height}px`);
    this.isNear.set(isIntersecting);
  }
}
