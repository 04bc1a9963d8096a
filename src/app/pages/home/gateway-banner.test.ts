/*
 * Runs the two functions that choose the words of the home page's banner, one for the gateways and
 * one for the phone, through a table of cases each. A row names only what differs from a plain
 * base, which the test spreads beneath it.
 */
import { gatewayTrouble, phoneTrouble } from './gateway-banner';

const socket = { hasSocket: true };
const gateway = { hasGateway: true, isGatewayAlive: true };

describe('the banner about the gateways', () => {
  it.each([
    ['says nothing of a home without any', {}, undefined],
    ['is content with one live smart socket', { ...socket, isSocketAlive: true }, ''],
    ['misses the only smart socket, whatever the road', { ...socket, model: 'mqtt' }, 'offline'],
    ['tells a gateway without internet', { ...gateway, model: 'wss' }, 'lan'],
    [
      'asks no smart socket on a local road',
      { ...socket, ...gateway, isSocketAlive: true, model: 'wss' },
      'lan',
    ],
    ['tells a gateway that waits to be set up', { ...gateway, model: 'ws' }, 'ap'],
    ['is content with a live gateway that is lost for a moment', gateway, ''],
    [
      'misses a gateway that the cloud has lost, also beside a live smart socket',
      { hasGateway: true, ...socket, isSocketAlive: true, model: 'mqtt' },
      'offline',
    ],
  ])('%s', (_, home, trouble) => {
    // The base is a home with nothing in it, so the empty row gives undefined. A row with `socket`
    // but no `isSocketAlive` keeps the false from here and gives "offline", though its road is
    // "mqtt".
    const none = {
      hasGateway: false,
      isGatewayAlive: false,
      hasSocket: false,
      isSocketAlive: false,
      model: '',
    };
    expect(gatewayTrouble({ ...none, ...home })).toBe(trouble);
  });
});

describe('the banner about the phone', () => {
  it.each([
    ['says nothing before the first check', { hasInternet: null }, ''],
    [
      'puts the phone’s own network first',
      { isPhoneOffline: true, model: 'wss' },
      'home.banner.no_network',
    ],
    [
      'blames a missing internet before the clock',
      { hasInternet: false, road: 'clock' },
      'common.offline',
    ],
    ['needs no internet beside the gateway', { hasInternet: false, model: 'wss' }, ''],
    ['tells a road that does not open', { road: 'no_road' }, 'home.banner.no_road'],
  ] as const)('%s', (_, phone, words) => {
    // Nothing is wrong on this phone. Its road matters: "mqtt" is not local, so `hasInternet:
    // false` gives "common.offline", while the row that puts "wss" over it gets the empty string.
    const well = { isPhoneOffline: false, hasInternet: true, model: 'mqtt', road: '' } as const;
    expect(phoneTrouble({ ...well, ...phone })).toBe(words);
  });
});
