import {
  DestroyRef,
  Directive,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  model,
  signal,
  untracked,
} from '@angular/core';
import { phoneKind } from '../platform/phone';
import { isEqual } from '../utils/is-equal';
import { motion } from '../utils/motion';

/** The slide at which it begins, and the one to which it leads. */
interface Glide {
  ends: readonly [number, number];
  moves: readonly Animation[];
}

/**
 * Slides side by side, one of them in sight; a swipe moves on to the next:
 * `<div appSlides [(index)]="index">` around elements that fill it.
 * The phone itself moves them. On Android the index changes as soon as the next slide has won, on iOS
 * when it has come to rest; a browser without touch screen has only what moves the index.
 */
@Directive({
  selector: '[appSlides]',
  exportAs: 'appSlides',
  host: { class: 'slides', '[class.swiped]': "kind !== 'web' && !isZoomed()" },
})
export class SlidesDirective {
  readonly index = model(0);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly kind = phoneKind();
  /** Two fingers have enlarged the page: then one finger moves about in it. */
  protected readonly isZoomed = signal(false);
  /** Where the slides stood when they were touched, or came to rest. */
  private start = 0;
  private readonly seen = signal<readonly [number, number]>([0, 0], { equal: isEqual });
  private readonly glide = signal<Glide | undefined>(undefined);
  /** A finger has caught the slides on their way. */
  private isHeld = false;
  private wanted?: number;

  /** The two slides that can be seen while one gives way to the other; else both are the same. */
  readonly inSight = computed(() => this.glide()?.ends ?? this.seen());

  constructor() {
    afterRenderEffect(() => {
      const index = this.index();
      untracked(() => this.moveTo(index));
    });
    // A host listener would have Angular look at the page for each step of a swipe.
    this.element.addEventListener('scroll', () => this.follow());
    this.element.addEventListener('touchstart', () => this.touch(), { passive: true });
    for (const end of ['touchend', 'touchcancel']) {
      this.element.addEventListener(end, () => this.letGo());
    }
    // The phone was turned, or the page was hidden when the index changed.
    const resizes = new ResizeObserver(() => this.moveTo(this.index()));
    resizes.observe(this.element);
    const view = window.visualViewport;
    const look = () => this.isZoomed.set(view!.scale > 1.01);
    view?.addEventListener('resize', look);
    inject(DestroyRef).onDestroy(() => {
      resizes.disconnect();
      view?.removeEventListener('resize', look);
    });
  }

  /** Lets the user see the way: the next slide glides in, one that is further away fades in. */
  glideTo(index: number): void {
    this.wanted = index;
    this.index.set(index);
  }

  private follow(): void {
    const { scrollLeft, clientWidth } = this.element;
    if (!clientWidth) return;
    if (this.isHeld) this.endGlide();
    // What gets the focus on the way is scrolled into view, though it comes by itself.
    if (this.glide()) return this.scrollTo(this.index());
    const nearest = Math.round(scrollLeft / clientWidth);
    const isAtRest = Math.abs(scrollLeft - nearest * clientWidth) <= 1;
    const place = isAtRest ? nearest : scrollLeft / clientWidth;
    this.seen.set([Math.floor(place), Math.ceil(place)]);
    if (isAtRest) this.startFrom(nearest);
    const next = Math.min(Math.max(nearest, this.start - 1), this.start + 1);
    if (this.kind === 'android' || isAtRest) this.index.set(next);
  }

  /** What glides waits under the finger, so that a tap hits what it has seen; a swipe goes on from the end. */
  private touch(): void {
    const { moves } = this.glide() ?? {};
    if (moves) {
      this.isHeld = true;
      return moves.forEach((move) => move.pause());
    }
    const { scrollLeft, clientWidth } = this.element;
    if (clientWidth) this.startFrom(Math.round(scrollLeft / clientWidth));
  }

  private letGo(): void {
    this.isHeld = false;
    this.glide()?.moves.forEach((move) => move.play());
  }

  /** A quick finger's momentum passes over `scroll-snap-stop`, but stops where the last snap point is. */
  private startFrom(start: number): void {
    this.start = start;
    for (const [place, slide] of [...this.element.children].entries()) {
      const isNear = Math.abs(place - start) <= 1;
      (slide as HTMLElement).style.scrollSnapAlign = isNear ? '' : 'none';
    }
  }

  private moveTo(index: number): void {
    const { scrollLeft, clientWidth } = this.element;
    const from = Math.round(scrollLeft / clientWidth);
    if (!clientWidth || from === index) return;
    this.endGlide();
    this.startFrom(index);
    this.scrollTo(index);
    this.seen.set([index, index]);
    if (index === this.wanted) this.startGlide(from, index);
    this.wanted = undefined;
  }

  private scrollTo(index: number): void {
    this.element.scrollTo({ left: index * this.element.clientWidth, behavior: 'instant' });
  }

  /** The slides are in their new places already, and only look as if they were on their way. */
  private startGlide(from: number, to: number): void {
    const [left, next] = [this.element.children[from], this.element.children[to]];
    const pace = motion('calm', 'pass');
    if (!left || !next || !pace.duration) return;
    // It would snap to where a slide only seems to be.
    this.element.style.scrollSnapType = 'none';
    const away = `translateX(${100 * (to - from)}%)`;
    // A tap doesn't hit what is going away.
    const pointerEvents = ['none', 'none'];
    const moves =
      Math.abs(to - from) === 1
        ? [
            left.animate({ transform: [away, 'none'], pointerEvents }, pace),
            next.animate({ transform: [away, 'none'] }, pace),
          ]
        : [
            left.animate(
              { transform: [away, away], opacity: [1, 0], pointerEvents },
              motion('quick', 'pass'),
            ),
            next.animate({ opacity: [0, 0, 1], offset: [0, 0.4, 1] }, pace),
          ];
    this.glide.set({ ends: [from, to], moves });
    moves[1].addEventListener('finish', () => this.endGlide());
  }

  private endGlide(): void {
    for (const move of this.glide()?.moves ?? []) move.cancel();
    this.element.style.scrollSnapType = '';
    this.glide.set(undefined);
  }
}
