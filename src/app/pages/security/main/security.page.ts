import { Component, computed, effect, inject, viewChild } from '@angular/core';
import { type Observable, Subject, filter, from, merge, switchMap, tap } from 'rxjs';
import { setStatusBarText } from '../../../platform/status-bar';
import { getDeviceType } from '../../../service/device/type-lists';
import { alarmHeadline } from '../../../service/device/sensor-words';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { DEVICES } from '../../../service/home/home-knowledge';
import type { Result } from '../../../service/model/result';
import { ARMED, IN_ALARM, WHOLE_HOUSE } from '../../../service/model/security';
import { GuardState } from '../../../service/security/guard-state';
import { placeText, timeText } from '../../../service/security/headlines';
import { justChanged } from '../../../utils/just-changed';
import { ShareModule } from '../../share/share.module';
import { GuardShieldComponent } from '../parts/guard-shield.component';
import { GuardTroubleComponent } from '../parts/guard-trouble.component';
import { ScopeDialogComponent } from '../scope-dialog/scope-dialog.component';
import { SecurityScreen } from '../security-screen';

/** The cloud hears of a change a little later than the phone. */
const CLOUD_LAG_MS = 2000;
/** So long the button takes no tap after it has become another one: it was meant for the one before. */
const SETTLE_MS = 2000;

/** Nobody has told yet, and nobody can be asked. */
const UNKNOWN: State = {
  look: 'rests',
  isOpen: false,
  title: 'security.last_known.none',
  last: 'security.last_known.none',
  detail: '',
  warning: '',
};

interface State {
  look: 'rests' | 'guarded' | 'alarm';
  /** The house in the shield has its door open. */
  isOpen: boolean;
  title: string;
  /** The title when this is only the last that is known. */
  last: string;
  detail: string;
  warning: string;
  button?: string;
  act?(): void;
}

const MENU = [
  { label: 'security.auto_security.title', path: '/security/auto-security' },
  { label: 'security.alarm_setting.title', path: '/security/alarm' },
  { label: 'security.scope.title', path: '/security/scope' },
  { label: 'security.alarm_log.title', path: '/security/alarm-log', opensOffline: true },
];

/** Whether the home is guarded, and the one button that changes it. It shows only what the home has told, and says so when that is old. */
@Component({
  selector: 'app-security-page',
  templateUrl: './security.page.html',
  styleUrl: './security.page.scss',
  imports: [ShareModule, GuardShieldComponent, GuardTroubleComponent, ScopeDialogComponent],
})
export class SecurityPage extends SecurityScreen {
  private readonly discover = inject(DiscoverHelperService);
  private readonly guardState = inject(GuardState);
  private readonly scopeDialog = viewChild.required(ScopeDialogComponent);

  protected readonly menu = MENU;
  /** Or may have: an old copy of the home says nothing of those that it got since. */
  protected readonly hasSensors = computed(
    () => this.uiData.hasSensorDevice() || !this.uiData.isKnown(...DEVICES),
  );
  protected readonly state = computed<State | undefined>(() => {
    if (!this.hasSensors()) return undefined;
    const told = this.guardState.told();
    if (!told) return this.guard.isKnown() ? this.disarmed() : UNKNOWN;
    const states: (() => State)[] = [this.disarmed, this.armed, this.inAlarm];
    const now = states.at(told.status)?.call(this);
    if (!now || this.guard.isKnown()) return now;
    const detail = [now.detail, timeText(told.at)].filter(Boolean).join(' · ');
    // What shines says that it is so.
    return { ...now, look: now.look === 'alarm' ? now.look : 'rests', title: now.last, detail };
  });
  /** The button has just become another one, as when somebody else stops the alarm. */
  protected readonly isOther = justChanged(() => this.state()?.button, SETTLE_MS);
  private readonly isDark = computed(() => (this.state()?.look ?? 'rests') !== 'rests');

  constructor() {
    super();
    effect(() => this.tintStatusBar());
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.tintStatusBar();
    this.load(true);
    this.visit.add(
      this.heard('update_security', 'update_security_range', 'things_update').subscribe(() => {
        this.visit.after(CLOUD_LAG_MS, () => this.load(true));
      }),
    );
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    setStatusBarText('dark');
  }

