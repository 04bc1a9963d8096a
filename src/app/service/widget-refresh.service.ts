import { Injectable, inject } from '@angular/core';
import { isPhone } from '../platform/phone';
import { widgetRefresh } from '../platform/widget-refresh';
import { LogService } from './log.service';

/** The home-screen widgets show what the app last told the phone; this has them look again. */
@Injectable({ providedIn: 'root' })
export class WidgetRefreshService {
  private readonly log = inject(LogService);

  /** Nobody needs to wait for it, or to catch its failure. In a browser it never settles. */
  refreshWidget(): Promise<void> {
    if (!isPhone()) return new Promise(() => undefined);
    const refreshed = widgetRefresh.refresh();
    refreshed.catch((error: unknown) => this.log.warn('WidgetRefreshService refreshWidget', error));
    return refreshed;
  }
}
