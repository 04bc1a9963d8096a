/*
 * Drives `SecurityService` through its public methods, with a stubbed cloud call and a stubbed
 * home id. A test sets `reply` to what the cloud would answer, then asks with `read` or lets the
 * gateway speak with `hear`, and checks what the service holds afterwards. Every test starts from
 * the same answer, taken in `beforeEach`: armed in range 7, with two ranges known. Where the order
 * of answers matters, a `Subject` replaces the stub, so that the test decides when the answer
 * arrives.
 */
import { TestBed } from '@angular/core/testing';
import { Subject, of } from 'rxjs';
import { HttpApiService } from './api/http-api.service';
import type { Result } from './model/result';
import { type SecurityConfig, securityConfig } from './model/security';
import type { StepPayload } from './model/scene';
import { SecurityService } from './security.service';
import { UserInfoService } from './user/user-info.service';

/**
 * Garden has no `deviceList`, so the case below that arms range 8 covers a range that watches
 * nothing.
 */
const RANGES = [
  { rangeId: 7, name: 'Night', deviceList: ['door', 'window'] },
  { rangeId: 8, name: 'Garden' },
];

describe('the security mode', () => {
  let security: SecurityService;
  // The stub looks at this on each call, so a test sets it before it asks. Null is a request
  // without an answer, which ends in `failed`.
  let reply: { code: number; message?: string; body?: unknown } | null;
  let homeId: string;

  // The stub answers synchronously through `of`, so the list is complete when it is returned. With
  // a `Subject` in its place it is still empty then.
  const read = () => {
    const heard: string[] = [];
    security.getSecurityConfig(
      () => heard.push('done'),
      () => heard.push('failed'),
    );
    return heard;
  };

  beforeEach(() => {
    vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    homeId = '1';
    reply = { code: 200, body: { enable: 1, rangeId: '7', range: RANGES } };
    // The body passes through `securityConfig`, so tests can write it loosely, such as `rangeId:
    // '7'`. A reply without a body keeps none.
    const getSecurityAlarmAction = () =>
      of(reply && { ...reply, body: reply.body && securityConfig(reply.body) });
    TestBed.configureTestingModule({
      providers: [
        { provide: HttpApiService, useValue: { getSecurityAlarmAction } },
        { provide: UserInfoService, useValue: { getHomeId: () => homeId } },
      ],
    });
    security = TestBed.inject(SecurityService);
    read();
  });

  // A missing list keeps the old one, because `take` falls back with `??`. An empty list isn't
  // nullish, so it does replace the two ranges.
  it('keeps the lists that the cloud leaves out', () => {
    reply = { code: 200, body: { enable: 2, reason: 'door' } };
    expect(read()).toEqual(['done']);
    expect(security.getCurrentSecurityEnable()).toBe(2);
    expect(security.getAlarmDeviceId()).toBe('door');
    expect(security.getSecurityRangeFromCloud()).toHaveLength(2);
    reply = { code: 200, body: { range: [] } };
    read();
    expect(security.getSecurityRangeFromCloud()).toEqual([]);
  });

  // Only a missing reply counts as failed; a refusal still calls `onDone`. The kept reply says
  // disarmed with no ranges, but this home's settings are known already, so neither its lists nor
  // its status are taken.
  it.each([
    ['a refusal', { code: 500, body: { enable: 0 } }, 'done'],
    ['an empty reply', { code: 200 }, 'done'],
    ['no reply', null, 'failed'],
    ['a kept reply', { code: 200, message: 'offline', body: { enable: 0, range: [] } }, 'done'],
  ])('stays as it was after %s', (_, given, expected) => {
    reply = given;
    expect(read()).toEqual([expected]);
    expect([security.securityStatus, security.securityRanges.length]).toEqual([1, 2]);
  });

  it.each([
    ['nothing', undefined, 1],
    ['that it is disarmed', 0, 0],
  ])('fills in a kept reply in a home that has told %s', (_, told, status) => {
    homeId = '2';
    // Without this, the two ranges of home 1 would still be there, and their count would prove
    // nothing about the kept reply.
    security.clearsecurityData();
    // With a status told, the kept reply's 1 is ignored and 0 stays; its ranges are taken all the
    // same.
    if (told !== undefined) security.hear({ enable: told });
    reply = { ...reply!, message: 'offline' };
    read();
    expect([security.securityStatus, security.securityRanges.length]).toEqual([status, 2]);
  });

  it('stays in an alarm that was reported while the cloud was asked', () => {
    const slow = new Subject<Result<SecurityConfig>>();
    vi.spyOn(TestBed.inject(HttpApiService), 'getSecurityAlarmAction').mockReturnValue(slow);
    read();
    security.hear({ enable: 2 });
    // The report came after the question, so the answer counts as overtaken and its 1 can't
    // replace the alarm's 2.
    slow.next({ code: 200, body: securityConfig({ enable: 1 })! });
    expect(security.securityStatus).toBe(2);
  });

  // In the first and third case no range has a `usedFlag`, so the report alone reads as 999. The
  // cloud's 9 is unknown in its own list, hence deleted, and replaces 999. The cloud's 7 is a
  // known range, so it is taken for an answer that lags behind, and 999 stays. In the second case
  // the gateway names 8, which wins over the cloud's 7.
  it.each([
    ['was deleted', '{"7":{"usedFlag":0}}', 9, ''],
    ['the gateway names', '{"7":{"usedFlag":0},"8":{"usedFlag":1}}', 7, 'Garden'],
    ['the cloud doesn’t know of yet', '{"7":{"usedFlag":0}}', 7, 'The whole house'],
  ])('knows which range is armed when it is one that %s', (_, range, rangeId, name) => {
    // Disarming drops the 7 held since `beforeEach`, so the next report starts with no armed
    // range.
    security.hear({ enable: 0 });
    reply = { code: 200, body: { enable: 1, rangeId } };
    security.hear({ enable: 1, range });
    expect(security.getRangeText(security.securityRangeId)).toBe(name);
    // The whole home is asked for again.
    security.takeAutomation({ enable: 1, range }, true);
    expect(security.getRangeText(security.securityRangeId)).toBe(name);
  });

  it('knows that the whole house is armed in place of a deleted range', () => {
    reply = { code: 200, body: { enable: 1, rangeId: 9 } };
    read();
    reply = { code: 200, body: { enable: 1, rangeId: 999 } };
    // The report alone would leave the held 9 in place, since a deleted range also reads as 999.
    // The cloud, asked again because of `range`, settles it with its own 999.
    security.hear({ enable: 1, range: '{"7":{"usedFlag":0}}' });
    expect(security.securityRangeId).toBe(999);
  });

  it('drops a range that another phone has deleted, once the gateway reports that', () => {
    reply = { code: 200, body: { enable: 1, range: RANGES.slice(1) } };
    // Without `enable` this isn't counted as a report on the arming, but a `range` makes the
    // service ask the cloud again, which now lists only Garden.
    security.hear({ range: '{"8":{}}' });
    expect(security.isValidRange(7, [{ id: 'door', type: 'DoorSensor' }])).toBe(false);
  });

  it('takes no answer after a later one', () => {
    const slow = new Subject<Result<SecurityConfig>>();
    // Only the next call gets the slow answer; the one after it falls back to the stub and is
    // answered at once.
    vi.spyOn(TestBed.inject(HttpApiService), 'getSecurityAlarmAction').mockReturnValueOnce(slow);
    read();
    read();
    // This belongs to the earlier question, and a later one has been taken already, so its empty
    // list and its 0 are dropped.
    slow.next({ code: 200, body: securityConfig({ enable: 0, range: [] })! });
    expect([security.securityStatus, security.securityRanges.length]).toEqual([1, 2]);
  });

  // Actions are applied in order, so the second entry of type 1 replaces the first: the sirens end
  // up off, yet their list is still `siren`.
  it('knows what an alarm does', () => {
    const action = [
      { type: 1, enable: true, serialNoList: ['old'] },
      { type: 2, enable: 1 },
      { type: 1, enable: false, serialNoList: ['siren'] },
    ];
    reply = { code: 200, body: { action } };
    read();
    expect(security.getAudibleAlarmOpenStatus()).toBe(false);
    expect(security.getAudibleAlarmDeviceList()).toEqual(['siren']);
    expect(security.getMobileAlarmOpenStatus()).toBe(true);
  });

  // Whatever doesn't convert to a number other than 0 is named as the whole house. An unknown id
  // such as 9 gets an empty name, which is how the service recognises a deleted range.
  it.each([
    [999, 'The whole house'],
    ['999', 'The whole house'],
    [0, 'The whole house'],
    [undefined, 'The whole house'],
    ['7', 'Night'],
    [9, ''],
  ])('names the range %s', (rangeId, name) => {
    expect(security.getRangeText(rangeId)).toBe(name);
  });

  // The whole house needs a device of type sensor, while a single range compares ids only. An
  // empty id becomes 0, which is neither 999 nor a known range, so it can't be armed.
  it.each([
    [999, [{ id: 'door', type: 'DoorSensor' }], true],
    [999, [{ id: 'door', type: 'Light_1gang' }], false],
    ['7', [{ id: 'window', type: 'DoorSensor' }], true],
    [7, [{ id: 'hall', type: 'PIRSensor' }], false],
    [8, [{ id: 'hall', type: 'PIRSensor' }], false],
    ['', [{ id: 'hall', type: 'PIRSensor' }], false],
  ] as const)('can arm the range %s with %j: %s', (rangeId, devices, expected) => {
    expect(security.isValidRange(rangeId, devices)).toBe(expected);
  });

  it('reads the ranges of a gateway', () => {
    // `devlists` is JSON text inside JSON text, so it is parsed a second time. Range 4 has no
    // `usedFlag` and is passed over.
    const ranges = '{"3":{"name":"Night","devlists":"[\\"door\\"]","usedFlag":1},"4":{}}';
    security.setSecurityRange(security.formatSecurityRange(ranges));
    expect(security.getSecurityRange('3')).toMatchObject({ id: 3, devlists: ['door'] });
    expect(security.getRangeUsedId(ranges)).toBe(3);
    expect(['', '[]', 'null', 'no JSON'].map((text) => security.getRangeUsedId(text))).toEqual([
      999, 999, 999, 999,
    ]);
  });

  it.each([
    ['arms', [{ enable: 1, rangeID: 7 }], { rangeID: 7, securityTime: '22:00', withdrawTime: '' }],
    ['disarms', [{ enable: '0' }], { rangeID: 999, securityTime: '', withdrawTime: '22:00' }],
    [
      'disarms ten hours later',
      [{ enable: 1 }, { enable: 0 }],
      { rangeID: 999, securityTime: '22:00', withdrawTime: '08:00' },
    ],
    ['does nothing', [], { rangeID: 999, securityTime: '', withdrawTime: '' }],
  ])('reads a timer that %s', (_, payloads, expected) => {
    const conditions = [{ type: 'timer', payload: { time: '22:00' } }];
    // Delays are in seconds: the second action runs 36,000 s, ten hours, after 22:00, which gives
    // 08:00.
    const actions = payloads.map((payload, index) => ({
      type: 'security',
      payload: payload as StepPayload,
      delay: index * 36_000,
    }));
    expect(security.getSecurityAutomationDetail({ conditions, actions })).toEqual(expected);
  });
});
