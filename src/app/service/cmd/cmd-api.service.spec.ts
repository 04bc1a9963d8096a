import { TestBed } from '@angular/core/testing';
import type { Mock } from 'vitest';
import { simulatedPhone } from '../../platform/simulated/phone';
import { LogService } from '../log.service';
import type { CmdBody, CmdRecord } from '../model/cmd-body';
import { UserInfoService } from '../user/user-info.service';
import { type Sender, writeMessage } from './cloud-message';
import { CmdApiService } from './cmd-api.service';
import { CmdService } from './cmd.service';

const TOKEN = '"clientToken":"APP-phone"';

/** What the broker gets for a command that a gateway carries out, by default the home's own. */
const toGateway = (topic: string, data = '', serial = 'GW1') =>
  `{${TOKEN},"topic":"things/${serial}/${topic}","type":"gateway","serialNo":"${serial}",` +
  `"payload":{${data}${data && ','}${TOKEN}},"home_id":"42"}`;

type Case = [call: (api: CmdApiService) => boolean, bytes: string];

const gateway: Case[] = [
  [(api) => api.bindGateway(), toGateway('gateway/bind')],
  [
    (api) => api.configWifi('psk2', 'Maple', 'secret'),
    toGateway('gateway/cfg/Wi-Fi', '"encryption":"psk2","ssid":"Maple","key":"secret"'),
  ],
  [(api) => api.useWireless(), toGateway('gateway/cfg/sys', '"networkPrefer":"wireless"')],
  [(api) => api.useEthernet(), toGateway('gateway/cfg/sys', '"networkPrefer":"ethernet"')],
  [(api) => api.updateUTC(1754000001), toGateway('gateway/updateUTC', '"UTC":1754000001')],
  [(api) => api.exitAPMode(), toGateway('gateway/exitAP', '"save":true')],
  [(api) => api.getConnState(), toGateway('gateway/connState')],
  [(api) => api.gatewayInfo(), toGateway('gateway/info')],
  [(api) => api.rebootGateway(), toGateway('gateway/reboot')],
  [(api) => api.resetGateway(), toGateway('gateway/reset')],
  [(api) => api.connectGateway('APP-other'), toGateway('gateway/connect/query')],
  [
    (api) => api.replaceGateway('GW1', 'GW2', '2026-01-31', 'bucket', 'path'),
    toGateway(
      'gateway/replace',
      '"oldSerialNo":"GW1","backup":{"time":"2026-01-31","bucketName":"bucket","pathName":"path"}',
      'GW2',
    ),
  ],
];

const joining: Case[] = [
  [
    (api) => api.addDevice('A1', 'd1', 'Lamp', '3', 'sub'),
    toGateway('device/add', '"installcode":"A1","id":"d1","name":"Lamp"'),
  ],
  [
    (api) => api.addDevice('A1', 'd1', 'Lamp', 1, ''),
    toGateway('device/add', '"installcode":"A1","id":"d1","name":"Lamp","gateway":1'),
  ],
  [
    (api) => api.addDevice('A1', 'd1', 'Lamp', '0', 'sub'),
    toGateway(
      'device/add',
      '"installcode":"A1","id":"d1","name":"Lamp","gateway":0,"subgatewayid":"sub"',
    ),
  ],
  [
    (api) => api.addDeviceFor3Party('Lamp', '0', 'sub', 'GW2'),
    toGateway('device/add_3party', '"name":"Lamp","gateway":0,"subgatewayid":"sub"', 'GW2'),
  ],
  [
    (api) => api.addDeviceFor3Party('Lamp', 0, ''),
    toGateway('device/add_3party', '"name":"Lamp","gateway":1'),
  ],
  [
    (api) => api.addDeviceFor3Party('Lamp', '3', 'sub'),
    toGateway('device/add_3party', '"name":"Lamp","gateway":1'),
  ],
  [
    (api) => api.addModBusDevice('MODBUS', 'GW1', 'Breaker', 'RN8', { addr: 7, reg: [1, 2] }),
    toGateway(
      'device/add',
      '"type":"MODBUS","name":"Breaker","model":"RN8","config":{"addr":7,"reg":[1,2]}',
    ),
  ],
  [
    (api) => api.batchAddDevice('engineeringDevice', 1, 'GW2', 'sub', 1, '360'),
    toGateway(
      'device/add_3party',
      '"name":"engineeringDevice","gateway":1,"enginstall":1,"eitimeout":"360"',
      'GW2',
    ),
  ],
  [
    (api) => api.batchAddDevice('engineeringDevice', 0, 'GW2', 'sub', 0, '360'),
    toGateway(
      'device/add_3party',
      '"name":"engineeringDevice","gateway":0,"subgatewayid":"sub"',
      'GW2',
    ),
  ],
  [(api) => api.cancelAddDevice(), toGateway('device/zigbeeNet', '"enable":"0"')],
  [(api) => api.cancelAddDevice('GW2'), toGateway('device/zigbeeNet', '"enable":"0"', 'GW2')],
  [
    (api) => api.patchInstall([{ id: 'd1', name: 'Lamp' }]),
    toGateway('device/massive/install', '"lists":[{"id":"d1","name":"Lamp"}]'),
  ],
  [(api) => api.massiveStatus(), toGateway('device/massive/status')],
  [(api) => api.exitPatchInstall(), toGateway('device/massive/exitinstall')],
  [(api) => api.deviceMassiveList(), toGateway('device/massive/list')],
];

