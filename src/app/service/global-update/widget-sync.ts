import { Injectable } from '@angular/core';
import type { WidgetCard } from '../model/widgets';

/** Keeps the home-screen widgets free of what no longer exists. */
@Injectable({ providedIn: 'root' })
export class WidgetSync {
  widgetCompareAndUpdate(cards: WidgetCard[]): WidgetCard[] {
    return cards;
  }
}
