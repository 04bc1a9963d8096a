/*
 * Shows the locks' manuals on a shelf and opens the tapped one. The base class reads the list and
 * picks the page to open; this class names the reader and completes the url of some entries before
 * it calls `open`.
 */
import { Component } from '@angular/core';
import { languageRow } from '../../../../utils/languages';
import { ShareModule } from '../../../share/share.module';
import { ManualShelfComponent } from '../help/manual-shelf.component';
import { type ManualEntry, readLockManuals } from '../help/manuals';
import { ShelfPage } from '../help/shelf-page';

/** These have chapters for their panel's guide, and a folder on the help site for this page. */
const WEB_FOLDERS = new Map([
  ['K591', 'Lock_K591'],
  ['M137', 'Lock_M137'],
  ['K241/K251/K265', 'Lock_K265'],
]);

/** The manuals of the locks. */
@Component({
  selector: 'app-lock-help',
  template: `
    <vob-nav-bar [spokenTitle]="'center.help' | translate" (iconClick)="onBack()" />
    <ion-content class="page">
      <app-manual-shelf [entries]="list()" (opened)="onViewManual($event)" />
    </ion-content>
  `,
  imports: [ShareModule, ManualShelfComponent],
})
export class LockHelpComponent extends ShelfPage<ManualEntry> {
  protected readonly pageName = 'lock-help';
  protected readonly read = readLockManuals;

  onViewManual(index: number): void {
    const entry = this.list()[index];
    const folder = WEB_FOLDERS.get(entry.name);
    const file = languageRow(this.user.getCurrentLang()).manual;
    // The entry's own url goes first. Without one, "K591" gets "SingleProduct/Lock_K591/" and the
    // language's file name, while a name outside the map gets an empty url and so opens by its
    // chapters.
    const url = entry.url || (folder ? `SingleProduct/${folder}/${file}` : '');
    this.open({ ...entry, url }, { index });
  }
}
