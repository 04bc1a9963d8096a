import { Injectable, inject } from '@angular/core';
import { setStatusBarText } from '../platform/status-bar';
import { getDeviceType } from '../service/device/type-lists';
import { MessageService } from '../service/helper/message.service';
import { HomeService } from '../service/home.service';
import { IntelligentService } from '../service/intelligent.service';
import type { DeviceRecord } from '../service/model/device';
import { IN_ALARM, WHOLE_HOUSE } from '../service/model/security';
import { NavigatorService } from '../service/navigator/navigator.service';
import { SecurityService } from '../service/security.service';
import { ShownAlarm } from '../service/security/shown-alarm';
import { UserService } from '../service/user.service';

/** Over a picture of the home, which sets the status bar's text itself. */
const HOME_ROUTES = ['/myHome', '/myHome/init'];

/** When the alarm dialog is shown, and with it the whole app's alarm look. */
@Injectable({ providedIn: 'root' })
export class AlarmRule {
  private readonly alarm = inject(ShownAlarm);
  private readonly home = inject(HomeService);
  private readonly intelligent = inject(IntelligentService);
  private readonly messages = inject(MessageService);
  private readonly navigator = inject(NavigatorService);
  private readonly security = inject(SecurityService);
  private readonly user = inject(UserService);

  /** The sirens sound because the armed home has gone off: its own alarm is shown, not theirs. */
  private isSensorTriggerAudible = false;
  private homeId?: string;

  /** @param sirens those that sound; without a list the home is asked */
  checkSecurity(sirens?: readonly Readonly<DeviceRecord>[]): void {
    const gateway = this.home.getHomeGateway();
    if (!gateway) return;
    if (gateway.homeId !== this.homeId) this.alarm.inClearProcess = false;
    this.homeId = gateway.homeId;
    const sounding = sirens ?? this.home.getAudibleInAlarm();
    const isSecurity = this.intelligent.getSecurityAutomation()?.enable === IN_ALARM;
    if (isSecurity || sounding.length) {
      this.alarm.isSecurity = isSecurity;
      this.alarm.alarmDev = isSecurity ? undefined : sounding;
      if (this.alarm.inClearProcess) return;
      this.alarm.show();
      this.security.toggleSecurityAlarmStatus(true);
      this.setStatusBar('light');
    } else {
      this.closeSecurity();
      this.setStatusBar('dark');
    }
    this.user.androidWidgetTrigger();
  }

  /** The home was read anew, as after the background: an alarm may have begun or ended unheard. */
  catchUp(): void {
    const isSecurity = this.intelligent.getSecurityAutomation()?.enable === IN_ALARM;
    const isAlarm = isSecurity || this.home.getAudibleInAlarm().length > 0;
    if (isAlarm !== this.security.hasAlarmLook()) this.checkSecurity();
  }

  /** Follows every report of a home with sirens, to know what has set them off. */
  audibleAlarmPanelShow(device: Readonly<DeviceRecord>): void {
    if (!this.home.getAudibles().length) return;
    if (device.type !== 'AudibleAndVisualAlarm') {
      this.isSensorTriggerAudible = this.isArmed(device);
      return;
    }
    const sounding = this.home.getAudibleInAlarm();
    if (!sounding.length) {
      if (this.intelligent.getSecurityAutomation()?.enable !== IN_ALARM) this.tellSirens();
      this.isSensorTriggerAudible = false;
      this.alarm.inClearProcess = false;
    } else if (!this.isSensorTriggerAudible) {
      this.tellSirens(sounding);
    }
  }

  /** There is no alarm, or nobody is signed in who could stop it. */
  closeSecurity(): void {
    this.alarm.hide();
    this.alarm.inClearProcess = false;
    this.security.toggleSecurityAlarmStatus(false);
  }

  /** Whether the device can set off the alarm of the armed home. */
  private isArmed(device: Readonly<DeviceRecord>): boolean {
    const { securityStatus, securityRangeId, securityRanges } = this.security;
    if (!securityStatus) return false;
    if (securityRangeId === WHOLE_HOUSE) {
      return device.type === 'SosSensor' || getDeviceType(device) === 'sensor';
    }
    const range = securityRanges.find(({ rangeId }) => rangeId === securityRangeId);
    return range?.deviceList.includes(device.id) ?? false;
  }

  private tellSirens(sounding?: Readonly<DeviceRecord>[]): void {
    this.messages.sendMessage({
      source: 'app',
      action: 'update_audible_alarm',
      ...(sounding && { audibleInAlarms: sounding }),
    });
  }

  private setStatusBar(text: 'light' | 'dark'): void {
    const [route] = this.navigator.getCurrentUrl().split(';');
    if (!HOME_ROUTES.includes(route)) setStatusBarText(text);
  }
}
