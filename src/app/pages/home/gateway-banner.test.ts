import { gatewayTrouble } from './gateway-banner';

const socket = { hasSocket: true };
const gateway = { hasGateway: true, isGatewayAlive: true };

describe('the banner about the gateways', () => {
  it.each([
    ['says nothing of a home without any', {}, undefined],
    ['is content with one live smart socket', { ...socket, isSocketAlive: true }, ''],
    ['misses the only smart socket, whatever the road', { ...socket, model: 'mqtt' }, 'offline'],
    [
      'is content with a live smart socket beside a gateway on a local road',
      { ...socket, ...gateway, isSocketAlive: true, model: 'ws' },
      '',
    ],
    [
      'puts the phone’s own network first',
      { ...gateway, isPhoneOffline: true, model: 'wss' },
      'offline',
    ],
    ['tells a gateway without internet', { ...gateway, model: 'wss' }, 'lan'],
    ['tells a gateway that waits to be set up', { ...gateway, model: 'ws' }, 'ap'],
    ['is content with a live gateway that is lost for a moment', gateway, ''],
    [
      'misses a gateway that the cloud has lost',
      { hasGateway: true, ...socket, model: 'mqtt' },
      'offline',
    ],
  ])('%s', (_, home, trouble) => {
    const none = {
      hasGateway: false,
      isGatewayAlive: false,
      hasSocket: false,
      isSocketAlive: false,
      isPhoneOffline: false,
      model: '',
    };
    expect(gatewayTrouble({ ...none, ...home })).toBe(trouble);
  });
});
