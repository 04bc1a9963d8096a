import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { LiveCard } from '../card-list';
import { BATCH, CardBatchComponent } from './card-batch.component';

/** Cards side by side, as many as a home has; an element around them is the "scroller". Only those near the screen exist. */
@Component({
  selector: 'app-card-grid',
  template: `
    @for (batch of batches(); track $index) {
      <app-card-batch [cards]="batch" [place]="$index" [isSlidingIn]="isSlidingIn()" />
    }
  `,
  styleUrl: './card-grid.component.scss',
  imports: [CardBatchComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CardGridComponent {
  readonly cards = input.required<readonly LiveCard[]>();
  /** It comes in under the finger: its cards are made bit by bit, so that the swipe doesn't stall. */
  readonly isSlidingIn = input(false);

  protected readonly batches = computed(() => {
    const cards = this.cards();
    return Array.from({ length: Math.ceil(cards.length / BATCH) }, (_, place) =>
      cards.slice(place * BATCH, (place + 1) * BATCH),
    );
  });
}
