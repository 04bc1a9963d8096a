import { ChangeDetectionStrategy, Component, input, linkedSignal } from '@angular/core';
import type { Card } from '../card-list';
import { BATCH, CardBatchComponent } from './card-batch.component';

/**
 * Cards side by side, as many as a home has; an element around them is the "scroller". After a report
 * only the rows with the changed card are looked at, and only those near the screen exist.
 */
@Component({
  selector: 'card-grid',
  template: `
    @for (batch of batches(); track $index) {
      <card-batch [cards]="batch" [place]="$index" />
    }
  `,
  styleUrl: './card-grid.component.scss',
  imports: [CardBatchComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CardGridComponent {
  readonly cards = input.required<readonly Card[]>();

  protected readonly batches = linkedSignal<readonly Card[], readonly (readonly Card[])[]>({
    source: this.cards,
    computation: (cards, previous) =>
      Array.from({ length: Math.ceil(cards.length / BATCH) }, (_, place) => {
        const batch = cards.slice(place * BATCH, (place + 1) * BATCH);
        const before = previous?.value[place];
        const isSame =
          before?.length === batch.length && before.every((card, index) => card === batch[index]);
        return isSame ? before : batch;
      }),
  });
}
