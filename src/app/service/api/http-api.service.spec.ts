/*
 * Checks which request an operation of HttpApiService makes and what its caller gets back.
 * HttpService is replaced by five fake verbs that write the request into `sent` and answer with
 * `reply`, so nothing reaches a network. One table compares verb, endpoint and data, and the tests
 * after it deal with push tokens. The last group sets `reply` first, then makes the call and reads
 * the value it delivers.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, throwError } from 'rxjs';
import { simulatedPhone } from '../../platform/simulated/phone';
import { PhoneInfoService } from '../device/phone-info.service';
import { HttpApiService } from './http-api.service';
import { HttpService } from './http.service';

describe('the calls to the cloud', () => {
  let reply: unknown;
  let sent: unknown[];
  let api: HttpApiService;

  beforeEach(() => {
    reply = { code: 200, body: null };
    // The fake writes the request down when it is called, not when somebody subscribes, and reads
    // `reply` at that same moment, so a test must set `reply` before its call. Data that is
    // undefined stays so, because JSON.parse would throw on it. Arguments after the second are not
    // recorded.
    const send = (verb: string) => (endpoint: string, data?: object) => {
      // As it travels: without the fields that are undefined.
      sent = [verb, endpoint, data && JSON.parse(JSON.stringify(data))];
      return of(reply);
    };
    const http = Object.fromEntries(
      ['get', 'post', 'put', 'patch', 'delete'].map((verb) => [verb, send(verb)]),
    );
    // The fakes must be provided before the injection below, because HttpApiService takes its
    // HttpService while it is constructed.
    TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: http }] });
    api = TestBed.inject(HttpApiService);
    sent = [];
  });

  const scene = 'automation-management/automation-management-service';
  const gateway = 'member-management/home-gateway-service';
  const job = 'ota-management/job-service?serialNo=SN1&jobId=J9';

  // A row has a title, the call, and the verb, endpoint and data expected of it; the data is
  // missing where a call passes none. The calls are wrapped in functions because the table is
  // built before `beforeEach` has created `api`.
  it.each<[string, () => unknown, string, string, object?]>([
    [
      'joins type and token with one blank',
      () => api.refreshToken('Bearer', 'r1'),
      'post',
      'user-auth-management/refresh-token-service',
      { refreshToken: 'Bearer r1' },
    ],
    [
      'tells the new gateway as "new"',
      () => api.replaceGateway('old', 'h', '12', 'copy'),
      'put',
      'gateway-management/gateway-replace-service',
      { old: 'old', homeId: 'h', randomNo: '12', new: 'copy' },
    ],
    [
      'leaves out what a binding keeps',
      () => api.bindGateway('h', 'sn', '12'),
      'post',
      gateway,
      { homeId: 'h', serialNo: 'sn', randomNo: '12' },
    ],
    [
      'keeps the data of a panel, which has no one-time number',
      () => api.bindTouchPanelGatewayWithQRCode('h', 'qr'),
      'post',
      gateway,
      { homeId: 'h', qrCode: 'qr', randomNo: null, keep: 1 },
    ],
    [
      'deletes a home by POST',
      () => api.deleteHome('h'),
      'post',
      'member-management/delete-home-service',
      { homeId: 'h' },
    ],
    [
      'unbinds a scene by binding none',
      () => api.unbindDimmerSwitchScene('h', 'd', 2),
      'post',
      'room-management/device-config-service',
      { homeId: 'h', deviceId: 'd', element: 2 },
    ],
    [
      'moves a device by DELETE',
      () => api.moveDeviceToAnotherRoom('h', 'r1', 'r2', 'ble', 'd'),
      'delete',
      'room-management/room-device-service',
      { homeId: 'h', source: 'r1', target: 'r2', type: 'ble', deviceId: 'd' },
    ],
    [
      'gives a scene no triggers',
      () => api.createScene(1, 'i', 'h', 'Night', [], 'scene', {}, 'and', []),
      'post',
      scene,
      { enable: 1, icon: 'i', homeId: 'h', sceneName: 'Night', action: [], sceneType: 'scene' },
    ],
    [
      'changes an automation with its triggers',
      () => api.editScene(0, 'i', 'h', 'a1', 'Night', [], 'auto', {}, 'and', []),
      'put',
      scene,
      {
        enable: 0,
        icon: 'i',
        homeId: 'h',
        id: 'a1',
        sceneName: 'Night',
        action: [],
        sceneType: 'auto',
        validTime: {},
        logic: 'and',
        trigger: [],
      },
    ],
    [
      'calls contacts without a list of sirens',
      () => api.addSecurityAlarmAction('h', 2, true),
      'post',
      'automation-management/security-service/action',
      { homeId: 'h', type: 2, enable: true },
    ],
    [
      'asks for the first page without a token',
      () => api.geSecurityHistory('sn', ''),
      'get',
      'app-management/security-history-service',
      { serialNo: 'sn' },
    ],
    [
      'renames a template without its content',
      () => api.configTemplate('t', 'Flat'),
      'put',
      'app-management/template-service',
      { temId: 't', name: 'Flat' },
    ],
    [
      'forgets dead alarm keys by PATCH',
      () => api.clearCoerceFingerprint('sn'),
      'patch',
      'lock-management/duress-alarm-service',
      { serialNo: 'sn' },
    ],
    [
      'upgrades the gateway, now',
      () => api.upgradeOTA('SN1', 'J9'),
      'post',
      job,
      { device: 'gateway', executeTime: null },
    ],
    [
      'upgrades all devices',
      () => api.upgradeOTA('SN1', 'J9', null, 5),
      'post',
      job,
      { device: null, executeTime: 5 },
    ],
    ['names a job in the address', () => api.cancelOTAUpgrade('SN1', 'J9'), 'delete', job],
    [
      'encodes what it puts into an address',
      () => api.getOTAUpgradeStatus('a&b=c', 'é/1'),
      'get',
      'ota-management/job-service?serialNo=a%26b%3Dc&jobId=%C3%A9%2F1',
    ],
  ])('%s', (_, call, verb, endpoint, data) => {
    call();
    // `toEqual` takes a field that is undefined for one that is missing, but not for null. A row
    // with `executeTime: null` thus demands that null is really sent, while the row for
    // `createScene` demands that `validTime`, `logic` and `trigger` stay out.
    expect(sent).toEqual([verb, endpoint, data]);
  });

  // The words "null" and "0" count as no token, just like an empty string and null. For '0' the
  // login by name leaves the field out, while `wechatLogin` sends it as null.
  it.each([
    ['abc', 'abc'],
    ['', undefined],
    ['null', undefined],
    ['0', undefined],
    [null, undefined],
  ])('sends a push token only when there is one: %j', (kept, pushToken) => {
    api.userNameLogin('ann', 'secret1', 'c', kept);
    expect(sent[2]).toEqual({ userName: 'ann', password: 'secret1', clientId: 'c', pushToken });
    api.wechatLogin('code', 'c', kept);
    expect(sent[2]).toEqual({ authCode: 'code', clientId: 'c', pushToken: pushToken ?? null });
  });

  it('registers phones for push messages, and no browsers', () => {
    // The details already say iOS while the code still runs as in a browser: `isPhone()` decides,
    // not `deviceInfo`.
    TestBed.inject(PhoneInfoService).deviceInfo = { platform: 'iOS', manufacturer: 'Apple' };
    // In a browser the caller gets undefined instead of an Observable, and has to check before
    // subscribing.
    expect(api.saveXGPushToken('abc')).toBeUndefined();
    expect(sent).toEqual([]);

    simulatedPhone().kind = 'ios';
    api.saveXGPushToken('abc');
    expect(sent).toEqual([
      'post',
      'push-management/push-token-service',
      { pushToken: 'abc', platform: 'iOS', manufacture: 'Apple', provider: 'tencent' },
    ]);
  });

  describe('their replies', () => {
    it('are read into whole records, whatever the cloud left out', async () => {
      // The code arrives as text and leaves as a number, the id 7 becomes '7', and the null in the
      // list is dropped. `sort`, which is not among the defaults below, is kept.
      reply = { code: '200', body: [{ roomId: 7, deviceIds: ['a'], sort: 3 }, null] };
      const empty = { roomId: '', roomName: '', deviceIds: [], deviceNames: {}, icons: {} };
      expect(await firstValueFrom(api.getRooms('h'))).toEqual({
        code: 200,
        body: [{ ...empty, roomId: '7', deviceIds: ['a'], sort: 3 }],
      });
    });

    it('are an empty list for a home that has no scenes, also without a body', async () => {
      reply = { code: 200, body: null };
      expect(await firstValueFrom(api.getSceneList('h'))).toEqual({ code: 200, body: [] });
    });

    it('tell "not said" from "no"', async () => {
      // The null ends up as a missing field, neither false nor an empty list, so a caller can see
      // that the cloud said nothing.
      reply = { code: 200, body: { duressAlarmTargets: null } };
      expect(await firstValueFrom(api.getSOSButtonAlertStatus('h', 'd'))).toEqual({
        code: 200,
        body: {},
      });
    });

    it.each([
      ['brought no reply', of(null)],
      ['could not be sent', throwError(() => new Error('no internet'))],
    ])('are null for a call that %s', async (_, outcome) => {
      // The spy sits on the same object that the service was given, so it replaces the fake `get`.
      // An error in the stream must come out as the value null too; a rejected promise would fail
      // the test.
      vi.spyOn(TestBed.inject(HttpService), 'get').mockReturnValue(outcome);
      expect(await firstValueFrom(api.getRooms('h'))).toBeNull();
    });

    it('are bare for the widgets, and keep what no home is out of their map', async () => {
      // This reply has no `code` and `body` around it. The text under `message` is no home and
      // goes, while h1 gets the empty cards and sensors that it lacks.
      reply = { h1: { homeId: 'h1', theme: 'dark' }, message: 'offline' };
      const cards = { cards: [] };
      expect(await firstValueFrom(api.getWidgetDataService())).toEqual({
        h1: { homeId: 'h1', theme: 'dark', ios: cards, android_os: cards, sensor: [] },
      });
      reply = [];
      expect(await firstValueFrom(api.getWidgetDataService())).toEqual({});
    });
  });
});
