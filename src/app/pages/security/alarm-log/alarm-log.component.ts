/*
 * Reads the security history of the gateway and shows it as a list of alarms set off and lifted.
 * Each load puts the raw records into one signal, from which the shown rows are computed, and sets
 * two states: one for the list, one for the trouble line above it. Entering the page clears the
 * list first, while a reload keeps the old rows until the answer comes.
 */
import { formatDate } from '@angular/common';
import { Component, computed, signal } from '@angular/core';
import { Subscription } from 'rxjs';
import {
  EventListComponent,
  type ListState,
  type ListedEvent,
} from '../../../components/event-list/event-list.component';
import { isFresh } from '../../../service/model/result';
import type { SecurityHistoryRecord } from '../../../service/model/security';
import { formatSecurityRecords } from '../../../service/security/alarm-log';
import { placeText } from '../../../service/security/headlines';
import { ShareModule } from '../../share/share.module';
import { GuardTroubleComponent } from '../parts/guard-trouble.component';
import { SecurityScreen } from '../security-screen';

/** The last alarms of the home, and how each has ended. */
@Component({
  selector: 'app-alarm-log',
  template: `
    <vob-nav-bar [title]="'security.alarm_log.title' | translate" (iconClick)="onBack()" />
    <ion-content class="page">
      <!-- An empty list itself tells how it stands. -->
      @if (state() === 'answered') {
        <app-guard-trouble [page]="this" />
      }
      <app-event-list
        [events]="securityHistory()"
        [state]="state()"
        [endAfter]="8"
        (again)="load()"
      />
    </ion-content>
  `,
  styleUrl: '../_screen.scss',
  imports: [ShareModule, EventListComponent, GuardTroubleComponent],
})
export class AlarmLogComponent extends SecurityScreen {
  /**
   * Starts as the empty subscription, so the first load can unsubscribe like the later ones.
   */
  private question = Subscription.EMPTY;
  private readonly entries = signal<readonly SecurityHistoryRecord[]>([]);

  readonly state = signal<ListState>('loading');
  /**
   * Record times are in seconds and formatDate takes milliseconds, hence the factor: 1700000000
   * becomes 1700000000000.
   */
  readonly securityHistory = computed<ListedEvent[]>(() =>
    formatSecurityRecords(this.entries()).map((run) => ({
      date: formatDate(run.timeStamp * 1000, 'yyyy/M/d HH:mm', 'en'),
      number: run.number,
      ...(run.alarm
        ? {
            text: 'security.alarm_log.triggered',
            detail: this.getRecordTrigger(run),
            icon: 'AudibleAndVisualAlarm',
            isBad: true,
          }
        : {
            text: 'security.alarm_log.lifted',
            detail: this.texts.list('security.alarm_log.lift')[run.reason],
            icon: 'check',
          }),
    })),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.home.clearFromQSInfo();
    this.load();
  }

  protected override onReload(): void {
    this.load(true);
  }

  /** @param isQuiet what is shown stays until there is an answer */
  override load(isQuiet = false): void {
    const serial = this.uiData.getGatewaySerialNO();
    // Without a gateway serial a loud load ends at once as an answered, empty list. A quiet one
    // changes nothing.
    if (!isQuiet) {
      this.entries.set([]);
      this.state.set(serial ? 'loading' : 'answered');
    }
    if (!serial) return;
    // Drops the request still under way, so that a late answer to it can't overwrite a newer one.
    this.question.unsubscribe();
    this.question = this.cloud.geSecurityHistory(serial).subscribe((reply) => {
      // A reply with another code leaves the rows as they were; a 200 without a result empties
      // them.
      if (reply?.code === 200) this.entries.set(reply.body?.result ?? []);
      const isRead = isFresh(reply);
      this.reading.set(isRead ? 'fresh' : 'failed');
      // A failed read with older rows still counts as answered: the rows stay, and the trouble
      // line tells of the failure. With no rows the list itself shows it.
      this.state.set(isRead || this.entries().length ? 'answered' : 'failed');
    });
    this.visit.add(this.question);
  }

  /** A device that has left the home is named as it was then. */
  private getRecordTrigger({ id, trigger }: SecurityHistoryRecord): string {
    // A device still in the home gets its present room and name. Otherwise the place comes from
    // the trigger kept in the record, and an empty trigger is passed on as it is.
    const device = this.uiData.getDeviceById(id);
    if (device) return `${placeText(this.uiData.getDeviceRoomName(id))} ${device.name ?? ''}`;
    return trigger && placeText(this.uiData.getFormatRoomName(trigger));
  }
}
