import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  type OnInit,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import type { LiveCard } from '../card-list';
import { EquipCardComponent } from '../equip-card/equip-card.component';
import { FrameTurns } from './frame-turns';

/** Fills whole rows, be they of two, three or four cards. The style sheet knows the height. */
export const BATCH = 12;
/** So far from the screen, nobody sees whether cards are there. */
const FAR = '1500px 0px';
/** So many cards a slow phone makes within a frame. */
const PER_FRAME = 2;

/** Some rows of a long list. They hold no cards while they are far from the screen, and get them bit by bit as they near it. */
@Component({
  selector: 'card-batch',
  template: `
    @for (card of drawn(); track card.key) {
      <equip-card [card]="card" />
    }
  `,
  styleUrl: './card-batch.component.scss',
  imports: [EquipCardComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.unfilled]': 'isUnfilled()' },
})
export class CardBatchComponent implements OnInit {
  readonly cards = input.required<readonly LiveCard[]>();
  /** The place in the list: the first rows are there at once. */
  readonly place = input(0);
  readonly isSlidingIn = input(false);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly turns = inject(FrameTurns);
  /** How many of its places hold their card. */
  private readonly filled = signal(0);
  protected readonly drawn = computed(() => this.cards().slice(0, this.filled()));
  /** Rows that aren't full have no known height, and never give up their cards. */
  private readonly isShort = computed(() => this.cards().length < BATCH);
  protected readonly isUnfilled = computed(() => this.filled() < BATCH && !this.isShort());

  constructor() {
    const destroyRef = inject(DestroyRef);
    destroyRef.onDestroy(() => this.turns.leave(this.fillMore));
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

  ngOnInit(): void {
    if (!this.isSlidingIn() && (this.place() < 2 || this.isShort())) this.filled.set(BATCH);
  }

  private follow({
    isIntersecting,
    boundingClientRect: { width, height },
  }: IntersectionObserverEntry): void {
    // Under another page the cards stay, for the way back.
    if (!width) return;
    const isFilled = this.filled() === BATCH;
    // Rows that larger text has made higher keep their height, so that the list doesn't jump.
    if (isFilled) this.element.style.setProperty('--drawn-height', `${height}px`);
    if (isIntersecting) {
      if (!isFilled) this.turns.join(this.fillMore);
    } else if (!this.isShort()) {
      this.turns.leave(this.fillMore);
      this.filled.set(0);
    }
  }

  private readonly fillMore = (): void => {
    const filled = this.filled() + PER_FRAME;
    const isDone = filled >= this.cards().length;
    this.filled.set(isDone ? BATCH : filled);
    if (isDone) this.turns.leave(this.fillMore);
  };
}
