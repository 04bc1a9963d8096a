/*
 * Lets the user fill one widget card and saves it, while subclasses supply the offers and the form
 * of an item. Edits are not made on a copy of the card: each is kept as a function, and the
 * visible items are the stored ones with these functions applied in order. Saving applies the same
 * functions to whatever is stored at that moment, so a card that arrives late or was changed by
 * another phone is kept. A `visit` bounds the waiting message and the return, so neither outlasts
 * the stay on the page.
 */
import { Directive, Injector, type Signal, computed, inject, input, signal } from '@angular/core';
import { Subscription } from 'rxjs';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { HomeService } from '../../../../service/home.service';
import { DEVICES, HomeKnowledge } from '../../../../service/home/home-knowledge';
import type { Result } from '../../../../service/model/result';
import type { WidgetConfig, WidgetItem } from '../../../../service/model/widgets';
import { UserService } from '../../../../service/user.service';
import { cardsOf, widgetPlatform, withCard } from '../../../../service/user/widget-cards';
import { WidgetRefreshService } from '../../../../service/widget-refresh.service';
import { frameByFrame } from '../../../../utils/frame-by-frame';
import { keepFocus } from '../../../../utils/keep-focus';
import type { Visit } from '../../../../utils/visit';
import { VisitedPage } from '../../../share/visited-page';
import { CARD_KINDS, type Offer, isSameItem } from './widget-items';

/**
 * After this time the waiting message gives way to "net_timeout"; the save itself goes on.
 */
const PATIENCE_MS = 10_000;
const RETURN_MS = 1500;

/** Made twice, it changes nothing more: what was saved comes back while the page still stands. */
type ItemsChange = (items: readonly WidgetItem[]) => readonly WidgetItem[];

/** Fills one card of the current home: what is on it, in its order, and what could be. */
@Directive()
export abstract class WidgetPicker extends VisitedPage {
  private readonly discover = inject(DiscoverHelperService);
  private readonly injector = inject(Injector);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly toast = inject(CustomToastService);
  private readonly widgets = inject(WidgetRefreshService);
  protected readonly home = inject(HomeService);
  protected readonly user = inject(UserService);
  /**
   * Fixed when the page is created. `onComplete` compares it with the open home, so that edits for
   * one home are not saved after a change to another.
   */
  private readonly homeId = this.home.getHomeId();
  /** They are made on what is stored, which may still be on its way, or have changed when they are saved. */
  private readonly changes = signal<readonly ItemsChange[]>([]);

  readonly type = input('');

  /** Keys of the "center.widget" texts. */
  protected abstract readonly words: Record<'title' | 'noItems' | 'all' | 'noMore', string>;
  protected abstract readonly offers: Signal<readonly Offer[]>;
  /** The rooms by which the offers are shown, where they have any. */
  protected readonly roomNames: readonly string[] = [];
  readonly activeIndex = signal(0);

  /**
   * Undefined for an unknown type, such as the initial empty text. The capacity is then 0, the
   * card counts as full, and saving ends with 2009.
   */
  private readonly kind = computed(() =>
    CARD_KINDS[widgetPlatform()].find(({ type }) => type === this.type()),
  );
  private readonly capacity = computed(() => this.kind()?.capacity ?? 0);
  /**
   * Computed lazily, so `asItem`, which a subclass sets only after these fields, is there when the
   * value is first read.
   */
  private readonly stored = computed(() => this.itemsIn(this.user.currentWidgetsData));
  readonly items = computed(() => this.changed(this.stored()));
  readonly isFull = computed(() => this.items().length >= this.capacity());
  /**
   * What is on the card leaves the offers, and returns once it is removed.
   */
  readonly equipments = computed(() =>
    this.offers().filter(({ item }) => !this.items().some((each) => isSameItem(item, each))),
  );

  protected readonly drawn = frameByFrame(this.equipments);

  protected abstract readonly asItem: (stored: WidgetItem) => WidgetItem;

  add({ item }: Offer): void {
    const capacity = this.capacity();
    // Presence and room are tested whenever the change is applied, not only now: a stored card
    // that comes later may already have the item or be full.
    this.change((items) => {
      const isThere = items.some((each) => isSameItem(item, each));
      return isThere || items.length >= capacity ? items : [...items, item];
    });
  }

