/*
 * Shows what a sensor reports now and what it noticed before, and silences its alarm. The present
 * is derived from the device's payload; the history is asked of the cloud on entry, on a retry,
 * and when a report or a reload hints at news. Answers land in `records`, from which the rows are
 * folded, while `state` tells the list how the last request went. The subscription to the history
 * belongs to `visit`, so the base class's entry hook runs before it is made.
 */
import { formatDate } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import {
  Observable,
  Subject,
  debounceTime,
  distinctUntilChanged,
  filter,
  map,
  merge,
  of,
  skip,
  startWith,
  switchMap,
  tap,
} from 'rxjs';
import {
  EventListComponent,
  type ListState,
  type ListedEvent,
} from '../../../components/event-list/event-list.component';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { actionText, isDanger } from '../../../service/device/sensor-words';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { GlobalService } from '../../../service/helper/global.service';
import { MessageService } from '../../../service/helper/message.service';
import type { ReplyEvent } from '../../../service/model/reply-event';
import { isFresh } from '../../../service/model/result';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { DevicePanel } from '../panel-frame/device-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import { type SensorRecord, formatSensorActions } from './sensor-actions';
import { SensorFaceComponent } from './sensor-face.component';

const HISTORY_MS = 1000;

/** A sensor that watches for something: what it has noticed, and the button that silences it. */
@Component({
  selector: 'app-pir-sensor',
  templateUrl: './pir-sensor.component.html',
  styleUrl: './pir-sensor.component.scss',
  host: { '[class.security-alarm]': '!!alarm()' },
  imports: [ShareModule, PanelFrameComponent, EventListComponent, SensorFaceComponent],
})
export class PirSensorComponent extends DevicePanel {
  private readonly api = inject(CmdApiService);
  private readonly bus = inject(EventBusService);
  private readonly cloud = inject(HttpApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly global = inject(GlobalService);
  private readonly messages = inject(MessageService).getMessage();
  private readonly toast = inject(CustomToastService);
  private readonly records = signal<readonly SensorRecord[]>([]);
  /**
   * Each emission asks for the history once more.
   */
  protected readonly again = new Subject<void>();

  readonly state = signal<ListState>('loading');
  readonly isSilencing = signal(false);
  /**
   * Read as a flag and not as a charge: 1 is low, 0 is not, and a missing value becomes NaN, which
   * is not low either.
   */
  readonly isLowBattery = computed(() => !!Number(this.device().payload?.batteryLevel));
  readonly isSounding = computed(() => numberOf(this.device().payload?.SilentFlag) === 0);
  /** What is wrong just now, as a key of the texts. Smoke that was silenced is still smoke. */
  readonly alarm = computed(() => {
    // Danger comes before the siren, so a sensor that is both tripped and sounding names its
    // danger, and the general text is left for a siren without one.
    const { type, payload } = this.device();
    const firstAlarm = numberOf(payload?.firstAlarm);
    if (isDanger(type, firstAlarm)) return actionText(type, { firstAlarm });
    return this.isSounding() ? 'device.alarm' : '';
  });
  readonly sensorActions = computed<ListedEvent[]>(() => {
    const { type } = this.device();
    // The newest row has place 0. An alarm row is marked bad only there and only while an alarm
    // lasts, so older ones look settled; a fall stays marked at any place.
    return formatSensorActions(type, this.records()).map((action, place) => ({
      text: actionText(type, action),
      date: formatDate(action.time, 'yyyy-MM-dd HH:mm:ss', 'en'),
      number: action.number,
      isBad:
        isDanger(type, action.firstAlarm) &&
        (type === 'FallDetector' || (place === 0 && !!this.alarm())),
    }));
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Ionic can keep a page between visits, so the flag of an earlier one is cleared.
    this.isSilencing.set(false);
    this.setSensorActions();
  }

  /** Nothing is asked first: who stands beside a siren wants it tried. */
  clearAlarm(): void {
    const { id, type } = this.device();
    this.isSilencing.set(true);
    this.commands.confirm(this.visit, {
      // Three things can settle the command: the gateway's consent, its refusal, or a report after
      // which the siren no longer sounds.
      send: () => this.api.controlDevicePayload(id, type, { Silence: 1 }),
      effect: merge(
        this.consentOf(id),
        this.commands.refusalOf(id),
        this.reports.pipe(filter(() => !this.isSounding())),
      ),
      notice: false,
      done: () => {
        this.isSilencing.set(false);
        if (type !== 'WaterDetector') return;
        this.toast.showAlertMessage('clearAlarm_WaterDetector', undefined, 'alert.get_it');
      },
      failed: () => this.isSilencing.set(false),
    });
  }

  private setSensorActions(): void {
    this.records.set([]);
    this.state.set('loading');
    const serial = this.device().gateway ?? this.uiData.getGatewaySerialNO() ?? '';
    // Only a plain `false` skips the request; a network state not yet known still asks. The null
    // that stands for no answer leaves the rows as they are.
    const ask = () =>
      this.global.isNetworkAvailable() === false
        ? of(null)
        : this.cloud.getPirHistory(serial, this.deviceId());
    // Only a retry goes back to "loading". News refreshes the list without hiding it.
    const retries = this.again.pipe(tap(() => this.state.set('loading')));
    // The first value asks at once. With `switchMap`, a newer request drops the one still running,
    // so a late answer can't overwrite a fresher one.
    this.visit.add(
      merge(of(0), retries, this.news())
        .pipe(switchMap(ask))
        .subscribe((reply) => {
          if (reply?.code === 200) this.records.set(reply.body.result);
          this.state.set(isFresh(reply) ? 'answered' : 'failed');
        }),
    );
  }

  /** It has noticed something, or may have while the phone slept. The cloud needs a moment to take that in. */
  private news(): Observable<unknown> {
    const alarm = () => this.device().payload?.firstAlarm;
    // The reports are those of all devices, so only a changed alarm value of this one counts. With
    // 0 at the start, reports that leave it at 0, 1 and 1 yield a single trip; `skip` drops the
    // starting value.
    const trips = this.reports.pipe(
      map(alarm),
      startWith(alarm()),
      distinctUntilChanged(),
      skip(1),
    );
    const reloads = this.messages.pipe(filter(({ action }) => action === 'things_update'));
    // Trips at 0 and 400 ms lead to one request, at 1400 ms.
    return merge(trips, reloads).pipe(debounceTime(HISTORY_MS));
  }

  /** The gateway's yes to a command for this device. */
  private consentOf(deviceId: string): Observable<void> {
    // What the bus returns is the teardown, so the listener goes when the command's wait ends.
    return new Observable((receiver) =>
      this.bus.subscribe(CmdMgrEvent.DeviceCtrlRsp, ({ data: { error, id } }: ReplyEvent) => {
        if (id === deviceId && error === 0) receiver.next();
      }),
    );
  }
}
