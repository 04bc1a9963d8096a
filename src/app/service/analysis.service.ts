import { Injectable, inject } from '@angular/core';
import { environment } from '../../environments/environment';
import { analytics } from '../platform/analytics';
import { ask, phoneKind } from '../platform/phone';
import { LogService } from './log.service';

/** The events that the analytics service knows. */
export const EVENT_ID = {
  /** A lock was bound to the home after its Wi-Fi set-up, or this failed. */
  BOUND: 'bound',
  BOUND_ERROR: 'bindError',
  DETAIL_VIEW: 'detailView',
  /** A page of a lock was opened. */
  PANEL_VIEW: 'panelView',
  SETTINGS_VIEW: 'settingsView',
  /** Something was done with a lock. */
  DEVICE_CONTROL: 'deviceControl',
  SETTING_EDIT: 'settingEdit',
  /** A page of the user centre was opened. */
  PAGE_VIEW: 'pageView',
} as const;
export type EventId = (typeof EVENT_ID)[keyof typeof EVENT_ID];

const FIELDS = [
  'deviceId',
  'type',
  'panel',
  'settings',
  'action',
  'mode',
  'status',
  'error',
  'pageName',
] as const;
export type EventParam = Partial<Record<(typeof FIELDS)[number], string>>;

/** Usage analytics. They leave the app only on a phone. */
@Injectable({ providedIn: 'root' })
export class AnalysisService {
  private readonly log = inject(LogService);

  preInit(): void {
    this.log.log('AnalysisService preInit');
    ask(() => analytics.preInit(this.app()));
  }

  init(): void {
    this.log.log('AnalysisService init');
    ask(() => analytics.init(this.app()));
  }

  onPageBegin(pageName: string): void {
    this.log.log('AnalysisService onPageBegin', pageName);
    ask(() => analytics.pageBegin({ page: pageName }));
  }

  onPageEnd(pageName: string): void {
    this.log.log('AnalysisService onPageEnd', pageName);
    ask(() => analytics.pageEnd({ page: pageName }));
  }

  /** Only the fields of `EventParam` are sent, whatever else the record holds. */
  onEvent(eventId: EventId, param: EventParam): void {
    const fields: Record<string, string> = {};
    for (const name of FIELDS) if (param[name] !== undefined) fields[name] = String(param[name]);
    this.log.log('AnalysisService onEvent', eventId, fields);
    ask(() => analytics.event({ id: eventId, fields }));
  }

  login(userId: string): void {
    this.log.log('AnalysisService login', userId);
    ask(() => analytics.signIn({ userId }));
  }

  logout(): void {
    this.log.log('AnalysisService logout');
    ask(() => analytics.signOut());
  }

  private app() {
    const { umAppKey_ios, umAppKey_android } = environment;
    return { appKey: phoneKind() === 'ios' ? umAppKey_ios : umAppKey_android, channel: 'pgy' };
  }
}