const devices: Case[] = [
  [
    (api) => api.controlDevicePayload('d1', 'VeltaSocket_2gang', { status: { 1: 1 } }),
    toGateway('device/ctrl', '"id":"d1","type":"Socket_1gang","payload":{"status":{"1":1}}'),
  ],
  [
    (api) => api.controlDevicePayload('d1', 'Socket_2gang', { status: { 1: 0 } }, 'GW2'),
    toGateway('device/ctrl', '"id":"d1","type":"Socket_2gang","payload":{"status":{"1":0}}', 'GW2'),
  ],
  [
    (api) => api.controlModBusDevice('d1', 'MODBUS', 'RN8', { cmdType: 0, reg: 8, value: 2 }),
    toGateway(
      'device/ctrl',
      '"type":"MODBUS","id":"d1","mdoel":"RN8","payload":{"cmdType":0,"reg":8,"value":2}',
    ),
  ],
  [
    (api) => api.configDevicePayload('d1', 'VeltaSwitch_1gang', { ledStatus: 1 }),
    toGateway('device/cfg', '"id":"d1","type":"Switch_1gang","payload":{"ledStatus":1}'),
  ],
  [
    (api) =>
      api.configCurtainMotorAuxSwithPayload('d1', 'CurtainMotorAuxSwitch_1gang', 'Group', {}),
    toGateway(
      'device/cfg',
      '"id":"d1","type":"CurtainMotorAuxSwitch_1gang","bindMode":"Group","payload":{}',
    ),
  ],
  [
    (api) => api.configLightGroupPayload('d1', 'Switch_1gang', 'Bind', { 1: { bindFunc: 6 } }),
    toGateway('device/cfg', '"id":"d1","type":"Switch_1gang","payload":{"1":{"bindFunc":6}}'),
  ],
  [
    (api) => api.configWiredHAGateway('W1', 'HalvoGateway_KQ4', { id: 'W1' }),
    `{${TOKEN},"topic":"things/W1/device/cfg","serialNo":"W1","type":"HalvoGateway_KQ4","payload":{"id":"W1"},"home_id":"42"}`,
  ],
  [(api) => api.renameDevice('d1', 'Lamp'), toGateway('device/cfgname', '"id":"d1","name":"Lamp"')],
  [
    (api) => api.configDeviceIcon('d1', 'VeltaSwitch_1gang', 'icon-light'),
    toGateway('device/cfgicon', '"id":"d1","type":"Switch_1gang","icon":"icon-light"'),
  ],
  [(api) => api.delDevice('d1'), toGateway('device/del', '"id":"d1"')],
  [(api) => api.factoryResetDevice('d1'), toGateway('device/del', '"id":"d1","leaveNetwork":1')],
  [(api) => api.queryDevice('d1'), toGateway('device/query', '"id":"d1"')],
  [(api) => api.queryDevice(''), toGateway('device/query')],
  [(api) => api.deviceQueryList(), toGateway('device/list')],
  [(api) => api.queryAllDeviceNetworkInfo('APP-other'), toGateway('device/netInfo')],
];

