/*
 * Shows the cards that the phone's platform offers, each with its stored items, and leads to the
 * picker for a card. On entering, the stored cards are shown first and then replaced by the result
 * of a comparison, as long as the visit lasts. The choice between devices and scenes hangs on the
 * card's type throughout.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ask } from '../../../../platform/phone';
import { openSettings } from '../../../../platform/settings';
import { GlobalUpdateService } from '../../../../service/global-update.service';
import { HomeService } from '../../../../service/home.service';
import { LaunchTarget } from '../../../../service/home/launch-target';
import type { WidgetCard, WidgetCardType } from '../../../../service/model/widgets';
import { UserService } from '../../../../service/user.service';
import { widgetPlatform } from '../../../../service/user/widget-cards';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';
import { ItemTileComponent } from './item-tile.component';
import { CARD_KINDS, deviceItem, sceneItem } from './widget-items';

const TIPS = {
  android_os: ['android_tip_1', 'android_tip_2'],
  ios: ['ios_tip_1', 'ios_tip_2', 'ios_tip_3'],
};

/**
 * True for "android_device_1" and "ios_device", false for "android_scene_1" and "ios_scene".
 */
const holdsDevices = (type: WidgetCardType) => type.includes('device');

/** The phone's home-screen widgets, as they are filled for the current home. */
@Component({
  selector: 'app-widgets',
  templateUrl: './widgets.component.html',
  styleUrl: './widgets.component.scss',
  imports: [ShareModule, ItemTileComponent],
})
export class WidgetsComponent extends VisitedPage {
  private readonly home = inject(HomeService);
  private readonly launch = inject(LaunchTarget);
  private readonly updates = inject(GlobalUpdateService);
  private readonly user = inject(UserService);
  private readonly stored = signal<WidgetCard[]>([]);

  readonly currentOs = widgetPlatform();
  protected readonly tips = TIPS[this.currentOs];
  readonly homeName = computed(() => this.home.getHomeName());
  /**
   * Starts from the platform's kinds, not from what is stored, so a card that was never filled
   * still appears, with no items.
   */
  readonly cards = computed(() =>
    CARD_KINDS[this.currentOs].map(({ type, heading }) => {
      const items = this.stored().find((card) => card.type === type)?.items ?? [];
      return { type, heading, items: items.map(holdsDevices(type) ? deviceItem : sceneItem) };
    }),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const { visit } = this;
    // Both answers can arrive after the page was left; a closed visit then keeps them from
    // changing `stored`.
    const show = (cards: WidgetCard[]) => visit.closed || this.stored.set(cards);
    this.user.getWidgetData(this.home.getHomeId() ?? '', (cards) => {
      show(cards);
      // Skipped after leaving, so no comparison starts for a page that nobody sees.
      if (!visit.closed) void this.updates.widgetCompareAndUpdate(cards).then(show);
    });
    this.launch.fromQuickStart = false;
  }

  onSet(type: WidgetCardType): void {
    const picker = holdsDevices(type)
      ? '/userCenter/widget_detail'
      : '/userCenter/widget_scene_detail';
    // The picker finds its kind and capacity by this type.
    this.navigator.navigateForward(picker, { type });
  }

  onOpenSettings(): void {
    // Goes through `ask` here, and no result is waited for.
    ask(() => openSettings('app'));
  }
}
