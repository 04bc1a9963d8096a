import {
  DestroyRef,
  Directive,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  model,
  signal,
} from '@angular/core';
import { phoneKind } from '../platform/phone';

/**
 * Slides side by side, one of them in sight; a swipe moves on to the next:
 * `<div appSlides [(index)]="index">` around elements that fill it.
 * The phone itself moves them. On Android the index changes as soon as the next slide has won, on iOS
 * when it has come to rest; a browser without touch screen has only what moves the index.
 */
@Directive({
  selector: '[appSlides]',
  host: { class: 'slides', '[class.swiped]': "kind !== 'web'", '(scroll)': 'follow()' },
})
export class SlidesDirective {
  readonly index = model(0);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly kind = phoneKind();
  /** In slides, from the first: 1.5 is between the second and the third. */
  private readonly place = signal(0);

  /** The first and the last slide that can be seen; they differ while a swipe is under way. */
  readonly inSight = computed(() => [Math.floor(this.place()), Math.ceil(this.place())] as const);

  constructor() {
    afterRenderEffect(() => this.moveTo(this.index()));
    // The phone was turned, or the page was hidden when the index changed.
    const resizes = new ResizeObserver(() => this.moveTo(this.index()));
    resizes.observe(this.element);
    inject(DestroyRef).onDestroy(() => resizes.disconnect());
  }

  protected follow(): void {
    const { scrollLeft, clientWidth } = this.element;
    if (!clientWidth) return;
    const nearest = Math.round(scrollLeft / clientWidth);
    const isAtRest = Math.abs(scrollLeft - nearest * clientWidth) <= 1;
    this.place.set(isAtRest ? nearest : scrollLeft / clientWidth);
    if (this.kind === 'android' || isAtRest) this.index.set(nearest);
  }

  private moveTo(index: number): void {
    const { scrollLeft, clientWidth } = this.element;
    if (!clientWidth || Math.round(scrollLeft / clientWidth) === index) return;
    this.element.scrollTo({ left: index * clientWidth, behavior: 'instant' });
    this.place.set(index);
  }
}