const homeData: Case[] = [
  [
    (api) => api.addRoom('2-Kitchen', ['d1']),
    toGateway('room/add', '"name":"2-Kitchen","lists":["d1"]'),
  ],
  [
    (api) => api.editRoom(5, '2-Kitchen', []),
    toGateway('room/edit', '"id":5,"name":"2-Kitchen","devlists":[]'),
  ],
  [(api) => api.deleteRoom(5), toGateway('room/del', '"id":5')],
  [(api) => api.queryRoom(0), toGateway('room/query', '"id":0')],
  [(api) => api.queryRoom(null), toGateway('room/query')],

  [
    (api) => api.addScene('Movie', { d1: { status: { 1: 0 } } }, 'icon-movie'),
    toGateway('scene/add', '"name":"Movie","lists":{"d1":{"status":{"1":0}}},"icon":"icon-movie"'),
  ],
  [
    (api) => api.editScene(3, 'Movie', {}, 'icon-movie'),
    toGateway('scene/edit', '"id":3,"name":"Movie","devlists":{},"icon":"icon-movie"'),
  ],
  [(api) => api.deleteScene(3), toGateway('scene/del', '"id":3')],
  [(api) => api.queryScene(), toGateway('scene/query')],
  [(api) => api.executeScene(3, '42'), '{"id":3,"homeId":"42","home_id":"42"}'],
  [(api) => api.distributeScene('GW2'), toGateway('scene/report', '', 'GW2')],

  [
    (api) => api.addAutomation('Dusk', [{ a: 1 }], [{ b: 1 }], { c: 1 }, 'or', ''),
    toGateway(
      'automation/add',
      '"name":"Dusk","trigger":[{"a":1}],"action":[{"b":1}],"validTime":{"c":1},"logic":"or","icon":""',
    ),
  ],
  [
    (api) => api.editAutomation(7, 'Dusk', [], [], {}, 'and', ''),
    toGateway(
      'automation/edit',
      '"id":7,"name":"Dusk","trigger":[],"action":[],"validTime":{},"logic":"and","icon":""',
    ),
  ],
  [(api) => api.deleteAutomation(7), toGateway('automation/del', '"id":7')],
  [(api) => api.queryAutomation(7), toGateway('automation/query', '"id":7')],
  [(api) => api.cfgAutomation(7, 0), toGateway('automation/cfg', '"id":7,"enable":0')],
  [
    (api) => api.cfgAutomation(999, 1, 3),
    toGateway('automation/cfg', '"id":999,"enable":1,"rangeID":3'),
  ],
  [
    (api) => api.editSecurityAutomation([{ id: 'd1' }], 3),
    toGateway('automation/edit', '"id":999,"security":1,"action":[{"id":"d1"}],"rangeid":3'),
  ],
  [
    (api) => api.editSecurityAutomation([], 0),
    toGateway('automation/edit', '"id":999,"security":1,"action":[]'),
  ],

  [(api) => api.clearSecurityAlarm(), toGateway('security/alarm/clear')],
  [
    (api) => api.addSecurityRange('Garden', ['d1']),
    toGateway('security/range/add', '"name":"Garden","lists":["d1"]'),
  ],
  [
    (api) => api.editSecurityRange(2, 'Garden', ['d1']),
    toGateway('security/range/edit', '"id":2,"name":"Garden","devlists":["d1"]'),
  ],
  [(api) => api.deleteSecurityRange(2), toGateway('security/range/del', '"id":2')],
  [(api) => api.querySecurityRange(0), toGateway('security/range/query', '"id":0')],

  [
    (api) => api.addLinkage('Hall', { d1: [1, 2] }, '[]'),
    toGateway('linkage/add', '"name":"Hall","devlists":{"d1":[1,2]},"payload":"[]"'),
  ],
  [
    (api) => api.addLinkage('Hall', { d1: [1] }, '[]', 'group', 'icon-linkage_def'),
    toGateway(
      'linkage/add',
      '"name":"Hall","devlists":{"d1":[1]},"type":"group","payload":"[]","icon":"icon-linkage_def"',
    ),
  ],
  [
    (api) => api.editLinkage(4, 'Hall', {}, '[]', 0, 'group'),
    toGateway(
      'linkage/edit',
      '"id":4,"name":"Hall","devlists":{},"payload":"[]","enable":0,"type":"group"',
    ),
  ],
  [(api) => api.deleteLinkage(4), toGateway('linkage/del', '"id":4')],
  [(api) => api.deleteLinkage(4, 'group'), toGateway('linkage/del', '"id":4,"type":"group"')],
  [(api) => api.queryLinkage(), toGateway('linkage/query')],
  [(api) => api.queryLinkage(null, 'group'), toGateway('linkage/query', '"type":"group"')],
];

