/*
 * Checks both directions of the cloud's messages: `writeMessage` turns a command into a topic and
 * a text, `readMessage` turns a text into a named event. Either gives null for what can't be sent
 * or understood.
 */
import { CmdBody, type CmdRecord } from '../model/cmd-body';
import { readMessage, writeMessage } from './cloud-message';

/**
 * `serialNo` is the gateway in use, which steps in when a command names none.
 */
const sender = { homeId: '42', serialNo: 'GW1', clientToken: 'APP-phone' };
const request = 'tarnel/42/req';
const unlock: CmdRecord = {
  topic: 'lock/L1/app/remote/ctrl',
  type: 'lock',
  serialNo: 'L1',
  payload: { id: 'L1' },
  action: 'ctrl',
};

describe('a command on its way through the cloud', () => {
  it.each([
    [
      'goes to the gateway in use',
      new CmdBody('device/ctrl', null, { id: 'd1', clientToken: 'APP-other' }),
      request,
      '{"clientToken":"APP-phone","topic":"things/GW1/device/ctrl","type":"gateway","serialNo":"GW1","payload":{"id":"d1","clientToken":"APP-phone"},"home_id":"42"}',
    ],
    [
      'goes to the gateway that it names, also without data',
      new CmdBody('gateway/info', 'GW2'),
      request,
      '{"clientToken":"APP-phone","topic":"things/GW2/gateway/info","type":"gateway","serialNo":"GW2","payload":{"clientToken":"APP-phone"},"home_id":"42"}',
    ],
    [
      'runs a scene by a rule of the cloud',
      new CmdBody('$aws/rules/RunAutoAction/things/42/auto/execute', '', { id: 7 }),
      '$aws/rules/RunAutoAction/things/42/auto/execute',
      '{"id":7,"homeId":"42","home_id":"42"}',
    ],
    [
      'reaches a lock unchanged and without a token',
      unlock,
      request,
      '{"topic":"lock/L1/app/remote/ctrl","type":"lock","serialNo":"L1","payload":{"id":"L1"},"action":"ctrl","home_id":"42"}',
    ],
    [
      'reaches the wired gateway with the token first',
      { topic: 'things/W1/device/cfg', serialNo: 'W1', type: 'HalvoGateway_KQ4', payload: {} },
      request,
      '{"clientToken":"APP-phone","topic":"things/W1/device/cfg","serialNo":"W1","type":"HalvoGateway_KQ4","payload":{},"home_id":"42"}',
    ],
  ] as const)('%s', (_, command, topic, text) => {
    // The text is compared as a string, so the order of the keys counts too. The sender's token
    // replaces the one in a `CmdBody` payload: 'APP-other' becomes 'APP-phone'. A rule of the
    // cloud is its own topic and gets the bare payload with the home's id added.
    expect(writeMessage(command, sender)).toEqual({ topic, text });
  });

  it('is not sent to nobody', () => {
    // Neither the command nor the sender names a gateway, so there is no topic to build.
    expect(writeMessage(new CmdBody('gateway/info'), { ...sender, serialNo: null })).toBeNull();
  });
});

describe('a message from the cloud', () => {
  // The name is the topic without its leading parts: two for 'things/GW1/', three for
  // '$aws/things/GW1/'. A shadow's 'update/accepted' also loses its last part, while
  // 'get/accepted' keeps it. A missing or empty type counts as 'gateway', and 'Smart-Lock-IPC' as
  // 'lock'.
  it.each([
    ['things/GW1/device/ctrl/rsp', 'gateway', 'device/ctrl/rsp', 'gateway'],
    ['lock/L1/setting/sys/cfg/rsp', 'Smart-Lock-IPC', 'setting/sys/cfg/rsp', 'lock'],
    ['ble/S1/device/discovery/result', 'ble', 'device/discovery/result', 'ble'],
    ['$aws/things/GW1/shadow/update/accepted', undefined, 'shadow/update', 'gateway'],
    ['$aws/things/GW1/shadow/get/accepted', '', 'shadow/get/accepted', 'gateway'],
  ])('%s (%s) is published as %s', (topic, type, name, gatewayType) => {
    // The serial number differs from the one in the topic to show that `gateway` comes from the
    // field. The payload's own `topic` has to give way to the message's.
    const text = JSON.stringify({ topic, type, serialNo: 'X1', payload: { error: 0, topic: 'x' } });
    expect(readMessage(text)).toEqual({
      name,
      event: { gatewayType, gateway: 'X1', data: { error: 0, topic } },
    });
  });

  // Covers text that isn't JSON, JSON without a usable topic, and a topic that ends before any
  // name. None of them may throw.
  it.each(['', 'null', '[]', '{"topic":5}', '{"topic":"things/GW1","payload":{}}'])(
    'is dropped when it is %s',
    (text) => expect(readMessage(text)).toBeNull(),
  );
});
