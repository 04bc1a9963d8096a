import { Directive, type Signal, computed, inject, input, signal } from '@angular/core';
import { Subscription } from 'rxjs';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { HomeService } from '../../../../service/home.service';
import type { Result } from '../../../../service/model/result';
import type { WidgetItem } from '../../../../service/model/widgets';
import { UserService } from '../../../../service/user.service';
import { cardsOf, widgetPlatform, withCard } from '../../../../service/user/widget-cards';
import { WidgetRefreshService } from '../../../../service/widget-refresh.service';
import type { Visit } from '../../../../utils/visit';
import { VisitedPage } from '../../../share/visited-page';
import { CARD_KINDS, type Offer, isSameItem } from './widget-items';

const PATIENCE_MS = 10_000;
const RETURN_MS = 1500;

/** Fills one card of the current home: what is on it, in its order, and what could be. */
@Directive()
export abstract class WidgetPicker extends VisitedPage {
  private readonly discover = inject(DiscoverHelperService);
  private readonly toast = inject(CustomToastService);
  private readonly widgets = inject(WidgetRefreshService);
  protected readonly home = inject(HomeService);
  protected readonly user = inject(UserService);
  private readonly homeId = this.home.getHomeId();
  /** Until the first change the page follows what is stored, which may still be on its way. */
  private readonly edited = signal<WidgetItem[] | undefined>(undefined);

  readonly type = input('');

  /** Keys of the "center.widget" texts. */
  protected abstract readonly words: Record<'title' | 'noItems' | 'all' | 'noMore', string>;
  protected abstract readonly offers: Signal<readonly Offer[]>;
  /** The rooms by which the offers are shown, where they have any. */
  protected readonly roomNames: readonly string[] = [];
  readonly activeIndex = signal(0);

  private readonly kind = computed(() =>
    CARD_KINDS[widgetPlatform()].find(({ type }) => type === this.type()),
  );
  readonly items = computed(() => this.edited() ?? this.storedItems());
  readonly isFull = computed(() => this.items().length >= (this.kind()?.capacity ?? 0));
  readonly equipments = computed(() =>
    this.offers().filter(({ item }) => !this.items().some((each) => isSameItem(item, each))),
  );

  protected abstract readonly asItem: (stored: WidgetItem) => WidgetItem;

  add({ item }: Offer): void {
    if (this.isFull() || this.items().some((each) => isSameItem(item, each))) return;
    this.edited.set([...this.items(), item]);
  }

  remove(item: WidgetItem): void {
    this.edited.set(this.items().filter((each) => !isSameItem(each, item)));
  }

  /** Swaps the item at that place with the next. */
  swap(place: number): void {
    const items = [...this.items()];
    items.splice(place, 0, ...items.splice(place + 1, 1));
    this.edited.set(items);
  }

  onComplete(): void {
    const { homeId, visit, toast } = this;
    const type = this.kind()?.type;
    if (this.discover.showOfflineMessage()) return;
    if (!type || !homeId || homeId !== this.home.getHomeId()) return toast.showErrorToast(2009);

    const home = {
      homeId,
      homeName: this.home.getHomeName(),
      sensor: this.home.getWidgetSensorDevice(),
    };
    const edited = this.edited();
    toast.showWaitMessageToast('save');
    const waiting = new Subscription(() => toast.hideToast());
    visit.add(waiting);
    waiting.add(
      visit.after(PATIENCE_MS, () => {
        waiting.unsubscribe();
        toast.showErrorToast('net_timeout');
      }),
    );
    this.user
      .setWidgetData((stored) => {
        // Who has changed nothing may have seen nothing: the card then stays as the cloud has it.
        const items = edited ?? cardsOf(stored, homeId).find((card) => card.type === type)?.items;
        return withCard({ type, items: items ?? [] }, home)(stored);
      }, homeId)
      .subscribe((reply) => {
        waiting.unsubscribe();
        if (reply?.code === 200) this.onSaved(reply, visit);
        else toast.showErrorToast(2009);
        void this.widgets.refreshWidget();
      });
  }

  protected onSaved(_: Result, visit: Visit): void {
    this.toast.showSuccessMessageToast('change');
    this.user.androidWidgetTrigger();
    visit.after(RETURN_MS, () => {
      // "Done" may have been pressed twice.
      visit.unsubscribe();
      this.onBack();
    });
  }

  private storedItems(): WidgetItem[] {
    const cards = cardsOf(this.user.currentWidgetsData, this.homeId);
    const items = cards.find(({ type }) => type === this.type())?.items ?? [];
    return items.map(this.asItem);
  }
}