const things: Case[] = [
  [
    (api) => api.deviceConfig('L1', { volume: 2 }),
    '{"topic":"lock/L1/setting/sys/cfg","type":"lock","serialNo":"L1","payload":{"volume":2},"action":"update","home_id":"42"}',
  ],
  [
    (api) => api.deviceConfig('L1', { keyInfo: {} }, 'remoteAddKey'),
    '{"topic":"lock/L1/setting/sys/cfg","type":"lock","serialNo":"L1","payload":{"keyInfo":{}},"action":"remoteAddKey","home_id":"42"}',
  ],
  [
    (api) => api.deviceQuery('L1', { seq: 0 }),
    '{"topic":"lock/L1/setting/sys/query","type":"lock","serialNo":"L1","payload":{"seq":0},"action":"update","home_id":"42"}',
  ],
  [
    (api) => api.deleteKey('L1', { id: 'k1' }),
    '{"topic":"lock/L1/key/app/delete","type":"lock","serialNo":"L1","payload":{"id":"k1"},"action":"update","home_id":"42"}',
  ],
  [
    (api) => api.syncKey('L1', { seq: 0 }),
    '{"topic":"lock/L1/key/app/sync","type":"lock","serialNo":"L1","payload":{"seq":0},"action":"update","home_id":"42"}',
  ],
  [
    (api) => api.webRtcSendMessage('L1', { type: 'offer' }),
    '{"topic":"lock/L1/setting/webrtc/cfg","type":"lock","serialNo":"L1","payload":{"type":"offer"},"home_id":"42"}',
  ],
  [
    (api) => api.lockConfigDevicePayload('L1', 'Lock_K481', { Sleep: 1 }),
    toGateway('device/cfg', '"id":"L1","type":"Lock_K481","payload":{"Sleep":1}', 'L1'),
  ],
  [(api) => api.touchpanelScanThirdPartyDevice('P1'), toGateway('touchpanel/add_3party', '', 'P1')],

  [
    (api) => api.queryDeviceInSps('S1', { serialNo: 'S1' }),
    '{"topic":"ble/S1/device/discovery","type":"ble","serialNo":"S1","payload":{"serialNo":"S1"},"action":"discovery","home_id":"42"}',
  ],
  [
    (api) => api.confirmAddDevice('S1', { mac: 'm1' }),
    '{"topic":"ble/S1/device/confirm","type":"ble","serialNo":"S1","payload":{"mac":"m1"},"action":"confirm","home_id":"42"}',
  ],
  [
    (api) => api.controlSPSPayload('S1', 'BlemeshGateway', { status: 1 }),
    '{"topic":"ble/S1/device/ctrl","type":"ble","serialNo":"S1","payload":{"id":"S1","type":"BlemeshGateway","serialNo":"S1","payload":{"status":1}},"home_id":"42"}',
  ],
  [
    (api) => api.querySPSPower('S1', { enable: 1 }),
    '{"topic":"ble/S1/device/query","type":"ble","serialNo":"S1","payload":{"id":"S1","power":{"enable":1}},"home_id":"42"}',
  ],
  [
    (api) => api.controlSpsDevice('m1', 'switch', { status: { 1: 1 } }, 'S1,S2,S3'),
    '{"topic":"ble/S1/device/ctrl","type":"ble","serialNo":"S1,S2,S3","payload":{"id":"m1","lpn":1,"category":"switch","payload":{"status":{"1":1}}},"action":"ctrl","home_id":"42"}',
  ],
  [
    (api) => api.controlSpsDevice('m1', undefined, { Level: '40' }, 'S1'),
    '{"topic":"ble/S1/device/ctrl","type":"ble","serialNo":"S1","payload":{"id":"m1","lpn":1,"payload":{"Level":"40"}},"action":"ctrl","home_id":"42"}',
  ],
  [
    (api) => api.configSpsDevice('m1', 'switch', { day: 30, night: 10 }, 'S1,S2'),
    '{"topic":"ble/S1/device/cfg","type":"ble","serialNo":"S1,S2","payload":{"id":"m1","payload":{"day":30,"night":10}},"action":"config","home_id":"42"}',
  ],
  [
    (api) => api.getBleSwitchBindInfo('m1', 'S1'),
    '{"topic":"ble/S1/device/ctrl","type":"ble","serialNo":"S1","payload":{"id":"m1"},"action":"switchBind","home_id":"42"}',
  ],
  [
    (api) => api.getdeviceVersion('S1', 'm1'),
    '{"topic":"ble/S1/request/getVersion","type":"ble","serialNo":"S1","payload":{"mac":"m1","serialNo":"S1"},"home_id":"42"}',
  ],

  [
    (api) => api.configWifiDevice('T1', { waveEnable: 1 }),
    '{"topic":"things/T1/device/cfg","type":"wifi","serialNo":"T1","payload":{"waveEnable":1},"action":"config","home_id":"42"}',
  ],
  [
    (api) => api.setTrackSocketSensitivity('T1', { waveSensitivity: 2 }),
    '{"topic":"things/T1/device/cfg","type":"wifi","serialNo":"T1","payload":{"waveSensitivity":2},"action":"config","home_id":"42"}',
  ],
  [
    (api) => api.queryTrackSocketPower('T1', { enable: 1 }),
    '{"topic":"things/T1/device/query","type":"wifi","serialNo":"T1","payload":{"id":"T1","power":{"enable":1}},"action":"query","home_id":"42"}',
  ],
];

