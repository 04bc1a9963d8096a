import { flag, list, number, optional, record, type Shaped, text } from '../../utils/shape';

/** The range that stands for every sensor of the home. */
export const WHOLE_HOUSE = 999;

/** The states of the security mode. */
export const DISARMED = 0;
export const ARMED = 1;
export const IN_ALARM = 2;

/** The sensors that can set off the alarm while this range is armed. */
export const securityRange = record({
  rangeId: number,
  name: text,
  deviceList: list(text),
  /** Armed now. */
  usedFlag: flag,
});
export type SecurityRange = Shaped<typeof securityRange>;

export const securityTimer = record({
  timerId: text,
  oneTime: flag,
  /** Monday first, in UTC days. */
  repeat: list(number),
  /** "HH:mm" in UTC; empty when the timer does not arm. */
  enableTime: text,
  /** "HH:mm" in UTC; empty when the timer does not disarm. */
  disableTime: text,
  rangeId: number,
  enable: flag,
});
export type SecurityTimer = Shaped<typeof securityTimer>;

export const SIRENS = 1;
export const PHONE_CALL = 2;

/** What happens on an alarm besides the notice on the phone; its type is one of the two above. */
export const alarmAction = record({
  type: number,
  enable: flag,
  serialNoList: optional(list(text)),
});
export type AlarmAction = Shaped<typeof alarmAction>;

export const securityConfig = record({
  /** 0 disarmed, 1 armed, 2 in alarm. */
  enable: number,
  /** The armed range; 999 is the whole house. */
  rangeId: optional(number),
  /** The device that set off the alarm. */
  reason: optional(text),
  range: optional(list(securityRange)),
  timer: optional(list(securityTimer)),
  action: optional(list(alarmAction)),
});
export type SecurityConfig = Shaped<typeof securityConfig>;

export const securityHistory = record({
  /** Seconds since the epoch. */
  timeStamp: number,
  /** 0: the alarm was stopped, by `reason`; otherwise device `id` set it off. */
  alarm: number,
  id: text,
  reason: number,
  /** The device's floor index and name at that time, "2-Door". */
  trigger: text,
});
export type SecurityHistoryRecord = Shaped<typeof securityHistory>;

/** A range as the gateway keeps it. */
export interface GatewayRange {
  id: number;
  name?: string;
  /** The sensors that can set off the alarm. */
  devlists?: string[];
  /** Armed now. */
  usedFlag?: number;
}
