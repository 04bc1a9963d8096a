/*
 * Takes devices and scenes that no longer exist out of widget cards, and saves the result for the
 * current home. An item counts as gone when it is still missing after a reread of the app's lists,
 * so goneFrom() has to finish before anything is changed. The caller gets the filtered cards
 * without waiting for the save, which triggers the Android widget once it is answered with 200.
 */
import { Injectable, inject } from '@angular/core';
import { HomeService } from '../home.service';
import { DEVICES, HomeKnowledge, type Part } from '../home/home-knowledge';
import { IntelligentService } from '../intelligent.service';
import type { WidgetCard, WidgetChange } from '../model/widgets';
import { UserService } from '../user.service';
import { cardsOf, widgetPlatform } from '../user/widget-cards';

type Kind = 'device' | 'scene';

/** Keeps the home-screen widgets free of what no longer exists. */
@Injectable({ providedIn: 'root' })
export class WidgetSync {
  private readonly knowledge = inject(HomeKnowledge);
  private readonly home = inject(HomeService);
  private readonly scenes = inject(IntelligentService);
  private readonly user = inject(UserService);

  /** The cards without what is gone. */
  async widgetCompareAndUpdate(cards: WidgetCard[]): Promise<WidgetCard[]> {
    const homeId = this.home.getHomeId();
    const config = this.user.currentWidgetsData;
    if (!homeId || config?.homeId !== homeId || !cards.length) return cards;

    const gone = await this.goneFrom(cards);
    const hasDevices = this.knowledge.has(...DEVICES);
    // The home may have changed during the wait. Known devices are reason enough to save even when
    // nothing is gone, as the sensor is brought up to date with them.
    if (homeId !== this.home.getHomeId() || !(gone.size || hasDevices)) return cards;

    // What is shown may be a kept reply, and another phone may have saved since.
    const change: WidgetChange = (stored = config) => {
      // This runs when setWidgetData() calls it, so the home is compared once more; after a change
      // the stored data goes back untouched.
      if (homeId !== this.home.getHomeId()) return stored;
      return {
        ...stored,
        [widgetPlatform()]: { cards: without(gone, cardsOf(stored, homeId)) },
        homeName: this.home.getHomeName(),
        ...(hasDevices && { sensor: this.home.getWidgetSensorDevice(stored.sensor) }),
      };
    };
    this.user.setWidgetData(change, homeId).subscribe((reply) => {
      if (reply?.code === 200) this.user.androidWidgetTrigger();
    });
    return without(gone, cards);
  }

  /** What isn't in the app's lists may be newer than these, so the cloud is asked for it first. */
  private async goneFrom(cards: readonly WidgetCard[]): Promise<ReadonlySet<string>> {
    // The kind is part of each key, so that "device 7" being gone leaves scene 7 in its card.
    const gone = new Set<string>();
    const look = async (kind: Kind, ...parts: Part[]) => {
      const ids = cards.flatMap(({ type, items }) =>
        kindOf(type) === kind ? items.map(({ id }) => String(id)) : [],
      );
      const missing = () => ids.filter((id) => !this.isThere(kind, id));
      // The ids are checked before and after the reread: if 7 and 9 are missing and 9 then turns
      // up, just 7 is gone. Without a successful reread, no item of this kind is removed.
      if (!missing().length || !(await this.knowledge.reread(...parts))) return;
      for (const id of missing()) gone.add(`${kind} ${id}`);
    };
    await Promise.all([look('device', ...DEVICES), look('scene', 'scenes')]);
    return gone;
  }

  private isThere(kind: Kind, id: string): boolean {
    return kind === 'device'
      ? this.home.hasDevice(id)
      : this.scenes.getSceneList().some((scene) => scene.id === id);
  }
}

const kindOf = (cardType: string): Kind => (cardType.includes('device') ? 'device' : 'scene');

const without = (gone: ReadonlySet<string>, cards: readonly WidgetCard[]): WidgetCard[] =>
  cards.map((card) => ({
    ...card,
    items: card.items.filter(({ id }) => !gone.has(`${kindOf(card.type)} ${id}`)),
  }));
