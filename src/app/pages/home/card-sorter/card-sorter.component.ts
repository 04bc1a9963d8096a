import { CdkDrag, CdkDropList, moveItemInArray } from '@angular/cdk/drag-drop';
import {
  ChangeDetectionStrategy,
  Component,
  Injector,
  computed,
  inject,
  model,
} from '@angular/core';
import type { LiveCard } from '../card-list';
import { EquipCardComponent } from '../equip-card/equip-card.component';
import { keepFocus } from '../../../utils/keep-focus';

/**
 * Cards that can be put in order: by finger, or step by step with their arrows. The order that is saved is one
 * of devices, so all cards of a device move together.
 */
@Component({
  selector: 'app-card-sorter',
  template: `
    <div
      cdkDropList
      cdkDropListOrientation="mixed"
      (cdkDropListDropped)="drop($event.previousIndex, $event.currentIndex)"
    >
      @for (card of cards(); track card.key) {
        @let place = placeOf(card);
        <equip-card
          cdkDrag
          [cdkDragStartDelay]="startDelay"
          [card]="card"
          [isSorting]="true"
          [showBackward]="place > 0"
          [showForward]="place < devices().length - 1"
          (backwardEvent)="move(place, place - 1)"
          (forwardEvent)="move(place, place + 1)"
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
  protected readonly devices = computed(() => [
    ...new Set(this.cards().map(({ deviceId }) => deviceId)),
  ]);

  protected placeOf({ deviceId }: LiveCard): number {
    return this.devices().indexOf(deviceId);
  }

  protected drop(from: number, to: number): void {
    const cards = this.cards();
    this.move(this.placeOf(cards[from]), this.placeOf(cards[to]));
  }

  protected move(from: number, to: number): void {
    keepFocus(this.injector);
    const devices = [...this.devices()];
    moveItemInArray(devices, from, to);
    this.cards.update((cards) =>
      devices.flatMap((id) => cards.filter(({ deviceId }) => deviceId === id)),
    );
  }
}
