import { phoneKind } from '../../platform/phone';
import type { NewIds } from '../model/device';
import type { WidgetCard, WidgetChange, WidgetConfig } from '../model/widgets';

/** Android and iOS have cards of their own. Those of the other one travel along unchanged. */
export const widgetPlatform = (): 'ios' | 'android_os' =>
  phoneKind() === 'ios' ? 'ios' : 'android_os';

/** This platform's cards, if the record is that home's. */
export const cardsOf = (config: WidgetConfig | undefined, homeId: string | null): WidgetCard[] =>
  config?.homeId === homeId ? config[widgetPlatform()].cards : [];

/** Puts the card in place of the one of its type, and leaves all others. */
export const withCard =
  (card: WidgetCard, home: Partial<WidgetConfig> & { homeId: string }): WidgetChange =>
  (stored) => {
    const cards = [...cardsOf(stored, home.homeId)];
    const place = cards.findIndex(({ type }) => type === card.type);
    cards[place < 0 ? cards.length : place] = card;
    return {
      ios: { cards: [] },
      android_os: { cards: [] },
      sensor: [],
      ...(stored?.homeId === home.homeId && stored),
      ...home,
      [widgetPlatform()]: { cards },
    };
  };

/** On both platforms, the keys of devices that have other ids now. */
export const withDeviceIds =
  (ids: NewIds): WidgetChange =>
  (stored) => {
    const follow = ({ cards }: WidgetConfig['ios']) => ({
      cards: cards.map((card) => ({
        ...card,
        items: card.items.map((item) => ({ ...item, id: ids.get(String(item.id)) ?? item.id })),
      })),
    });
    const isKey = (config: WidgetConfig) =>
      [...config.ios.cards, ...config.android_os.cards].some(({ items }) =>
        items.some(({ id }) => ids.has(String(id))),
      );
    if (!stored || !isKey(stored)) return stored;
    return { ...stored, ios: follow(stored.ios), android_os: follow(stored.android_os) };
  };
