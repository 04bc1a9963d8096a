import { Injectable, inject } from '@angular/core';
import { HomeService } from '../home.service';
import { DEVICES, HomeKnowledge } from '../home/home-knowledge';
import { HOME_MODEL } from '../home/home-model.token';
import { IntelligentService } from '../intelligent.service';
import type { WidgetCard, WidgetChange } from '../model/widgets';
import { UserService } from '../user.service';
import { cardsOf, widgetPlatform } from '../user/widget-cards';

/** Keeps the home-screen widgets free of what no longer exists. */
@Injectable({ providedIn: 'root' })
export class WidgetSync {
  private readonly knowledge = inject(HomeKnowledge);
  private readonly model = inject(HOME_MODEL);
  private readonly home = inject(HomeService);
  private readonly scenes = inject(IntelligentService);
  private readonly user = inject(UserService);

  widgetCompareAndUpdate(cards: WidgetCard[]): WidgetCard[] {
    const homeId = this.home.getHomeId();
    const config = this.user.currentWidgetsData;
    if (!homeId || config?.homeId !== homeId || !cards.length) return cards;

    const left = this.withoutGone(homeId, cards);
    const isPruned = left.some(({ items }, place) => items.length < cards[place].items.length);
    if (!isPruned && !this.knowledge.has(...DEVICES)) return cards;

    // What is shown may be a kept reply, and another phone may have saved since.
    const change: WidgetChange = (stored = config) => {
      if (homeId !== this.home.getHomeId()) return stored;
      return {
        ...stored,
        [widgetPlatform()]: { cards: this.withoutGone(homeId, cardsOf(stored, homeId)) },
        homeName: this.home.getHomeName(),
        ...(this.knowledge.has(...DEVICES) && { sensor: this.home.getWidgetSensorDevice() }),
      };
    };
    this.user.setWidgetData(change, homeId).subscribe((reply) => {
      if (reply?.code === 200) this.user.androidWidgetTrigger();
    });
    return left;
  }

  /** Only what the cloud has told completely can say that something is gone. */
  private withoutGone(homeId: string, cards: WidgetCard[]): WidgetCard[] {
    const scenes =
      this.knowledge.has('scenes') && new Set(this.scenes.getSceneList().map(({ id }) => id));
    const isWhole = this.knowledge.has(...DEVICES);
    const isThere = (type: string, id: string) =>
      type.includes('device')
        ? !isWhole || !!this.model.view.device(id)
        : !scenes || scenes.has(id);
    return cards.map((card) => ({
      ...card,
      items: card.items.filter(({ id }) => isThere(card.type, String(id))),
    }));
  }
}
