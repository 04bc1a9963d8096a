import { Injectable, computed, effect, inject, untracked } from '@angular/core';
import { leaveFullScreen } from '../platform/screen';
import { HomeAlarm } from '../service/security/home-alarm';
import { SecurityService } from '../service/security.service';
import { UserService } from '../service/user.service';

/** While there is an alarm, the whole app looks like it, also after it was ignored. */
@Injectable({ providedIn: 'root' })
export class AlarmRule {
  private readonly alarm = inject(HomeAlarm);
  private readonly security = inject(SecurityService);
  private readonly user = inject(UserService);

  constructor() {
    const isAlarm = computed(() => !!this.alarm.current());
    effect(() => {
      const isOn = isAlarm();
      untracked(() => this.show(isOn));
    });
    effect(() => this.alarm.open() && leaveFullScreen());
  }

  private show(isOn: boolean): void {
    if (!isOn) this.alarm.reopen();
    if (isOn === this.security.hasAlarmLook()) return;
    this.security.toggleSecurityAlarmStatus(isOn);
    this.user.androidWidgetTrigger();
  }
}
