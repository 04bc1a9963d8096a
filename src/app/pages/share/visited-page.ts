import { Directive, inject } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { WayOut } from '../../service/navigator/way-out';
import { Visit } from '../../utils/visit';

/** A page whose waits and timers end when it is left. */
@Directive()
export abstract class VisitedPage implements ViewWillEnter, ViewWillLeave {
  protected readonly navigator = inject(NavigatorService);
  protected readonly wayOut = inject(WayOut);

  /** Ends when the page is left, also for a page that opens over it. */
  protected visit = new Visit();

  /** Runs each time that the page is shown, also when the user comes back to it. */
  ionViewWillEnter(): void {
    this.visit.unsubscribe();
    this.visit = new Visit();
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  onBack(): void {
    this.navigator.pop();
  }

  /** All is done here: the page leads on after a time to read so, or as soon as the user wants to leave. */
  protected leadOn(ms: number, go: () => void = () => this.onBack()): void {
    this.wayOut.leadOn(this.visit, ms, go);
  }
}
