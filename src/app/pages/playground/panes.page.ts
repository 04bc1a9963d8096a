/*
 * Lays out two columns, a fixed text and, twice as wide, an outlet for the child routes; the
 * relative box keeps the absolutely positioned outlet within its column.
 */
import { Component } from '@angular/core';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { KeptPagesDirective } from '../../service/navigator/kept-pages.directive';

@Component({
  selector: 'app-panes',
  template: `
    <main>the pages beside it</main>
    <div><ion-router-outlet /></div>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 1fr 2fr;
    }
    div {
      position: relative;
    }
  `,
  imports: [IonRouterOutlet, KeptPagesDirective],
  host: { class: 'ion-page' },
})
export class PanesPage {}
