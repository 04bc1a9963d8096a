import {
  DestroyRef,
  Directive,
  ElementRef,
  NgZone,
  afterRenderEffect,
  inject,
  model,
  signal,
} from '@angular/core';
import { phoneKind } from '../platform/phone';
import { isEqual } from '../utils/is-equal';

/**
 * Slides side by side, one of them in sight; a swipe moves on to the next:
 * `<div appSlides [(index)]="index">` around elements that fill it.
 * The phone itself moves them. On Android the index changes as soon as the next slide has won, on iOS
 * when it has come to rest; a browser without touch screen has only what moves the index.
 */
@Directive({
  selector: '[appSlides]',
  host: { class: 'slides', '[class.swiped]': "kind !== 'web'" },
})
export class SlidesDirective {
  readonly index = model(0);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly kind = phoneKind();
  /** Where the slides stood when they were touched, or came to rest. */
  private start = 0;
  private readonly seen = signal<readonly [number, number]>([0, 0], { equal: isEqual });

  /** The first and the last slide that can be seen; they differ while a swipe is under way. */
  readonly inSight = this.seen.asReadonly();

  constructor() {
    afterRenderEffect(() => this.moveTo(this.index()));
    // Most steps of a swipe change nothing that is drawn.
    inject(NgZone).runOutsideAngular(() => {
      this.element.addEventListener('scroll', () => this.follow());
      this.element.addEventListener('touchstart', () => this.touch(), { passive: true });
    });
    // The phone was turned, or the page was hidden when the index changed.
    const resizes = new ResizeObserver(() => this.moveTo(this.index()));
    resizes.observe(this.element);
    inject(DestroyRef).onDestroy(() => resizes.disconnect());
  }

  private follow(): void {
    const { scrollLeft, clientWidth } = this.element;
    if (!clientWidth) return;
    const nearest = Math.round(scrollLeft / clientWidth);
    const isAtRest = Math.abs(scrollLeft - nearest * clientWidth) <= 1;
    const place = isAtRest ? nearest : scrollLeft / clientWidth;
    this.seen.set([Math.floor(place), Math.ceil(place)]);
    if (isAtRest) this.startFrom(nearest);
    const next = Math.min(Math.max(nearest, this.start - 1), this.start + 1);
    if (this.kind === 'android' || isAtRest) this.index.set(next);
  }

  private touch(): void {
    const { scrollLeft, clientWidth } = this.element;
    if (clientWidth) this.startFrom(Math.round(scrollLeft / clientWidth));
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
    if (!clientWidth || Math.round(scrollLeft / clientWidth) === index) return;
    this.startFrom(index);
    this.element.scrollTo({ left: index * clientWidth, behavior: 'instant' });
    this.seen.set([index, index]);
  }
}
