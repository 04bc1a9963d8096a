/*
 * Lists the chapter titles of the manual that the base class finds by its place, and opens the
 * tapped one.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../../share/share.module';
import { ManualPage } from '../help/manual-page';

/** The chapters of a manual. */
@Component({
  selector: 'app-product-manual-list',
  template: `
    <vob-nav-bar fullWidth [title]="manual().name" (iconClick)="onBack()" />
    <ion-content class="page">
      <section class="group">
        @for (chapter of manual().content; track $index) {
          <button type="button" class="row" (click)="onViewManual($index)">
            <span class="row-label">{{ chapter.title }}</span>
            <app-icon name="forward" />
          </button>
        }
      </section>
    </ion-content>
  `,
  imports: [ShareModule],
})
export class ProductManualListComponent extends ManualPage {
  onViewManual(itemIndex: number): void {
    // The place travels on with the chapter's index, so the next page finds the same manual:
    // seriesIndex 1, index 2 and the third chapter give itemIndex 2.
    this.navigator.navigateForward('/userCenter/product_manual', { ...this.place(), itemIndex });
  }
}
