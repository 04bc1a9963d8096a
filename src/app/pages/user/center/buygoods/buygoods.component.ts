import { Component } from '@angular/core';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';

/** The shop's address within the app. The shop itself is a web page, and nothing leads here. */
@Component({
  selector: 'app-buygoods',
  template: `
    <vob-nav-bar (iconClick)="onBack()" />
    <ion-content class="page">
      <h1>{{ 'center.products' | translate }}</h1>
    </ion-content>
  `,
  styleUrl: '../shared/_heading.scss',
  imports: [ShareModule],
})
export class BuygoodsComponent extends VisitedPage {}
