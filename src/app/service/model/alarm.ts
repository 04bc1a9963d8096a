import { flag, list, optional, record, type Shaped, text } from '../../utils/shape';

/** Somebody whom the cloud calls when an alarm is raised; known by the name. */
export const alarmContact = record({ name: text, phone: text, address: text });
export type AlarmContact = Shaped<typeof alarmContact>;

/** The alarm of an SOS button or a fall detector. A reply may leave out either field: it has not changed. */
export const contactAlarm = record({
  duressAlarmEnable: optional(flag),
  duressAlarmTargets: optional(list(alarmContact)),
});
export type ContactAlarm = Shaped<typeof contactAlarm>;

/** A key of a lock that raises a silent alarm, with the person who is told. */
export const duressKey = record({ keyId: text, source: text, name: text, phone: text });
export type DuressKey = Shaped<typeof duressKey>;

export const duressAlarm = record({
  duressAlarmEnable: optional(flag),
  duressAlarmTargets: optional(list(duressKey)),
  /** Their keys no longer exist. */
  duressAlarmInvalidTargets: list(duressKey),
});
export type DuressAlarm = Shaped<typeof duressAlarm>;
