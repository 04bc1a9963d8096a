/*
 * Checks what a lock's raw event becomes in the history, in the cloud's shape and in the
 * platform's. The helpers send each case through the shape reader first and then through the
 * wording, so the rows also cover fields that are missing or of another type. `undefined` stands
 * for an event that the history leaves out.
 */
import { chinese, english } from '../../../../test-texts';
import { cloudEvent, lockAlarm, tuyaEvent, tuyaLockAlarm } from './lock-events';

const ofCloud = (event: object, texts = english) => lockAlarm(cloudEvent(event), texts);
const ofTuya = (event: object, texts = english) => tuyaLockAlarm(tuyaEvent(event), texts);

describe('an event of a lock of the cloud', () => {
  // Source '8' is read as a fingerprint. As long as no `userName` is added, the key counts as
  // nobody's.
  const finger = { eventType: '1', source: '8', addr: '3' };

  // The two spaces before "fingerprint key" come with that text itself, for "through room card
  // key" gets one space from the same join. The number 2 as `eventType` still finds the case '2',
  // because the shape turns it into text.
  it.each([
    [{ ...finger, userName: 'Tom' }, 'Tom unlocked the door through  fingerprint key 3'],
    [{ eventType: '1', source: '6', addr: '9' }, 'unlocked the door through remote key'],
    [{ eventType: '1', source: '77' }, 'unlocked the door'],
    [{ eventType: 2, userName: 'Tom' }, 'Tom Locked'],
    [{ eventType: '3', source: '32', addr: '4' }, 'Add temporary password key'],
    [{ eventType: '4', source: '5', addr: '4' }, 'Delete room card key 4'],
    [
      { eventType: '3', source: '1', alarmType: '999' },
      'Add temporary password duplicate, add failed!',
    ],
    [{ eventType: '7', alarmType: '7', action: '0' }, 'Security mode is released!'],
    [{ eventType: '7', alarmType: '0' }, 'Low battery. Please replace battery in time!'],
    [{ eventType: '8', source: '255', addr: '65535' }, 'Under armed. Unauthorized door unlock!'],
    [{ eventType: '7', alarmType: '7', action: '1' }, undefined],
    [{ eventType: '7' }, undefined],
    [{ eventType: '8', source: '255' }, undefined],
    [{ eventType: '4' }, undefined],
  ])('%j reads %s', (event, content) => {
    expect(ofCloud(event)?.content).toBe(content);
  });

  it('reads otherwise in Chinese', () => {
    expect(ofCloud({ ...finger, userName: 'Tom' }, chinese)?.content).toBe('Tom通过指纹钥匙3开锁');
  });

  // Source '32' is a temporary password and not one of the kinds of key, so it is not reported as
  // unbound even without a user.
  it('names a key that is nobody’s', () => {
    expect(ofCloud(finger)?.unbound).toEqual({ kind: 'finger_print', addr: '3', source: '8' });
    expect(ofCloud({ ...finger, userName: 'Tom' })?.unbound).toBeUndefined();
    expect(ofCloud({ ...finger, source: '32' })?.unbound).toBeUndefined();
  });

  // A day without a time of day gives no date at all, not midnight.
  it.each([
    ['2026-05-16 08:05:09', new Date('2026-05-16T08:05:09Z')],
    ['2026-05-16', undefined],
  ])('at %s', (historyTime, date) => {
    expect(ofCloud({ ...finger, historyTime })?.date).toEqual(date);
  });
});

describe('an event of a lock of the platform', () => {
  const card = { logCategory: 'unlock_record', logType: 'unlock_card', data: '2' };
  const alarm = { logCategory: 'alarm_record', logType: 'alarm_lock' };
  const local = { logCategory: 'setting', logType: 'lock_local_record' };

  // The name of eleven characters is over the limit of ten and is dropped. 'constructor' must find
  // no alarm, as it would find something in a plain object. The zeros of `operClassify` and
  // `operType` are values and must not pass for missing.
  it.each([
    [{ ...card, userName: 'Emma' }, 'Emma unlocked the door through room card key 2'],
    [{ ...card, userName: '12345678901' }, 'unlocked the door through room card key 2'],
    [
      { ...card, logType: 'unlock_temporary', userName: 'x' },
      'unlocked the door through temporary password key',
    ],
    [{ logCategory: 'close_record', userName: '临时密码1' }, 'Locked'],
    [{ ...alarm, data: 19 }, "Someone's sticking around!"],
    [{ ...alarm, data: 'constructor' }, undefined],
    [
      { ...local, localOperateRecord: { operClassify: 1, operType: 6, operDetail: '2' } },
      'Delete hand key 2',
    ],
    [{ ...local, localOperateRecord: { operClassify: 0, operType: 0 } }, 'Add  fingerprint key'],
    [local, undefined],
  ])('%j reads %s', (event, content) => {
    expect(ofTuya(event)?.content).toBe(content);
  });

  // A name too long to be shown still proves that the key has an owner.
  it('calls no key nobody’s whose user has too long a name', () => {
    expect(ofTuya(card)?.unbound).toEqual({ kind: 'room_card', addr: '2' });
    expect(ofTuya({ ...card, userName: '12345678901' })?.unbound).toBeUndefined();
  });

  // Both name the same moment: 07:30 in China is 23:30 UTC of the day before.
  it.each([Date.parse('2026-05-15T23:30:00Z'), '2026-05-16 07:30:00'])('at %s', (time) => {
    expect(ofTuya({ ...card, time })?.date).toEqual(new Date('2026-05-15T23:30:00Z'));
  });
});
