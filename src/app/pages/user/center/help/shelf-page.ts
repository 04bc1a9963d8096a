/*
 * Reads a list of manuals whenever the page is entered, reports the view for analysis, and leads a
 * tapped manual to the page that suits it. A subclass supplies the page's name and the reader, and
 * calls `open` with an entry and its place. `list` holds the last successful reading, so a failed
 * one leaves the earlier manuals on show.
 */
import { Directive, inject, signal } from '@angular/core';
import { AnalysisService, EVENT_ID } from '../../../../service/analysis.service';
import { DeviceService } from '../../../../service/device.service';
import { UserService } from '../../../../service/user.service';
import { VisitedPage } from '../../../share/visited-page';
import type { ManualEntry, ManualPlace } from './manuals';
import { helpPage } from './web-pages';

/** A page that offers the manuals of one file. */
@Directive()
export abstract class ShelfPage<Item> extends VisitedPage {
  private readonly analysis = inject(AnalysisService);
  private readonly devices = inject(DeviceService);
  protected readonly user = inject(UserService);

  protected abstract readonly pageName: string;
  protected abstract readonly read: (language: string) => Promise<Item[] | undefined>;
  readonly list = signal<Item[]>([]);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Holds on to the visit of this entry: the reading ends later, and its result counts only
    // while that visit is open.
    const { visit, pageName } = this;
    this.analysis.onPageBegin(pageName);
    visit.add(() => this.analysis.onPageEnd(pageName));
    this.analysis.onEvent(EVENT_ID.PAGE_VIEW, { pageName });
    void this.read(this.user.getCurrentLang()).then((list) => {
      if (list && !visit.closed) this.list.set(list);
    });
  }

  protected open({ name, content, url }: ManualEntry, place: ManualPlace): void {
    // The pages of a manual look it up by its place, in the list that was handed over last.
    this.devices.setDeviceManuals(this.list());
    // A single chapter needs no list of chapters. It opens directly at itemIndex 0, even if the
    // entry has a url too.
    if (content.length === 1) {
      this.navigator.navigateForward('/userCenter/product_manual', { ...place, itemIndex: 0 });
    } else if (url) {
      this.navigator.navigateForward('/userCenter/product_spec', {
        title: name,
        url: helpPage(url),
      });
    } else {
      this.navigator.navigateForward('/userCenter/product_manual_list', { ...place });
    }
  }
}
