import { MINUTE } from './clock.ts';
import type { AlarmLogRecord, Payload, SecurityRecord } from './records.ts';
import type { SimHome } from './sim-home.ts';

const WHOLE_HOUSE = 999;
const IN_ALARM = 2;
const WATCHERS = /^(Door|PIR|HumanPresence|Sos)Sensor$|Detector$/;
/** An alarm that nobody stops ends by itself. */
const LONGEST_ALARM = 10 * MINUTE;
/** The gateway numbers the timers that arm the home from here. */
const FIRST_TIMER = 1000;

/** Why an alarm has ended, as the log has it. */
const ENDED = { byApp: 0, byTime: 2, byDisarming: 3 };

/** The security mode of a home: it watches the armed sensors, sounds the sirens, and keeps the log. */
export class Guard {
  /** The alarms since the home was made, and their ends, newest first. */
  log: AlarmLogRecord[] = [];

  constructor(private readonly home: SimHome) {}

  /** 1 arms a range, 0 disarms. Arming doesn't end an alarm. */
  arm(enable: number, rangeId: number | string): void {
    const isInAlarm = this.home.security.enable === IN_ALARM;
    if (isInAlarm && enable) return this.set({ rangeId });
    if (isInAlarm) this.end(ENDED.byDisarming);
    this.set({ enable, rangeId, reason: '' });
  }

  /** A device has reported this. */
  watch(id: string, { firstAlarm }: Payload = {}): void {
    const { enable, rangeId, range } = this.home.security;
    if (!enable || !firstAlarm) return;
    const type = this.home.device(id)?.type ?? '';
    // A fall detector's 1 is somebody who stands.
    if (Number(firstAlarm) !== (type === 'FallDetector' ? 2 : 1)) return;
    const isWatched =
      Number(rangeId) === WHOLE_HOUSE
        ? WATCHERS.test(type)
        : range.some((it) => this.isArmed(it.rangeId) && it.deviceList.includes(id));
    if (isWatched) this.raise(id);
  }

  raise(id: string): void {
    const room = this.home.rooms.find(({ deviceIds }) => deviceIds.includes(id));
    this.note({ alarm: 1, id, trigger: room && `${room.roomName[0]}-${room.deviceNames[id]}` });
    this.set({ enable: IN_ALARM, reason: id });
    for (const siren of this.sirens(1)) this.home.operate(siren, { startwarning: 1 });
    this.home.clock.after(LONGEST_ALARM, () => this.clear(ENDED.byTime), 'alarm');
  }

  /** The home stays armed. */
  clear(why = ENDED.byApp): void {
    if (this.home.security.enable !== IN_ALARM) return;
    this.end(why);
    this.set({ enable: 1, reason: '' });
  }

  isArmed(rangeId: number | string): boolean {
    const { security } = this.home;
    return !!security.enable && Number(rangeId) === Number(security.rangeId);
  }

  /** The cloud has handed the gateway other ranges. */
  tellRanges(): void {
    this.tell({ range: this.ranges() });
  }

  /** The cloud has handed the gateway a timer, or taken one from it. */
  tellTimer(timerId: number | string): void {
    const serial = this.home.mainGateway;
    const timer = this.home.security.timer.find((it) => String(it.timerId) === String(timerId));
    const payload = timer && { time: timer.enableTime || timer.disableTime, repeat: timer.repeat };
    const trigger = JSON.stringify([{ type: 'timer', securityTimer: 1, payload }]);
    const entry = timer ? { enable: timer.enable, trigger } : null;
    if (serial) this.home.tellEntry(serial, 'automation', { [FIRST_TIMER + +timerId]: entry });
  }

  private end(reason: number): void {
    this.home.clock.cancel('alarm');
    this.note({ alarm: 0, reason });
    for (const siren of this.sirens(0)) this.home.operate(siren, { Silence: 1 });
  }

  /** Those of the alarm's sirens that are silent (1), or that sound (0). */
  private sirens(silentFlag: number): string[] {
    const action = this.home.security.action.find(({ type, enable }) => type === 1 && enable);
    return (action?.serialNoList ?? []).filter(
      (id) => this.home.device(id)?.payload?.SilentFlag === silentFlag,
    );
  }

  private note(record: Omit<AlarmLogRecord, 'timeStamp'>): void {
    const timeStamp = Math.floor(this.home.clock.now / 1000);
    this.log = [{ timeStamp, ...record }, ...this.log].slice(0, 100);
  }

  private set(change: Partial<SecurityRecord>): void {
    const { enable, reason } = Object.assign(this.home.security, change);
    this.tell({ enable, reason, ...('rangeId' in change && { range: this.ranges() }) });
  }

  /** As the gateway keeps them. */
  private ranges(): string {
    const ranges = this.home.security.range.map(({ rangeId, name, deviceList }) => [
      rangeId,
      { name, devlists: deviceList, usedFlag: Number(this.isArmed(rangeId)) },
    ]);
    return JSON.stringify(Object.fromEntries(ranges));
  }

  private tell(change: Payload): void {
    const serial = this.home.mainGateway;
    const automation = serial && this.home.things[serial].automation?.[999];
    if (!automation) return;
    Object.assign(automation, change);
    this.home.tellEntry(serial, 'automation', { 999: change });
  }
}
