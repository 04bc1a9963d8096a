import { Injectable, computed, effect, inject, untracked } from '@angular/core';
import { interval, switchMap } from 'rxjs';
import { leaveFullScreen } from '../platform/screen';
import { HomeAlarm } from '../service/security/home-alarm';
import { HomeGuard } from '../service/security/home-guard';
import { SecurityService } from '../service/security.service';
import { UserService } from '../service/user.service';

/** Nobody looks at a red app for hours because one report was lost. */
const ASK_MS = 60_000;

/** While there is an alarm, the whole app looks like it, also after it was ignored. */
@Injectable({ providedIn: 'root' })
export class AlarmRule {
  private readonly alarm = inject(HomeAlarm);
  private readonly guard = inject(HomeGuard);
  private readonly security = inject(SecurityService);
  private readonly user = inject(UserService);

  constructor() {
    const isAlarm = computed(() => !!this.alarm.current());
    effect(() => {
      const isOn = isAlarm();
      untracked(() => this.show(isOn));
    });
    effect(() => this.alarm.open() && leaveFullScreen());
    effect((onCleanup) => {
      if (!isAlarm()) return;
      const asking = interval(ASK_MS).pipe(switchMap(() => this.guard.askWhetherOver()));
      const questions = asking.subscribe();
      onCleanup(() => questions.unsubscribe());
    });
  }

  private show(isOn: boolean): void {
    if (!isOn) this.alarm.reopen();
    if (isOn === this.security.hasAlarmLook()) return;
    this.security.toggleSecurityAlarmStatus(isOn);
    this.user.androidWidgetTrigger();
  }
}
