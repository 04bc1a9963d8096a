/*
 * Compares the whole result of `parseLink` for each link of a table, so a stray key fails the test
 * as much as a wrong value.
 */
import { parseLink } from './parse-link';

/**
 * The blank result: a refused link gives this and nothing more.
 */
const nothing = { type: '', homeId: '', route: '', deviceId: '', irDeviceId: '' };

describe('reading a link', () => {
  it.each([
    [
      'corvantsh://panel?route=AuxiliarySwitch_2gang&homeId=h1&deviceId=d1&switchIndex=2',
      {
        type: 'panel',
        route: 'device/auxiliary-switch',
        homeId: 'h1',
        deviceId: 'd1',
        switchIndex: '2',
      },
    ],
    [
      'corvantsh://panel?irDeviceId=hub&deviceId=a==&homeId=x=y',
      { type: 'panel', irDeviceId: 'hub', deviceId: 'a==', homeId: 'x' },
    ],
    ['corvantsh://log?', { type: 'log' }],
    ['corvantsh://touchpanel?qrCode=abc', { type: 'touchpanel', qrCode: 'abc' }],
    ['corvantsh://scene?homeId=h1', {}],
    ['corvantsh://log', {}],
    ['corvantsh://log?a=1?b=2', {}],
    ['', {}],
    ['corvantsh://panel?route=/userCenter/account&deviceId=d1', { type: 'panel', deviceId: 'd1' }],
    ['corvantsh://log?type=panel&__proto__=x', { type: 'log' }],
  ])('%s', (link, expected) => {
    // A row lists only what differs from the blank result, so `{}` means that even `type` stayed
    // empty.
    expect(parseLink(link)).toEqual({ ...nothing, ...expected });
  });
});
