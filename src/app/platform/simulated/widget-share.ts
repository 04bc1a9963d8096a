/*
 * Keeps the widgets' entries as one JSON text in the session storage, so they outlive a reload but
 * not the tab.
 */
import type { WidgetShare, WidgetSharePlugin } from '../widget-share';

const KEY = 'phone.widgets';
const stored = () => JSON.parse(sessionStorage.getItem(KEY) ?? '{}') as Partial<WidgetShare>;

export class SimulatedWidgetShare implements WidgetSharePlugin {
  async read(): Promise<{ share: Partial<WidgetShare> }> {
    return { share: stored() };
  }

  async write({ share }: { share: Partial<WidgetShare> }): Promise<void> {
    // The new entries are spread last, so they win over stored ones of the same name.
    sessionStorage.setItem(KEY, JSON.stringify({ ...stored(), ...share }));
  }
}
