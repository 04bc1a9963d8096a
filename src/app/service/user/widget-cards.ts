import { phoneKind } from '../../platform/phone';
import type { WidgetCard, WidgetChange, WidgetConfig } from '../model/widgets';

/** Android and iOS have cards of their own. Those of the other one travel along unchanged. */
export const widgetPlatform = (): 'ios' | 'android_os' =>
  phoneKind() === 'ios' ? 'ios' : 'android_os';

/** This platform's cards, if the record is that home's. */
export const cardsOf = (config: WidgetConfig | undefined, homeId: string | null): WidgetCard[] =>
  config?.homeId === homeId ? config[widgetPlatform()].cards : [];

/** Puts the card in place of the one of its type, and leaves all others. */
export const withCard =
  (card: WidgetCard, home: Pick<WidgetConfig, 'homeId' | 'homeName' | 'sensor'>): WidgetChange =>
  (stored) => {
    const cards = [...cardsOf(stored, home.homeId)];
    const place = cards.findIndex(({ type }) => type === card.type);
    cards[place < 0 ? cards.length : place] = card;
    return {
      ios: { cards: [] },
      android_os: { cards: [] },
      ...(stored?.homeId === home.homeId && stored),
      ...home,
      [widgetPlatform()]: { cards },
    };
  };