  remove(item: WidgetItem): void {
    this.change((items) => items.filter((each) => !isSameItem(each, item)));
  }

  /** Swaps the item at that place with the next. */
  swap(place: number): void {
    const [moved, next] = this.items().slice(place);
    // The last item has no next one to change places with.
    if (!next) return;
    keepFocus(this.injector);
    // Looks the two up by identity, as their places may differ in the stored card. From A, B the
    // places are 0 and 1, which gives B, A; applied to that, they are 1 and 0, so `to < from` and
    // nothing moves. The same test covers a missing B, whose place is -1.
    this.change((items) => {
      const [from, to] = [moved, next].map((it) => items.findIndex((each) => isSameItem(each, it)));
      return from < 0 || to < from ? items : items.toSpliced(to, 1).toSpliced(from, 0, items[to]);
    });
  }

  onComplete(): void {
    // Held for the callbacks, so that they act on the visit in which "Done" was pressed.
    const { homeId, visit, toast } = this;
    const type = this.kind()?.type;
    if (this.discover.showOfflineMessage()) return;
    if (!type || !homeId || homeId !== this.home.getHomeId()) return toast.showErrorToast(2009);

    const home = { homeId, homeName: this.home.getHomeName() };
    // Another home may be open by then.
    const sensorsOf = (stored?: WidgetConfig) =>
      homeId === this.home.getHomeId() &&
      this.knowledge.has(...DEVICES) && { sensor: this.home.getWidgetSensorDevice(stored?.sensor) };
    // Taken before the save, because the items are computed anew once the stored card is known.
    const chosen = this.items();
    toast.showWaitMessageToast('save');
    // Ending it hides the message and also drops the timer added below. That happens on the
    // answer, on the timeout or when the visit ends, whichever comes first.
    const waiting = new Subscription(() => toast.hideToast());
    visit.add(waiting);
    waiting.add(
      visit.after(PATIENCE_MS, () => {
        waiting.unsubscribe();
        toast.showErrorToast('net_timeout');
      }),
    );
    // Hands over a function instead of a finished card, so the edits are applied to the
    // configuration that is stored at that time. Where `sensorsOf` gives false, spreading it adds
    // nothing.
    this.user
      .setWidgetData(
        (stored) =>
          withCard(
            { type, items: [...this.changed(this.itemsIn(stored))] },
            { ...home, ...sensorsOf(stored) },
          )(stored),
        homeId,
      )
      .subscribe((reply) => {
        waiting.unsubscribe();
        if (reply?.code !== 200) toast.showErrorToast(2009);
        else if (this.hasNoRoomFor(chosen)) toast.showErrorToast('widget_full');
        else this.onSaved(reply, visit);
        // Done after a failure too.
        void this.widgets.refreshWidget();
      });
  }

  /** What was stored has only come with the answer, or from another phone. */
  private hasNoRoomFor(chosen: readonly WidgetItem[]): boolean {
    const items = this.items();
    // A full card alone is no failure. With four stored items and a fifth chosen on a card for
    // four, the fifth is missing afterwards, and that makes it one.
    return this.isFull() && !chosen.every((item) => items.some((each) => isSameItem(item, each)));
  }

  protected onSaved(_: Result, visit: Visit): void {
    this.toast.showSuccessMessageToast('change');
    this.user.androidWidgetTrigger();
    // Runs on the visit, so leaving the page earlier cancels the return.
    visit.after(RETURN_MS, () => {
      // "Done" may have been pressed twice.
      visit.unsubscribe();
      this.onBack();
    });
  }

  private change(change: ItemsChange): void {
    this.changes.update((changes) => [...changes, change]);
  }

  private changed(items: readonly WidgetItem[]): readonly WidgetItem[] {
    // Applies the oldest change first, since a later swap or removal may concern an item that an
    // earlier one added.
    return this.changes().reduce((now, change) => change(now), items);
  }

  private itemsIn(config: WidgetConfig | undefined): readonly WidgetItem[] {
    const card = cardsOf(config, this.homeId).find(({ type }) => type === this.type());
    return card?.items.map(this.asItem) ?? [];
  }
}
