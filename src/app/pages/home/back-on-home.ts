import { DestroyRef, ElementRef, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { WayOut } from '../../service/navigator/way-out';

/** The phone's back button would close the app on the home page. What can be ended there hears it first. */
export function onBackOnHome(isOpen: () => boolean, end: () => void): void {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const way = inject(WayOut);
  const presses = inject(Platform).backButton.subscribeWithPriority(1, (passOn) => {
    if (element.offsetParent && isOpen()) way.back(end);
    else passOn();
  });
  inject(DestroyRef).onDestroy(() => presses.unsubscribe());
}
