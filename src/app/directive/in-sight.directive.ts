import { DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';

/** Tells when its element is scrolled into sight, or is there from the start: `<p (appInSight)="loadMore()">`. */
@Directive({ selector: '[appInSight]' })
export class InSightDirective {
  readonly appInSight = output();

  constructor() {
    const observer = new IntersectionObserver((changes) => {
      if (changes.at(-1)?.isIntersecting) this.appInSight.emit();
    });
    observer.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }
}
