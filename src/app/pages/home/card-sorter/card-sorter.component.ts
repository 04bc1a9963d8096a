import { CdkDrag, CdkDropList, moveItemInArray } from '@angular/cdk/drag-drop';
import { ChangeDetectionStrategy, Component, Injector, inject, model } from '@angular/core';
import type { LiveCard } from '../card-list';
import { EquipCardComponent } from '../equip-card/equip-card.component';
import { keepFocus } from '../keep-focus';

/** Cards that can be put in order: by finger, or step by step with their arrows. */
@Component({
  selector: 'app-card-sorter',
  template: `
    <div
      cdkDropList
      cdkDropListOrientation="mixed"
      (cdkDropListDropped)="move($event.previousIndex, $event.currentIndex)"
    >
      @for (card of cards(); track card.key) {
        <equip-card
          cdkDrag
          [cdkDragStartDelay]="startDelay"
          [card]="card"
          [isSorting]="true"
          [showBackward]="!$first"
          [showForward]="!$last"
          (backwardEvent)="move($index, $index - 1)"
          (forwardEvent)="move($index, $index + 1)"
        />
      }
    </div>
  `,
  styleUrl: './card-sorter.component.scss',
  imports: [CdkDrag, CdkDropList, EquipCardComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CardSorterComponent {
  readonly cards = model.required<readonly LiveCard[]>();

  private readonly injector = inject(Injector);

  /** A finger that moves at once scrolls the list. */
  protected readonly startDelay = { touch: 180, mouse: 0 };

  protected move(from: number, to: number): void {
    keepFocus(this.injector);
    const cards = [...this.cards()];
    moveItemInArray(cards, from, to);
    this.cards.set(cards);
  }
}
