import { Injectable, inject } from '@angular/core';
import { AsyncSubject } from 'rxjs';
import { LiveReports } from './global-update/live-reports';
import { type OnThings, ThingLoader } from './global-update/thing-loader';
import { WatchReader } from './global-update/watch-reader';
import { WidgetSync } from './global-update/widget-sync';
import { CmdService } from './cmd/cmd.service';
import { UIDataService } from './helper/ui-data.service';
import type { WidgetCard } from './model/widgets';

type Callback = () => void;

/** A command has been silent for longer, so this answer tells of it, too. */
const SAME_LOOK_MS = 2000;

/**
 * Fills the home model: from what the phone has kept, from the cloud, and then from each live report.
 * The folder beside this file has one file for each.
 */
@Injectable({ providedIn: 'root' })
export class GlobalUpdateService {
  private readonly things = inject(ThingLoader);
  private readonly reports = inject(LiveReports);
  private readonly watch = inject(WatchReader);
  private readonly widgets = inject(WidgetSync);
  private readonly cmd = inject(CmdService);
  private readonly uiData = inject(UIDataService);
  private lookedAt = 0;
  private look = new AsyncSubject<void>();

  /** Follows the home's reports from now on, whichever road they come by. */
  init = () => this.reports.init();

  /**
   * Loads the whole state of the home. `hideToast` takes away the caller's waiting notice and always runs,
   * before the others; those don't when the app has gone on to another home in the meantime. `onDone` hears
   * whether the cloud has told the state just now: a kept reply is as good where nothing is shown yet.
   * `onFail` also runs when there is only a kept reply for a home that is shown: that stays as it is, and is
   * asked for again. Where the user has lost the home, "things_error" tells everybody.
   */
  getThingShadowByHttp = (onDone?: OnThings, onFail?: Callback, hideToast?: Callback) =>
    this.things.getThingShadowByHttp(onDone, onFail, hideToast);

  /** Whether the cloud has told the whole state just now. */
  readThings = () => this.things.read();

  /**
   * For a command that nobody has confirmed: the cloud may know more. It doesn't where a gateway is reached
   * beside it, or an installer tries a home out. A row of lights that stay silent is one question.
   */
  lookAtHome = (done: Callback): void => {
    const isLocal = ['ws', 'wss'].includes(this.cmd.model());
    if (isLocal || !this.uiData.isNormalMode()) return done();
    const now = Date.now();
    if (now - this.lookedAt > SAME_LOOK_MS) {
      this.lookedAt = now;
      const look = (this.look = new AsyncSubject());
      const end = () => look.complete();
      this.getThingShadowByHttp(end, end);
    }
    this.look.subscribe({ complete: done });
  };

  /** Whether sirens sound, and the gateway is there; to be asked while no report can tell. */
  renewWatch = () => this.watch.renew();

  /** Starts with the state that the phone has kept. */
  getShadowFromCache = (onDone?: Callback, onFail?: Callback) =>
    this.things.getShadowFromCache(onDone, onFail);

  /** The cards of the home-screen widgets without what no longer exists; they are saved so, too. */
  widgetCompareAndUpdate = (cards: WidgetCard[]): Promise<WidgetCard[]> =>
    this.widgets.widgetCompareAndUpdate(cards);
}
