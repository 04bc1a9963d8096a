import { Injectable, inject, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { setStatusBarAlarm } from '../platform/status-bar';
import { makeLive } from '../utils/live';
import { parseJson } from '../utils/parse-json';
import { isRecord, list, text } from '../utils/shape';
import { HttpApiService } from './api/http-api.service';
import { getDeviceType } from './device/type-lists';
import { CmdNetEvent } from './event/cmd-events';
import { EventBusService } from './event/event-bus.service';
import { LogService } from './log.service';
import type { DeviceRecord } from './model/device';
import { type Result, isFresh } from './model/result';
import type { GatewayAutomation } from './model/scene';
import {
  type AlarmAction,
  DISARMED,
  type GatewayRange,
  IN_ALARM,
  PHONE_CALL,
  SIRENS,
  type SecurityConfig,
  type SecurityRange,
  type SecurityTimer,
  WHOLE_HOUSE,
} from './model/security';
import { HOME_MODEL } from './home/home-model.token';
import { Told } from './home/told';
import { GuardState, type Telling } from './security/guard-state';
import { timerValues } from './security/timer-values';
import { TextService } from './text.service';
import { UserInfoService } from './user/user-info.service';

/** The cloud hears of a change a little later than the phone: a report wins over an answer of that time. */
const CLOUD_LAG_MS = 5000;

/** Ids come as numbers from the cloud, and as texts from scenes and routes. */
type RangeId = number | string | null;

/** Whether the home is armed, which of its sensors can then set off the alarm, and what an alarm does. */
@Injectable({ providedIn: 'root' })
export class SecurityService {
  private readonly api = inject(HttpApiService);
  private readonly home = inject(HOME_MODEL);
  private readonly log = inject(LogService);
  private readonly texts = inject(TextService);
  private readonly userInfo = inject(UserInfoService);
  private readonly guard = inject(GuardState);

  securityRanges: SecurityRange[] = [];
  securityTimers: SecurityTimer[] = [];
  /** An alarm sounds these sirens, which fall silent with it … */
  audibleAlarmDeviceList: string[] = [];
  audibleAlarmOpenStatus = false;
  /** … and calls the emergency contacts. */
  mobileAlarmOpenStatus = false;
  /** The cloud has answered the last question for these settings itself: they may be written back. */
  isCurrent = false;
  readonly told = new Told();

  private readonly securityRange = signal<readonly GatewayRange[]>([]);
  /** How often a gateway has told how the home is armed. */
  readonly reports = signal(0);
  private reportedAt = 0;
  private isRoadOpen = false;
  /** The road still leads to the home before. */
  private isRoadOfOther = false;
  private asked = 0;
  private taken = 0;
  /** The home whose settings have been told. */
  private settingsOf?: string | null;

  constructor() {
    makeLive(this, ['securityRanges', 'securityTimers']);
    makeLive(this, ['audibleAlarmDeviceList', 'audibleAlarmOpenStatus', 'mobileAlarmOpenStatus']);
    const bus = inject(EventBusService);
    bus.subscribe('signed_out', () => this.clearsecurityData());
    bus.subscribe('home_changed', () => {
      this.clearsecurityData();
      this.isRoadOfOther = this.isRoadOpen;
    });
    bus.subscribe(CmdNetEvent.Connected, () => this.followRoad(true));
    bus.subscribe(CmdNetEvent.Closed, () => this.followRoad(false));
  }

  /** 0 disarmed, 1 armed, 2 in alarm: as the cloud or the gateway has told last. Ask `HomeGuard` whether that holds. */
  get securityStatus(): number {
    return this.guard.told()?.status ?? DISARMED;
  }

  /** The armed range; 999 is the whole house. */
  get securityRangeId(): number | undefined {
    return this.guard.told()?.rangeId;
  }

  /** The device that has set off the alarm. */
  get securityAlarmReason(): string | undefined {
    return this.guard.told()?.reason;
  }

  /** The gateway tells how the home is armed, in a report that may hold only what has changed. */
  hear(told: Partial<GatewayAutomation>): void {
    if (this.isRoadOfOther) return;
    if (told.enable !== undefined) {
      this.reportedAt = Date.now();
      this.reports.update((count) => count + 1);
    }
    this.guard.tell(this.tellingOf(told), Number(told.enable) === IN_ALARM);
    // The cloud has handed it these ranges: another phone may have changed or deleted one.
    if (told.range !== undefined) this.getSecurityConfig();
  }

  /** The cloud hands on all that the gateway has told, or what the phone has kept of that. */
  takeAutomation(told: Partial<GatewayAutomation>, isFresh: boolean): void {
    const telling = this.tellingOf({ enable: DISARMED, ...told });
    if (!isFresh) return this.guard.recall(telling);
    this.reports.update((count) => count + 1);
    this.guard.tell(telling);
  }

  private followRoad(isOpen: boolean): void {
    this.isRoadOpen = isOpen;
    this.isRoadOfOther = false;
  }

  private tellingOf({ enable, range, reason }: Partial<GatewayAutomation>): Telling {
    const status = enable === undefined ? undefined : Number(enable);
    const isArmed = !!(status ?? this.securityStatus);
    return { status, reason, ...(isArmed && range && { rangeId: this.rangeIn(range) }) };
  }

  // What the cloud keeps.

  /** Calls neither callback when the app has gone on to another home in the meantime. */
  getSecurityConfig(onDone?: () => void, onFail?: () => void): void {
    const homeId = this.userInfo.getHomeId();
    if (!homeId) return;
    const askedAt = Date.now();
    const turn = ++this.asked;
    this.api.getSecurityAlarmAction(homeId).subscribe((reply) => {
      if (homeId !== this.userInfo.getHomeId()) return;
      if (turn < this.taken) return onDone?.();
      this.isCurrent = isFresh(reply) && !!reply.body;
      if (this.isCurrent) this.taken = turn;
      if (reply) {
        this.handleSecurityConfigRsp(reply, undefined, this.reportedAt > askedAt - CLOUD_LAG_MS);
        if (this.isCurrent) this.told.note(homeId);
        onDone?.();
      } else {
        this.log.warn('SecurityService getSecurityConfig error');
        onFail?.();
      }
    });
  }

  /** Reads the settings, and tells whether they are current then. */
  readConfig(): Observable<boolean> {
    return new Observable((receiver) => {
      const tell = () => receiver.next(this.isCurrent);
      this.getSecurityConfig(tell, tell);
    });
  }

  /** The cloud has accepted an order: its next answer is newer than the reports until now. */
  expectChange(): void {
    this.reportedAt = 0;
  }

  /**
   * A refusal changes nothing, and a kept reply only what nobody has told yet.
   * @param isOvertaken the gateway has told since how the home is armed
   */
  handleSecurityConfigRsp(
    reply: Result<SecurityConfig> | null,
    onDone?: () => void,
    isOvertaken = false,
  ): void {
    const config = reply?.code === 200 && reply.body;
    if (config) {
      const homeId = this.userInfo.getHomeId();
      const { enable: status, rangeId, reason } = config;
      const isKept = !isFresh(reply);
      if (!isKept || this.settingsOf !== homeId) this.take(config);
      this.settingsOf = homeId;
      if (isKept) this.guard.recall({ status, rangeId, reason });
      else if (!isOvertaken) this.guard.tell({ status, rangeId, reason });
      else if (status && this.securityStatus && this.isUnclear(rangeId))
        this.guard.tell({ rangeId });
    }
    onDone?.();
  }

  // A gateway names no range that was deleted: its report then looks like one of the whole house.

  private isDeleted = (rangeId?: number) => !!this.settingsOf && !this.getRangeText(rangeId);

  /** What the cloud has told of a deleted range stays until the gateway names another. */
  private rangeIn(told: unknown): number {
    const [named, held] = [this.getRangeUsedId(told), this.securityRangeId];
    return held && isWholeHouse(named) && this.isDeleted(held) ? held : named;
  }

  /** Whether the cloud knows better than the report which range is armed. */
  private isUnclear(inCloud?: number): boolean {
    const held = this.securityRangeId;
    return !held || this.isDeleted(held) || (isWholeHouse(held) && this.isDeleted(inCloud));
  }

  private take({ range, timer, action }: SecurityConfig): void {
    if (action) {
      this.forgetActions();
      action.forEach((each) => this.setAction(each));
    }
    this.securityRanges = range ?? this.securityRanges;
    this.securityTimers = timer ?? this.securityTimers;
  }

  private setAction({ type, enable, serialNoList = [] }: AlarmAction): void {
    if (type === SIRENS) {
      this.audibleAlarmOpenStatus = enable;
      this.audibleAlarmDeviceList = serialNoList;
    } else if (type === PHONE_CALL) {
      this.mobileAlarmOpenStatus = enable;
    }
  }

  private forgetActions(): void {
    for (const type of [SIRENS, PHONE_CALL])
      this.setAction({ type, enable: false, serialNoList: [] });
  }

  /** Nothing of one home is shown in the next. */
  clearsecurityData(): void {
    this.settingsOf = undefined;
    this.isCurrent = false;
    this.told.forget();
    this.reportedAt = 0;
    this.securityRanges = [];
    this.securityTimers = [];
    this.forgetActions();
    this.setSecurityRange();
  }

  getCurrentSecurityEnable = () => this.securityStatus;
  getCurrentSecurityRangeId = () => this.securityRangeId;
  getAlarmDeviceId = () => this.securityAlarmReason;
  getAudibleAlarmOpenStatus = () => this.audibleAlarmOpenStatus;
  getAudibleAlarmDeviceList = () => this.audibleAlarmDeviceList;
  getMobileAlarmOpenStatus = () => this.mobileAlarmOpenStatus;
  getSecurityTimers = () => this.securityTimers;

  // Ranges.

  getSecurityRangeFromCloud(): SecurityRange[];
  getSecurityRangeFromCloud(rangeId: RangeId): SecurityRange | undefined;
  getSecurityRangeFromCloud(rangeId?: RangeId): SecurityRange[] | SecurityRange | undefined {
    if (rangeId === undefined) return this.securityRanges;
    return this.securityRanges.find((range) => range.rangeId === Number(rangeId));
  }

  /** Empty for a range that was deleted. */
  getRangeText(rangeId?: RangeId): string {
    return !Number(rangeId) || isWholeHouse(rangeId)
      ? this.texts.get('security.whole_arming')
      : (this.getSecurityRangeFromCloud(rangeId!)?.name ?? '');
  }

  /** Whether arming the range would watch any of these devices. */
  isValidRange(
    rangeId: RangeId | undefined,
    devices: readonly Pick<DeviceRecord, 'id' | 'type'>[],
  ): boolean {
    // Nobody knows whether an unclear one is a sensor.
    const { unclear } = this.home;
    if (isWholeHouse(rangeId)) {
      return unclear.size > 0 || devices.some((device) => getDeviceType(device) === 'sensor');
    }
    const watched = this.getSecurityRangeFromCloud(rangeId ?? null)?.deviceList ?? [];
    return watched.some((watch) => unclear.has(watch) || devices.some(({ id }) => id === watch));
  }

  // What the gateway keeps.

  /** Reads the ranges as a gateway keeps them: JSON text, by their id. */
  formatSecurityRange(ranges: unknown): GatewayRange[] {
    return Object.entries(parseJson(ranges) || {})
      .filter((entry): entry is [string, Record<string, unknown>] => isRecord(entry[1]))
      .map(([id, { devlists, ...range }]) => ({
        ...range,
        id: Number(id),
        devlists: list(text)(typeof devlists === 'string' ? parseJson(devlists) : devlists),
      }));
  }

  /** The range that is armed, out of a gateway's ranges. */
  getRangeUsedId(ranges: unknown): number {
    return this.formatSecurityRange(ranges).find(({ usedFlag }) => usedFlag)?.id ?? WHOLE_HOUSE;
  }

  setSecurityRange(ranges: readonly GatewayRange[] = []): void {
    this.securityRange.set(structuredClone(ranges));
  }

  getSecurityRange(): GatewayRange[];
  getSecurityRange(rangeId: RangeId): GatewayRange | undefined;
  getSecurityRange(rangeId?: RangeId): GatewayRange[] | GatewayRange | undefined {
    const ranges = structuredClone([...this.securityRange()]);
    return rangeId === undefined ? ranges : ranges.find(({ id }) => id === Number(rangeId));
  }

  getSecurityAutomationDetail = timerValues;

  hasAlarmLook = () => document.body.classList.contains('security-alarm');

  /** While it is on, every screen shows that there is an alarm. */
  toggleSecurityAlarmStatus(isOn: boolean): void {
    document.body.classList.toggle('security-alarm', isOn);
    setStatusBarAlarm(isOn);
  }
}

const isWholeHouse = (rangeId?: RangeId) => Number(rangeId) === WHOLE_HOUSE;
