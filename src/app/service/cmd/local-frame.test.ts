/*
 * Pins down both directions of the text frames exchanged with a gateway. Writing is compared as
 * exact text, reading as the event that comes out, or null when the frame is not for this app. The
 * token APP-phone plays this app in both halves.
 */
import { CmdBody } from '../model/cmd-body';
import { readFrame, writeFrame } from './local-frame';

describe('a frame to a gateway', () => {
  it.each([
    [
      'carries the gateway in use and the app’s own token',
      new CmdBody('device/ctrl', '', { id: 'd1', clientToken: 'APP-other' }),
      'GW1',
      '{"topic":"device/ctrl","serialNo":"GW1","data":{"id":"d1","clientToken":"APP-phone"}}',
    ],
    [
      'names no gateway on the gateway’s own hotspot',
      new CmdBody('gateway/bind'),
      null,
      '{"topic":"gateway/bind","serialNo":null,"data":{"clientToken":"APP-phone"}}',
    ],
  ])('%s', (_, command, serialNo, frame) => {
    // `toBe` on the text fixes the key order too. In the first row APP-other gives way to
    // APP-phone, because the token is spread in last.
    expect(writeFrame(command, serialNo, 'APP-phone')).toBe(frame);
  });
});

describe('a frame from a gateway', () => {
  it.each([
    ['a report', { topic: 'scene/report', data: {} }, true],
    ['the answer to this app', { topic: 'room/add/rsp', appRspToken: 'APP-phone', error: 0 }, true],
    ['the answer to another app', { topic: 'room/add/rsp', appRspToken: 'APP-other' }, false],
    ['a frame without topic', { topic: '', data: {} }, false],
  ])('%s: %o heard %s', (_, frame, heard) => {
    const event = { topic: frame.topic, data: frame, gatewayType: 'gateway' };
    expect(readFrame(JSON.stringify(frame), 'APP-phone')).toEqual(heard ? event : null);
  });

  // Must not throw: the transport reads frames in a socket handler that catches nothing.
  it('is dropped when it is no JSON', () => expect(readFrame('{"topic":', 'APP-phone')).toBeNull());
});
