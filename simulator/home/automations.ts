import { DAY, MINUTE, ofDay, weekdayOf } from './clock.ts';
import { isRecord } from './merge.ts';
import type { AutomationRecord, Payload, SceneRecord } from './records.ts';
import { listIn, runActions } from './scenes.ts';
import type { SimHome } from './sim-home.ts';

interface Trigger {
  type?: string;
  id?: string;
  payload?: Payload;
  /** Seconds for which the state must have lasted. */
  delay?: number;
}

interface Timer {
  time: string;
  offsetMinute?: number;
  oneTime?: number;
  repeat?: number[];
}

interface Window {
  start: string;
  end: string;
}

interface ValidTime extends Window {
  wholeDay: number;
  repeat: number[];
  scope?: Record<string, Window[]>;
}

interface Automation {
  key: string;
  record: SceneRecord | AutomationRecord;
  switchOff(): void;
}

/** Watches a home's devices and its clock, and runs the automations of the cloud and of the gateways. */
export class Automations {
  private readonly running = new Set<string>();

  constructor(private readonly home: SimHome) {}

  /** Makes a change of a device, and fires what has waited for it. */
  watch(id: string, told: Payload | undefined, change: () => void): void {
    if (!told) return change();
    const watchers = this.enabled(id).flatMap((automation) =>
      triggersOf(automation).flatMap((trigger, place) =>
        trigger.id === id ? { automation, trigger, place, held: this.holds(trigger) } : [],
      ),
    );
    change();
    for (const { automation, trigger, place, held } of watchers) {
      const name = `${automation.key} ${place}`;
      const fire = () => this.fire(automation.key, place);
      if (!this.holds(trigger)) this.home.clock.cancel(name);
      else if (isEvent(trigger) ? matches(trigger.payload, told) : !held) {
        // Only an absence has to last: a fall is stored with a delay, too, and told at once.
        const delay = trigger.payload?.firstAlarm ? 0 : trigger.delay;
        if (delay) this.home.clock.after(delay * 1000, fire, name);
        else fire();
      }
    }
  }

  onMinute(moment: number): void {
    for (const automation of this.enabled('"timer"')) {
      triggersOf(automation).forEach(({ type, payload }, place) => {
        if (type !== 'timer' || !this.isDue(payload as unknown as Timer, moment)) return;
        if (this.fire(automation.key, place) && payload?.oneTime) automation.switchOff();
      });
    }
    for (const timer of this.home.security.timer.filter(({ enable }) => enable)) {
      const { enableTime, disableTime, rangeId } = timer;
      const done = () => {
        if (!timer.oneTime) return;
        timer.enable = 0;
        this.home.guard.tellTimer(timer.timerId);
      };
      if (enableTime && this.isDue({ ...timer, time: enableTime }, moment)) {
        this.home.arm(1, rangeId);
        if (!disableTime) done();
      }
      // The days are those on which it arms.
      const armedAt = enableTime >= disableTime ? moment - DAY : moment;
      if (disableTime && this.isDue({ ...timer, time: disableTime }, armedAt)) {
        this.home.arm(0, rangeId);
        done();
      }
    }
  }

  /** @param word what its triggers must mention */
  private enabled(word = ''): Automation[] {
    const { home } = this;
    const ofCloud = home.scenes
      .filter(({ sceneType }) => sceneType === 'auto')
      .map((record) => ({ key: record.id, record, switchOff: () => void (record.enable = 0) }));
    const ofGateways = Object.entries(home.things).flatMap(([serial, { automation = {} }]) =>
      Object.entries(automation).map(([id, record]) => ({
        key: `${serial} ${id}`,
        record,
        switchOff: () => {
          record.enable = 0;
          home.tellEntry(serial, 'automation', { [id]: record }, automation);
        },
      })),
    );
    return [...ofCloud, ...ofGateways].filter(
      ({ record }) => record.enable && record.trigger?.includes(word),
    );
  }

  /** One trigger has come true. By then the automation may be gone, or switched off. */
  private fire(key: string, place: number): boolean {
    const automation = this.enabled().find((each) => each.key === key);
    if (!automation || this.running.has(key)) return false;
    const { logic, validTime, action } = automation.record;
    const isMet = (trigger: Trigger, other: number) =>
      other === place || (this.holds(trigger) && !this.home.clock.isWaiting(`${key} ${other}`));
    if (logic !== 'or' && !triggersOf(automation).every(isMet)) return false;
    if (validTime && !this.isAwake(JSON.parse(validTime) as ValidTime)) return false;
    // Two automations that undo each other come to rest.
    this.running.add(key);
    runActions(this.home, listIn(action));
    this.running.delete(key);
    return true;
  }

  private holds({ id, payload }: Trigger): boolean {
    return !!id && matches(payload, this.home.device(id)?.payload);
  }

  private isDue({ time, offsetMinute, oneTime, repeat }: Timer, moment: number): boolean {
    const { clock } = this.home;
    if (moment % DAY !== clock.timeOf(time, offsetMinute)) return false;
    // The days of the sun are the home's own, those of a clock time are UTC's.
    const day = weekdayOf(time.includes(':') ? moment : moment + clock.zone);
    return !!oneTime || repeat?.[day] === 1;
  }

  private isAwake({ wholeDay, start, end, repeat, scope }: ValidTime): boolean {
    const { now, zone } = this.home.clock;
    const time = (now % DAY) - (now % MINUTE);
    const day = weekdayOf(now);
    if (scope) return scope[day + 1].some((it) => ofDay(it.start) <= time && time <= ofDay(it.end));
    if (wholeDay) return repeat[weekdayOf(now + zone)] === 1;
    const [isBegun, isNotOver] = [ofDay(start) <= time, time <= ofDay(end)];
    if (start < end) return isBegun && isNotOver && repeat[day] === 1;
    return (isBegun && repeat[day] === 1) || (isNotOver && repeat[(day + 6) % 7] === 1);
  }
}

const triggersOf = ({ record }: Automation) => listIn<Trigger>(record.trigger);

/** Somebody comes in, or presses a key that has no state (5): each time counts. */
const isEvent = ({ type, payload }: Trigger) =>
  type === 'lock' || (isRecord(payload?.status) && Object.values(payload.status).includes(5));

/** Whether a state has all that is wanted; "…Upper" and "…Lower" are limits of a reading. */
function matches(wanted: unknown, state: unknown): boolean {
  if (!isRecord(wanted)) return state !== undefined && Number(wanted) === Number(state);
  if (!isRecord(state)) return false;
  return Object.entries(wanted).every(([field, value]) => {
    const [, reading, side] = /^(.+)(Upper|Lower)$/.exec(field) ?? [];
    if (!side) return matches(value, state[field]);
    const excess = Number(state[reading]) - Number(value);
    return side === 'Upper' ? excess > 0 : excess < 0;
  });
}
