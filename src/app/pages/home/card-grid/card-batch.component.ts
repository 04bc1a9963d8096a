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
/** Up to here rows have their cards, undrawn: a quick finger would be there before they are made. */
const OUT_OF_REACH = '12000px 0px';
/** With two columns, the first rows fill the screen by themselves. */
const NARROW = '(max-width: 599px)';
/** So many cards a slow phone makes within a frame. */
const PER_FRAME = 2;

/** Some rows of a long list. They get their cards bit by bit, before they are seen, and give them up far away from the screen. */
@Component({
  selector: 'app-card-batch',
  template: `
    @for (card of drawn(); track card.key) {
      <equip-card [card]="card" />
    }
  `,
  styleUrl: './card-batch.component.scss',
  imports: [EquipCardComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.unfilled]': 'isUnfilled()', '[class.resting]': 'isResting()' },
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
  private readonly isFar = signal(false);
  /** The height that the style sheet gives it without cards. */
  private emptyHeight = 0;
  /** Rows that aren't full have no known height, and never give up their cards. */
  private readonly isShort = computed(() => this.cards().length < BATCH);
  protected readonly isUnfilled = computed(() => this.filled() < BATCH && !this.isShort());
  /** Not while cards come: each is laid out by itself, and not all in the frame that first shows them. */
  protected readonly isResting = computed(
    () => this.isFar() && !this.isShort() && [0, BATCH].includes(this.filled()),
  );

  constructor() {
    const destroyRef = inject(DestroyRef);
    destroyRef.onDestroy(() => this.turns.leave(this.fillMore));
    afterNextRender(() => {
      const observers = [
        this.watch(FAR, (entry) => this.follow(entry)),
        this.watch(OUT_OF_REACH, ({ isIntersecting }) => {
          if (isIntersecting && this.filled() < BATCH) this.turns.join(this.fillMore);
          if (!isIntersecting && !this.isShort()) this.empty();
        }),
      ];
      destroyRef.onDestroy(() => observers.forEach((observer) => observer.disconnect()));
    });
  }

  ngOnInit(): void {
    const isInSight = this.place() < (matchMedia(NARROW).matches ? 1 : 2);
    if (!this.isSlidingIn() && (isInSight || this.isShort())) this.filled.set(BATCH);
  }

  private watch(rootMargin: string, tell: (entry: IntersectionObserverEntry) => void) {
    const observer = new IntersectionObserver(
      (entries) => {
        const entry = entries.at(-1)!;
        // Under another page the cards stay, for the way back.
        if (entry.boundingClientRect.width) tell(entry);
      },
      { root: this.element.closest('.scroller'), rootMargin },
    );
    observer.observe(this.element);
    return observer;
  }

  private follow({
    isIntersecting,
    boundingClientRect: { height },
  }: IntersectionObserverEntry): void {
    this.isFar.set(!isIntersecting);
    if (!this.filled()) this.emptyHeight = height;
    if (isIntersecting) {
      // A room that comes in under the finger doesn't wait for the far rows of the one before.
      if (this.filled() < BATCH) this.turns.join(this.fillMore, true);
    } else if (this.filled() === BATCH && !this.isShort() && height !== this.emptyHeight) {
      this.keepHeight(height);
    }
  }

  private empty(): void {
    this.turns.leave(this.fillMore);
    this.filled.set(0);
  }

  /**
   * Rows that larger text has made higher keep their height, so that the list doesn't jump. It is kept by
   * the row: a phone that is turned has another number of them.
   */
  private keepHeight(height: number): void {
    const style = getComputedStyle(this.element);
    const rows = BATCH / Number(style.getPropertyValue('--card-columns'));
    const gaps = (rows - 1) * parseFloat(style.rowGap);
    this.element.style.setProperty('--row-height', `${(height - gaps) / rows}px`);
    this.emptyHeight = height;
  }

  private readonly fillMore = (): void => {
    const filled = this.filled() + PER_FRAME;
    const isDone = filled >= this.cards().length;
    this.filled.set(isDone ? BATCH : filled);
    if (isDone) this.turns.leave(this.fillMore);
  };
}
