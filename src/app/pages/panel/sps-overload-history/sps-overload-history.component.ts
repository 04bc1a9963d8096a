/*
 * Shows the overload records of one socket as a list of events. `load` chooses the way: without a
 * network it fails at once, with a known device it asks the cloud, and otherwise it waits until
 * the home has the device or counts it as gone. A reload of the home asks quietly while the device
 * is known and the list is answered, and else begins again with `load`. Events already on screen
 * are replaced only by a fresh reply.
 */
import { Component, Injector, computed, inject, signal, input } from '@angular/core';
import { Subscription } from 'rxjs';
import {
  EventListComponent,
  type ListState,
  type ListedEvent,
} from '../../../components/event-list/event-list.component';
import { HttpApiService } from '../../../service/api/http-api.service';
import { GlobalService } from '../../../service/helper/global.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { DEVICES, HomeKnowledge } from '../../../service/home/home-knowledge';
import { isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import { once } from '../../../utils/once';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';

/**
 * The most records that become events; they are the first of the reply, in its order.
 */
const MOST = 50;

/**
 * Partial, so that a kind of alarm missing here is typed as undefined and `listed` has to supply
 * another text.
 */
const ALARM_TYPES: Readonly<Partial<Record<string, string>>> = {
  underVoltage: 'gateway_manage.underVoltage',
  overVoltage: 'gateway_manage.voltage',
  overCurrent: 'gateway_manage.electricCurrent',
  power: 'gateway_manage.power',
};

/** The first that a record has is shown. */
const MEASURES = [
  { field: 'alarmPower', text: 'gateway_manage.power_rms', unit: 'W' },
  { field: 'alarmElectricCurrent', text: 'gateway_manage.current_rms', unit: 'A' },
  { field: 'alarmVoltage', text: 'gateway_manage.voltage_rms', unit: 'V' },
] as const;

/**
 * The numeric fields are taken from MEASURES, so a measure added there joins this type by itself.
 */
type Overload = Record<'alarmType' | 'overloadDate', string> &
  Record<(typeof MEASURES)[number]['field'], number>;

/** When a socket has protected itself, and from what. */
@Component({
  selector: 'app-sps-overload-history',
  template: `
    <vob-nav-bar [title]="device()?.name" [roomId]="roomId()" (iconClick)="onBack()" />
    <ion-content class="page">
      <app-event-list
        label="gateway_manage.overload_protection"
        [events]="historys()"
        [state]="state()"
        (again)="load()"
      />
    </ion-content>
  `,
  styles: 'ion-content { --padding-top: var(--space-3); }',
  imports: [ShareModule, EventListComponent],
})
export class SPSOverloadHistoryComponent extends VisitedPage {
  private readonly cloud = inject(HttpApiService);
  private readonly global = inject(GlobalService);
  private readonly injector = inject(Injector);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);
  private question = Subscription.EMPTY;

  readonly id = input('');
  /** "welcome" when a notice has started the app. */
  readonly from = input<string>();

  readonly device = computed(() => this.uiData.getDeviceById(this.id()));
  readonly roomId = computed(() => this.uiData.getDeviceRoomId(this.id()));
  readonly historys = signal<ListedEvent[]>([]);
  readonly state = signal<ListState>('loading');

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Emptied so that events of an earlier visit don't pass for this one's; with an empty list,
    // the next reply is taken whether it is fresh or not.
    this.historys.set([]);
    this.load();
    this.visit.add(
      this.knowledge.reloaded.subscribe(() =>
        this.device() && this.state() === 'answered' ? this.getOverloadHistory() : this.load(),
      ),
    );
  }

  protected load(): void {
    // Only an explicit `false` ends it here; any other value lets the question go out.
    if (this.global.isNetworkAvailable() === false) return this.state.set('failed');
    this.state.set('loading');
    if (this.device()) this.getOverloadHistory();
    else this.awaitDevice();
  }

  override onBack(): void {
    if (this.from() === 'welcome') this.navigator.navigateRoot('/myHome', { from: 'welcome' });
    else super.onBack();
  }

  /** A notice may be of a socket that another phone has just added. */
  private awaitDevice(): void {
    // Held as it is now, so that the check below concerns the visit that began the wait, even if
    // `this.visit` is another by then.
    const { visit } = this;
    const isDecided = () => !!this.device() || this.uiData.isGone(this.id(), ...DEVICES);
    once(this.injector, isDecided, () => {
      if (visit.closed) return;
      // A socket that is gone ends in 'answered', not in 'failed': there is nothing left to ask
      // for.
      if (this.device()) this.getOverloadHistory();
      else this.state.set('answered');
    });
  }

  private getOverloadHistory(): void {
    // Two open questions could be answered in the wrong order, so the earlier one is given up.
    this.question.unsubscribe();
    this.question = this.cloud.getSpsOverloadHistory(this.id()).subscribe((reply) => {
      // What is shown gives way to a new answer only.
      if (isFresh(reply) || !this.historys().length) {
        // A reply without code 200 gets here only while the list is empty or if it counts as
        // fresh, and gives no records.
        const records = reply?.code === 200 ? reply.body.result.slice(0, MOST) : [];
        this.historys.set(records.map((record) => this.listed(record)));
      }
      // The state follows the reply even where the list was left alone. After one that isn't
      // fresh, the old events stay but the state is 'failed', so the next reload goes through
      // `load` instead of asking quietly.
      this.state.set(isFresh(reply) ? 'answered' : 'failed');
    });
    this.visit.add(this.question);
  }

  private listed(record: Overload): ListedEvent {
    // An empty type counts as `power`; a type that the table lacks gets the general alarm text.
    const what = this.texts.get(ALARM_TYPES[record.alarmType || 'power'] ?? 'device.alarm');
    // A 0 is passed over like a missing field: with power 0, current 0 and voltage 251, the
    // voltage is shown.
    const measure = MEASURES.find(({ field }) => record[field]);
    const value =
      measure && `，${this.texts.get(measure.text)}：${record[measure.field]}${measure.unit}`;
    // Without a measure, `value` is undefined and the text names the alarm alone.
    return {
      subject: this.device()?.name,
      text: what + (value ?? ''),
      date: record.overloadDate.replace('T', ' '),
    };
  }
}
