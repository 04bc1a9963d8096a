import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  afterRenderEffect,
  computed,
  inject,
  viewChild,
} from '@angular/core';
import { type Observable, ignoreElements, merge, takeUntil, tap, timer } from 'rxjs';
import { IconComponent } from '../../components/icon/icon.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { HttpApiService } from '../../service/api/http-api.service';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../service/cmd/confirm-command.service';
import { alarmHeadline } from '../../service/device/sensor-words';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeService } from '../../service/home.service';
import { SecurityService } from '../../service/security.service';
import { GuardState } from '../../service/security/guard-state';
import { placeText, timeText } from '../../service/security/headlines';
import { HomeAlarm } from '../../service/security/home-alarm';
import { HomeGuard } from '../../service/security/home-guard';
import { justChanged } from '../../utils/just-changed';
import { Visit } from '../../utils/visit';

/** By then a home that has heard the stop has told so. */
const STOP_MS = 10_000;
/** After that, the cloud has so long to say whether the alarm goes on. */
const ASK_MS = 5_000;
/** Nobody reads and taps faster: such a tap was meant for what the alarm has covered, or for another one. */
const SURPRISE_MS = 400;
/** When the alarm goes, the same finger must not hit what lay under it. */
const AFTERMATH_MS = 1000;

/** The phone's back button: the toolkit's alerts take 100. */
const BACK_BUTTON_PRIORITY = 1000;

type BackButtonEvent = CustomEvent<{ register(priority: number, handler: () => void): void }>;

/**
 * Lies over all there is while the home is in alarm, and stops it. A modal element of the browser's own is
 * above every layer, alert and full screen, and nothing else can be touched.
 */
@Component({
  selector: 'alarm-dialog',
  templateUrl: './alarm-dialog.component.html',
  styleUrl: './alarm-dialog.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '(document:ionBackButton)': 'onBackButton($event)' },
})
export class AlarmDialogComponent {
  private readonly alarm = inject(HomeAlarm);
  private readonly cloud = inject(HttpApiService);
  private readonly commands = inject(CmdApiService);
  private readonly confirm = inject(ConfirmCommandService);
  private readonly guard = inject(HomeGuard);
  private readonly guardState = inject(GuardState);
  private readonly home = inject(HomeService);
  private readonly security = inject(SecurityService);
  private readonly uiData = inject(UIDataService);
  private readonly frame = viewChild.required<ElementRef<HTMLDialogElement>>('frame');
  private stopping = new Visit();

  /** One or none. Each alarm has buttons of its own: a tap that began on another one's does nothing. */
  protected readonly shown = computed(() => {
    const alarm = this.alarm.open();
    if (!alarm) return [];
    const devices = alarm.sources.flatMap((id) => this.uiData.getDeviceById(id) ?? []);
    const lines = devices.map(({ id, name }) => {
      const room = placeText(this.uiData.getDeviceRoomName(id));
      return { id, name, room };
    });
    return [{ key: alarm.key, headline: alarmHeadline(devices[0]?.type), lines }];
  });
  /** When the home has told of it, if nobody can say whether it still lasts. */
  protected readonly lastKnown = computed(() => {
    const isOld = this.alarm.open()?.isSecurity && this.guard.trouble();
    return isOld ? timeText(this.guardState.told()?.at) : '';
  });
  protected readonly isSurprise = justChanged(() => this.alarm.open()?.key, SURPRISE_MS);
  protected readonly trouble = computed(() =>
    this.alarm.hasFailed() ? 'errors.2014' : this.guard.trouble(),
  );

  constructor() {
    afterRenderEffect((onCleanup) => {
      const frame = this.frame().nativeElement;
      if (this.alarm.open()) {
        this.cover(frame);
      } else if (frame.open) {
        const end = setTimeout(() => frame.close(), AFTERMATH_MS);
        onCleanup(() => clearTimeout(end));
      }
    });
  }

  /** The alarm's end is learnt from the home. If it goes on, the dialog comes back. */
  protected onCloseAlarm(): void {
    const answer = this.stopAlarm();
    if (!answer) return this.alarm.fail();
    this.alarm.stop();
    this.stopping.unsubscribe();
    this.stopping = new Visit();
    const effect = merge(
      answer,
      this.confirm.until(() => !this.alarm.isStopping()),
    );
    const reply = 'security/alarm/clear/rsp';
    this.confirm.wait(this.stopping, { effect, reply, ms: STOP_MS }, ({ failure }) => {
      if (!failure || !this.alarm.isStopping()) return;
      const answers = this.guard.askWhetherOver().pipe(takeUntil(timer(ASK_MS)));
      const complete = () => this.alarm.isStopping() && this.alarm.fail();
      this.stopping.add(answers.subscribe({ complete }));
    });
  }

  protected onIgnore(): void {
    this.alarm.ignore();
  }

  /** The browser may close the dialog at a second Escape, whatever it is told. */
  protected onClose(): void {
    if (this.alarm.open()) this.cover(this.frame().nativeElement);
  }

  protected onBackButton(event: Event): void {
    if (!this.alarm.open()) return;
    (event as BackButtonEvent).detail.register(BACK_BUTTON_PRIORITY, () => undefined);
  }

  private cover(frame: HTMLDialogElement): void {
    if (frame.open) return;
    frame.showModal();
    frame.focus({ preventScroll: true });
  }

  /** Undefined when nobody could be told; else it fails with a refusal. */
  private stopAlarm(): Observable<never> | undefined {
    const alarm = this.alarm.open();
    const sounding = this.home.getAudibleInAlarm();
    // The sirens of the armed home fall silent with its alarm.
    const own = alarm?.isSecurity ? this.security.getAudibleAlarmDeviceList() : [];
    const isTold = !alarm?.isSecurity || this.commands.clearSecurityAlarm();
    const areSilenced = sounding
      .filter(({ id }) => !own.includes(id))
      .map(({ id, type }) => this.commands.controlDevicePayload(id, type, { Silence: 1 }))
      .every(Boolean);
    if (!isTold) return this.stopByCloud();
    return areSilenced ? merge() : undefined;
  }

  /** Where the broker is away, the cloud may still reach the gateway. */
  private stopByCloud(): Observable<never> {
    return this.cloud.clearSecurity(this.home.getHomeId() ?? '').pipe(
      tap((reply) => {
        if (reply?.code !== 200) throw reply;
        this.security.expectChange();
        this.guard.ask();
      }),
      ignoreElements(),
    );
  }
}
