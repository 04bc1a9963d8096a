/*
 * Shows the manuals one series at a time: the strip of names sets `seriesIndex`, and the entries
 * of the shelf follow from it. The list comes from the base class, which is given `readManuals` as
 * its reader. An opened entry is passed on by its place in the list, not by its name.
 */
import { Component, computed, signal } from '@angular/core';
import { ShareModule } from '../../../share/share.module';
import { NameStripComponent } from '../shared/name-strip.component';
import { ManualShelfComponent } from './manual-shelf.component';
import { type ManualSeries, readManuals } from './manuals';
import { ShelfPage } from './shelf-page';

/** The manuals of all products, by series. */
@Component({
  selector: 'app-help',
  template: `
    <vob-nav-bar (iconClick)="onBack()" />
    <ion-content class="page">
      <h1>{{ 'center.help' | translate }}</h1>
      <app-name-strip [names]="names()" [(index)]="seriesIndex" />
      <app-manual-shelf [entries]="entries()" (opened)="onViewManual($event)" />
    </ion-content>
  `,
  styles: 'h1 { margin: 0 var(--space-1) 6px; }',
  imports: [ShareModule, ManualShelfComponent, NameStripComponent],
})
export class HelpComponent extends ShelfPage<ManualSeries> {
  protected readonly pageName = 'help';
  protected readonly read = readManuals;

  readonly seriesIndex = signal(0);
  protected readonly names = computed(() => this.list().map(({ series }) => series));
  /**
   * While the list is empty, or has no such series, the shelf gets an empty list.
   */
  protected readonly entries = computed(() => this.list().at(this.seriesIndex())?.devices ?? []);

  /**
   * The index counts within the series shown, so both numbers are needed to find the manual: the
   * first device of the fourth series is 3 and 0. Locks go to a page of their own without a place.
   */
  onViewManual(index: number): void {
    const entry = this.entries()[index];
    if (entry.icon === 'Lock') this.navigator.navigateForward('/userCenter/lock-help');
    else this.open(entry, { seriesIndex: this.seriesIndex(), index });
  }
}
