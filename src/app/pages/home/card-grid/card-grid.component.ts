import { ChangeDetectionStrategy, Component, computed, effect, input, signal } from '@angular/core';
import type { Card } from '../card-list';
import { EquipCardComponent } from '../equip-card/equip-card.component';

/** More than a screen shows. */
const AT_ONCE = 24;

/** Cards side by side. A long list is there at once: what lies below the screen follows frame by frame. */
@Component({
  selector: 'card-grid',
  template: `
    @for (card of drawn(); track card.id + card.type + card.switchIndex) {
      <equip-card [equipment]="card" />
    }
  `,
  styleUrl: './card-grid.component.scss',
  imports: [EquipCardComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CardGridComponent {
  readonly cards = input.required<readonly Card[]>();

  private readonly limit = signal(AT_ONCE);
  private readonly isWhole = computed(() => this.limit() >= this.cards().length);
  protected readonly drawn = computed(() =>
    this.isWhole() ? this.cards() : this.cards().slice(0, this.limit()),
  );

  constructor() {
    effect((onCleanup) => {
      this.limit();
      if (this.isWhole()) return;
      const frame = requestAnimationFrame(() => this.limit.update((limit) => limit + AT_ONCE));
      onCleanup(() => cancelAnimationFrame(frame));
    });
  }
}
