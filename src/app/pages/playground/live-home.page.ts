/*
 * Opens the current home, counts its devices, shows the latest change and measures the cost of
 * reports. Entering loads the home and then starts the update and discovery services; leaving ends
 * the subscriptions and stops the discovery. Messages merely record what changed, and a timer
 * paints it. The measurement publishes made-up shadow reports on the same event bus that the app
 * uses, so whatever listens there handles them.
 */
import { Component, inject, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { CmdShadowEvent } from '../../service/event/cmd-events';
import { EventBusService } from '../../service/event/event-bus.service';
import { GlobalUpdateService } from '../../service/global-update.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { type AppMessage, MessageService } from '../../service/helper/message.service';
import { HomeService } from '../../service/home.service';
import type { DeviceRecord } from '../../service/model/device';
import type { ReplyEvent } from '../../service/model/reply-event';
import { Visit } from '../../utils/visit';
import { ShareModule } from '../share/share.module';

/**
 * A measurement publishes 20 rounds of 500 reports, 10,000 in all, and keeps the quickest round.
 */
const ROUNDS = 20;
const REPORTS = 500;

/** The home of whoever is signed in as its model follows it, and what a report costs. */
@Component({
  selector: 'app-live-home',
  template: `
    <ion-content>
      <section>
        <h1>{{ devices() }} devices</h1>
        <output>{{ change() }}</output>
        <button type="button" (click)="measure()">measure</button>
        <output>{{ cost() }}</output>
      </section>
    </ion-content>
  `,
  styleUrl: './playground.page.scss',
  imports: [ShareModule],
})
export class LiveHomePage implements ViewWillEnter, ViewWillLeave {
  private readonly bus = inject(EventBusService);
  private readonly home = inject(HomeService);
  private readonly manager = inject(DiscoverHelperService);
  private readonly messages = inject(MessageService);
  private readonly updates = inject(GlobalUpdateService);
  private visit = new Visit();
  /**
   * Holds just the newest change. Several that arrive within one 250 ms interval overwrite one
   * another, and the last is painted.
   */
  private changed?: DeviceRecord;

  protected readonly devices = signal(0);
  protected readonly change = signal('');
  protected readonly cost = signal('');

  ionViewWillEnter(): void {
    this.visit = new Visit();
    this.visit.add(this.messages.getMessage().subscribe((message) => this.onMessage(message)));
    // Painting each change would cost far more than following it.
    this.visit.every(250, () => this.showChange());
    // These calls wait for the callback because they need the id of the home, which is read there.
    this.home.initCurrentHome(() => {
      const homeId = this.home.getHomeId()!;
      this.home.updateRoomsFromCloud(homeId);
      this.updates.init();
      this.manager.init(homeId);
    });
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
    this.manager.stop();
  }

  protected measure(): void {
    const rounds = Array.from({ length: ROUNDS }, () => this.follow(REPORTS));
    // The others were held up by something else.
    this.cost.set(`${Math.min(...rounds).toFixed(1)} ms for 1000 reports`);
  }

  /** Has switches report themselves, and tells how many milliseconds 1000 reports take. */
  private follow(reports: number): number {
    // The home needs at least one such switch, because the index below is taken modulo their
    // number.
    const switches = this.home.getDevices().filter(({ type }) => type === 'Switch_1gang');
    const start = performance.now();
    for (let report = 0; report < reports; report++) {
      // The reports go round the switches. With three of them, reports 0 to 5 reach switches 0, 1,
      // 2, 0, 1, 2 with status 0, 1, 0, 1, 0, 1, so each switch sees its value change.
      const { id, gateway } = switches[report % switches.length];
      const devices = { [id]: { payload: { status: { 1: report % 2 } } } };
      const data = { topic: '', state: { reported: { devices } } };
      const event: ReplyEvent = { gatewayType: 'gateway', gateway, data };
      this.bus.publish(CmdShadowEvent.UpdateAccepted, event);
    }
    // Scales the round to 1000 reports: 25 ms for 500 gives 50. Work that a listener puts off
    // until after publish returns is not in the figure.
    return ((performance.now() - start) / reports) * 1000;
  }

  private showChange(): void {
    const { id, payload } = this.changed ?? {};
    // Nothing is painted before the first change. Later ticks without a new one set the same
    // string, which a signal does not pass on as a change.
    if (id) this.change.set(`${id} ${JSON.stringify(payload?.status)}`);
  }

  private onMessage({ action, device }: AppMessage): void {
    if (action === 'things_update') this.devices.set(this.home.getDevices().length);
    if (action === 'update_device') this.changed = device;
  }
}
