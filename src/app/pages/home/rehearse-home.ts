import { type EnvironmentInjector, Injector, createComponent } from '@angular/core';
import { ChildrenOutletContexts } from '@angular/router';
import { HomeService } from '../../service/home.service';
import { HomePage } from './home.page';

/**
 * Makes the home page, has it laid out and throws it away, all before the next frame. The phone has then
 * compiled its code, made its services and loaded its letters, which is most of what the first one costs.
 */
export function rehearseHome(environmentInjector: EnvironmentInjector): void {
  const home = environmentInjector.get(HomeService);
  const { currentRoomId } = home;
  // The router must not take this page's pane for the app's outlet.
  const outlets = new ChildrenOutletContexts(environmentInjector);
  const elementInjector = Injector.create({
    providers: [{ provide: ChildrenOutletContexts, useValue: outlets }],
  });
  const page = createComponent(HomePage, { environmentInjector, elementInjector });
  const element = page.location.nativeElement as HTMLElement;
  try {
    element.classList.add('ion-page');
    page.changeDetectorRef.detectChanges();
    document.body.appendChild(element).getBoundingClientRect();
  } finally {
    page.destroy();
    element.remove();
    // The real page picks the room to start with, by rooms and settings that may be newer by then.
    home.currentRoomId = currentRoomId;
  }
}
