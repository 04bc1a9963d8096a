import { Component, computed, effect, inject, viewChild } from '@angular/core';
import { type Observable, filter, merge, switchMap } from 'rxjs';
import { setStatusBarText } from '../../../platform/status-bar';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import type { Result } from '../../../service/model/result';
import { ARMED, DISARMED, IN_ALARM, WHOLE_HOUSE } from '../../../service/model/security';
import { alarmHeadline, placeText } from '../../../service/security/headlines';
import { ShareModule } from '../../share/share.module';
import { GuardShieldComponent } from '../parts/guard-shield.component';
import { ReadFailureComponent } from '../parts/read-failure.component';
import { ScopeDialogComponent } from '../scope-dialog/scope-dialog.component';
import { SecurityScreen } from '../security-screen';

/** The cloud hears of a change a little later than the phone. */
const CLOUD_LAG_MS = 2000;

const MENU = [
  { label: 'security.auto_security.title', path: '/security/auto-security' },
  { label: 'security.alarm_setting.title', path: '/security/alarm' },
  { label: 'security.scope.title', path: '/security/scope' },
  { label: 'security.alarm_log.title', path: '/security/alarm-log', opensOffline: true },
];

/** Whether the home is guarded, and the one button that changes it. It shows only what the home has told. */
@Component({
  selector: 'app-security-page',
  templateUrl: './security.page.html',
  styleUrl: './security.page.scss',
  imports: [ShareModule, GuardShieldComponent, ReadFailureComponent, ScopeDialogComponent],
})
export class SecurityPage extends SecurityScreen {
  private readonly discover = inject(DiscoverHelperService);
  private readonly scopeDialog = viewChild.required(ScopeDialogComponent);

  protected readonly menu = MENU;
  protected readonly hasSensors = computed(() => this.uiData.hasSensorDevice());
  protected readonly state = computed(() => {
    const { security, uiData } = this;
    if (!this.hasSensors()) return undefined;
    switch (security.getCurrentSecurityEnable() || DISARMED) {
      case DISARMED:
        return {
          look: 'rests',
          title: 'security.disarmed',
          detail: '',
          button: 'security.arm',
          act: () => this.onSetSecurity(),
        } as const;
      case ARMED: {
        const rangeId = security.getCurrentSecurityRangeId();
        // Not "The whole house" for a range that nobody has named yet.
        const detail =
          rangeId === undefined && this.reading() !== 'fresh' ? '' : security.getRangeText(rangeId);
        return {
          look: 'guarded',
          title: 'security.current_armed',
          detail,
          button: 'security.withdrawal',
          act: () => this.onRemoveSecurity(),
        } as const;
      }
      case IN_ALARM: {
        const source = uiData.getDeviceById(security.getAlarmDeviceId());
        const place = source && placeText(uiData.getDeviceRoomName(source.id));
        return {
          look: 'alarm',
          title: alarmHeadline(source?.type) ?? 'security.alarm_log.triggered',
          detail: source ? `${this.texts.get('security.from')} ${place} ${source.name ?? ''}` : '',
          button: 'security.alarm_dialog.close_alarm',
          act: () => this.onCloseAlarm(),
        } as const;
      }
      default:
        return undefined;
    }
  });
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
        // The alarm rule has just set it for pages on paper.
        this.tintStatusBar();
        this.visit.after(CLOUD_LAG_MS, () => this.load(true));
      }),
    );
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    if (this.security.securityStatus !== IN_ALARM) setStatusBarText('dark');
  }

  onSetSecurity(): void {
    if (!this.isOnline()) return;
    const arm = (rangeId: number) =>
      this.order(this.cloud.enableSecurity(this.homeId, 1, rangeId), (state) => state >= ARMED);
    if (this.security.getSecurityRangeFromCloud().length) this.scopeDialog().show(arm);
    else arm(WHOLE_HOUSE);
  }

  onRemoveSecurity(): void {
    if (!this.isOnline()) return;
    const rangeId = this.security.getCurrentSecurityRangeId() ?? WHOLE_HOUSE;
    this.order(this.cloud.enableSecurity(this.homeId, 0, rangeId), (state) => !state);
  }

  onCloseAlarm(): void {
    if (!this.isOnline()) return;
    this.order(this.cloud.clearSecurity(this.homeId), (state) => state !== IN_ALARM);
  }

  protected navigateToPage({ path, opensOffline }: (typeof MENU)[number]): void {
    if (opensOffline || this.isOnline()) this.navigator.navigateForward(path);
  }

  /** The cloud's yes is not enough: the wait ends when it, or the gateway, tells the new state. */
  private order(request: Observable<Result | null>, isReached: (state: number) => boolean): void {
    const read = this.consent(request).pipe(switchMap(() => this.read()));
    const told = merge(read, this.heard('update_security'));
    this.change({ effect: told.pipe(filter(() => isReached(this.security.securityStatus))) });
  }

  /** Says so when it isn't. */
  private isOnline(): boolean {
    return !this.uiData.isNormalMode() || this.discover.canHomeEdit();
  }

  private tintStatusBar(): void {
    const isDark = this.isDark() || this.security.hasAlarmLook();
    if (!this.visit.closed) setStatusBarText(isDark ? 'light' : 'dark');
  }
}