describe('a command to a thing of the home', () => {
  let refreshWidgets: Mock;
  /** Null while there is no transport. */
  let road: Sender | null;
  let sent: (string | undefined)[];
  let api: CmdApiService;

  beforeEach(() => {
    road = { homeId: '42', serialNo: 'GW1', clientToken: 'APP-phone' };
    sent = [];
    refreshWidgets = vi.fn();
    const send = (command: CmdBody | CmdRecord) =>
      !!road && !!sent.push(writeMessage(command, road)?.text);
    TestBed.configureTestingModule({
      providers: [
        { provide: CmdService, useValue: { send } },
        { provide: LogService, useValue: { log: vi.fn() } },
        { provide: UserInfoService, useValue: { androidWidgetTrigger: refreshWidgets } },
      ],
    });
    api = TestBed.inject(CmdApiService);
  });

  it.each(
    [...gateway, ...joining, ...devices, ...homeData, ...things].map(
      ([call, bytes]) => [String(call).replace('(api) => ', ''), call, bytes] as const,
    ),
  )('%s', (_, call, bytes) => {
    expect(call(api)).toBe(true);
    expect(sent).toEqual([bytes]);
  });

  it('tells that nobody took it, and is felt all the same', async () => {
    simulatedPhone().kind = 'android';
    road = null;
    expect(api.controlDevicePayload('d1', 'Switch_1gang', { status: { 1: 1 } })).toBe(false);
    expect(api.queryDevice()).toBe(false);

    expect(refreshWidgets).toHaveBeenCalledOnce();
    await vi.waitFor(() =>
      expect(simulatedPhone().done).toContainEqual(['vibrate', { duration: 100 }]),
    );
  });

  it.each([
    ['', 'm1'],
    ['S1', undefined],
  ])('asks no socket for a version when it is %j and the device %j', (socket, mac) => {
    expect(api.getdeviceVersion(socket, mac)).toBe(false);
    expect(sent).toEqual([]);
  });
});