  onSetSecurity(): void {
    if (!this.discover.canEdit()) return;
    const arm = (rangeId: number) =>
      this.order(this.cloud.enableSecurity(this.homeId, 1, rangeId), (state) => state >= ARMED);
    const pick = async (rangeId: number) => {
      const isSure = () => this.isWatching(rangeId) && !this.isUnsure(rangeId);
      const isKnown = isSure() || (await this.knowledge.ensure(this.visit, 'security', ...DEVICES));
      if (!isKnown) return;
      if (isSure()) return arm(rangeId);
      const isUnsure = this.isUnsure(rangeId);
      this.toast.showAlertDialog(
        isUnsure ? 'security.scope.ask_unsure' : 'security.scope.ask_empty',
        isUnsure ? 'security.perhaps_watched' : 'security.scope.ask_empty_text',
        { text: 'security.arm', handler: () => this.visit.closed || arm(rangeId) },
        { text: 'cancel', role: 'cancel' },
      );
    };
    this.hold(this.scopeDialog().show((rangeId) => this.hold(pick(rangeId))));
  }

  onRemoveSecurity(): void {
    if (!this.discover.canEdit()) return;
    const rangeId = this.security.getCurrentSecurityRangeId() ?? WHOLE_HOUSE;
    this.order(this.cloud.enableSecurity(this.homeId, 0, rangeId), (state) => !state);
  }

  onCloseAlarm(): void {
    if (!this.discover.canEdit()) return;
    this.order(this.cloud.clearSecurity(this.homeId), (state) => state !== IN_ALARM);
  }

  protected navigateToPage({ path, opensOffline }: (typeof MENU)[number]): void {
    if (opensOffline || this.discover.canEdit()) this.navigator.navigateForward(path);
  }

  /** The home's only sensor, if it is one, is a device of which the cloud doesn't say what it is. */
  private isUnsure(rangeId = WHOLE_HOUSE): boolean {
    const hasSensor = () =>
      this.uiData.getRoster().some((device) => getDeviceType(device) === 'sensor');
    return rangeId === WHOLE_HOUSE && this.isWatching() && !hasSensor();
  }

  /** Who arms the home at the door leaves at once: Back waits until the order is out. */
  private hold(work: Promise<void>): void {
    this.visit.add(this.wayOut.hold(from(work)).subscribe());
  }

  /** The cloud's yes is not enough: the wait ends when it, or the gateway, tells the new state. */
  private order(request: Observable<Result | null>, isReached: (state: number) => boolean): void {
    const read = this.consent(request).pipe(
      tap(() => this.security.expectChange()),
      switchMap(() => this.read()),
    );
    const isDone = () => this.guard.isKnown() && isReached(this.security.securityStatus);
    const asked = new Subject<boolean>();
    const told = merge(read, asked, this.heard('update_security'), this.commands.until(isDone));
    this.change({
      effect: told.pipe(filter(isDone)),
      // The answer and the report may both have been lost.
      look: (done) =>
        this.visit.add(
          this.read().subscribe((isFresh) => {
            asked.next(isFresh);
            done();
          }),
        ),
    });
  }

  private disarmed(): State {
    return {
      look: 'rests',
      isOpen: true,
      title: 'security.disarmed',
      last: 'security.last_known.disarmed',
      detail: '',
      warning: '',
      button: 'security.arm',
      act: () => this.onSetSecurity(),
    };
  }

  private armed(): State {
    const rangeId = this.security.getCurrentSecurityRangeId();
    // Not "The whole house" for a range that nobody has named yet.
    const isNamed = rangeId !== undefined || this.reading() === 'fresh';
    const doubt = this.isUnsure(rangeId) ? 'security.perhaps_watched' : '';
    return {
      look: 'guarded',
      isOpen: false,
      title: 'security.current_armed',
      last: 'security.last_known.armed',
      detail: isNamed ? this.security.getRangeText(rangeId) : '',
      warning: this.isEmptyRange(rangeId) ? 'security.nothing_watched' : doubt,
      button: 'security.withdrawal',
      act: () => this.onRemoveSecurity(),
    };
  }

  private inAlarm(): State {
    const source = this.uiData.getDeviceById(this.security.getAlarmDeviceId());
    const place = source && placeText(this.uiData.getDeviceRoomName(source.id));
    return {
      look: 'alarm',
      isOpen: false,
      title: alarmHeadline(source?.type) ?? 'security.alarm_log.triggered',
      last: 'security.last_known.alarm',
      detail: source ? `${this.texts.get('security.from')} ${place} ${source.name ?? ''}` : '',
      warning: '',
      button: 'security.alarm_dialog.close_alarm',
      act: () => this.onCloseAlarm(),
    };
  }

  private tintStatusBar(): void {
    if (!this.visit.closed) setStatusBarText(this.isDark() ? 'light' : 'dark');
  }
}
